import { listOf } from '../request/call';
import { type PermissionMasks, processUserGroupPermissions } from './converters';
import { CustomGroupPermissions, UserGroup, UserGroupPriority } from './UserGroup';
import {
  ConfigUserPermissions,
  LiveUserPermissions,
  SearchUserPermissions,
  UserPermissions,
} from './UserPermissions';

/** A user group as recorders report it, wherever they do. */
export type GroupRecord = {
  name?: string;
  role?: number;
  permissions?: Partial<PermissionMasks> | null;
  priorities?: { priority: number; value: number }[] | null;
  guid?: string | null;
  cameras?: number[] | null;
  audios?: number[] | null;
  serials?: number[] | null;
  softTriggers?: number[] | null;
  managed?: boolean;
};

/** The keys of the older form, in the order of the fields they fill. */
const liveKeys = [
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
] as const;
const searchKeys = [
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
] as const;

/** How recorders without groups report what a user may do. */
type OlderPermissionsReply = {
  user_permissions?:
    | ({ accessLevel?: number } & { [Key in (typeof liveKeys | typeof searchKeys)[number]]?: boolean })
    | null;
  admin_access_permissions?: { users?: boolean; views?: boolean } | null;
};

/** A reply that says what somebody may do, in one form or the other. */
export type PermissionsReply = OlderPermissionsReply & { group?: GroupRecord | null };

export function readUserGroup(record: GroupRecord): UserGroup {
  return new UserGroup(
    record.name,
    record.role,
    processUserGroupPermissions(record.permissions),
    listOf(record.priorities).map(({ priority, value }) => new UserGroupPriority(priority, value)),
    record.guid,
    new CustomGroupPermissions(
      listOf(record.cameras),
      listOf(record.audios),
      listOf(record.serials),
      listOf(record.softTriggers),
    ),
    record.managed,
  );
}

/** Reads the older form. */
export function processServerPermissions(reply: OlderPermissionsReply): UserPermissions {
  const { user_permissions: user, admin_access_permissions: admin } = reply;
  return new UserPermissions(
    user ? new LiveUserPermissions(...liveKeys.map((key) => user[key])) : undefined,
    user ? new SearchUserPermissions(...searchKeys.map((key) => user[key])) : undefined,
    admin ? new ConfigUserPermissions(admin.users, admin.views) : undefined,
    user?.accessLevel,
  );
}

/** Reads whichever form the reply has; `Server` makes the other one from it. */
export function readPermissions(reply: PermissionsReply): UserGroup | UserPermissions {
  return reply.group ? readUserGroup(reply.group) : processServerPermissions(reply);
}
