import { accessLevelType } from '../head/permissionTables';
import {
  flagOf,
  listOf,
  needed,
  numberOf,
  type Read,
  type Reader,
  recordOf,
  type Sent,
  textOf,
} from '../request/reading';
import { findFurtherPermissions, processUserGroupPermissions } from './converters';
import { CustomGroupPermissions, UserGroup, UserGroupPriority } from './UserGroup';
import {
  ConfigUserPermissions,
  LiveUserPermissions,
  SearchUserPermissions,
  UserPermissions,
} from './UserPermissions';

/** Groups that every recorder has say so by null. */
const guidOf: Reader<string | null> = (sent) => (sent === null ? null : textOf(sent));

/** A group whose role is odd has the rights that it names, where one without a role would count as one that tells of none. */
const roleOf: Reader<number> = (sent) =>
  numberOf(sent) ?? ((sent ?? null) === null ? undefined : accessLevelType.none);

/** A user group as recorders report it, wherever they do. */
export const groupRecord = recordOf({
  name: textOf,
  role: roleOf,
  permissions: recordOf({ user: numberOf, admin: numberOf, group: numberOf }),
  priorities: listOf(recordOf({ priority: needed(numberOf), value: numberOf })),
  guid: guidOf,
  cameras: listOf(numberOf),
  audios: listOf(numberOf),
  serials: listOf(numberOf),
  softTriggers: listOf(numberOf),
  managed: flagOf,
});

export const readUserGroup = (group: Read<typeof groupRecord>): UserGroup =>
  new UserGroup(
    group.name,
    group.role,
    processUserGroupPermissions(group.permissions),
    group.priorities?.map(({ priority, value }) => new UserGroupPriority(priority, value)),
    group.guid,
    new CustomGroupPermissions(group.cameras, group.audios, group.serials, group.softTriggers),
    group.managed,
    findFurtherPermissions(group.permissions),
  );

/** Flags of the older form, in the order of the fields they fill. */
const flagsOf = (...names: string[]) => recordOf(Object.fromEntries(names.map((name) => [name, flagOf])));

const liveFlags = flagsOf(
  'live',
  'live_groups',
  'live_maps',
  'live_views',
  'quick_replay',
  'ptz',
  'two_way_audio',
  'event_monitor',
  'live_save_image',
  'live_print_image',
  'live_cameras',
  'video_push',
);
const searchFlags = flagsOf(
  'search',
  'search_groups',
  'search_maps',
  'search_views',
  'search_events',
  'save_image',
  'print_image',
  'burn_disc',
  'export_video',
  'smart_search',
  'search_cases',
  'search_cameras',
);
const levelRecord = recordOf({ accessLevel: numberOf });
const adminRecord = recordOf({ users: flagOf, views: flagOf });

/** Reads the older form: how recorders without groups report what a user may do. */
export function processServerPermissions(reply: Sent): UserPermissions {
  const { user_permissions: user, admin_access_permissions: sentAdmin } = reply;
  const [live, search, admin] = [liveFlags(user), searchFlags(user), adminRecord(sentAdmin)];
  return new UserPermissions(
    live && new LiveUserPermissions(...Object.values(live)),
    search && new SearchUserPermissions(...Object.values(search)),
    admin && new ConfigUserPermissions(admin.users, admin.views),
    levelRecord(user)?.accessLevel,
  );
}

/** Reads whichever form a reply has to say what somebody may do; `Server` makes the other one from it. */
export function readPermissions(reply: Sent): UserGroup | UserPermissions {
  const group = groupRecord(reply.group);
  return group ? readUserGroup(group) : processServerPermissions(reply);
}
