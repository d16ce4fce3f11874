/*
 * Reads and changes the accounts and groups of one recorder. Each route first passes through
 * administered, which settles the recorder and whether the visitor may do this. Changes run inside
 * change, and the helpers below check before they write, so a refused name or group leaves the
 * records as they were. Users refer to their group by name, which is why renaming a group touches
 * users too.
 */
import { randomUUID } from 'node:crypto';
import { accessLevelType, groupPriorityTypes } from '../../www/scripts/api-v2/head/permissionTables';
import { changePassword } from '../changePassword';
import { byMethod, type DemoRequest, type RouteTable, succeed } from '../http';
import { notPermitted, Refusal } from '../Refusal';
import { mayConfigure } from '../rights';
import type { Site } from '../Site';
import type { Recorder, User, UserGroup } from '../site/records';
import { asStored, change } from '../storing';
import { visitorOf } from '../visitors';

/** The accounts of a recorder. Whoever is logged in stays what they are until their next log-in. */
export const userRoutes = (site: Site): RouteTable => {
  const administered = (request: DemoRequest): Recorder => {
    const { recorder, group } = visitorOf(site, request);
    if (!mayConfigure(group, 'userAdmin')) throw notPermitted();
    // Reading stays possible where users are managed elsewhere; only the other methods are
    // refused.
    if (recorder.hasManagedUsers && request.method !== 'GET')
      throw new Refusal('Users are looked after elsewhere');
    return recorder;
  };

  return {
    userGroups: (request) => {
      const { userGroups } = asStored(administered(request));
      return succeed({ groups: userGroups.map((group) => ({ managed: false, ...group })) });
    },

    users: byMethod({
      GET: (request) => succeed({ users: asStored(administered(request)).users.map(describe) }),
      POST: (request) => {
        const recorder = administered(request);
        change(recorder, () => addUser(recorder, request.data));
        return succeed();
      },
      PUT: (request) => {
        const recorder = administered(request);
        const { data } = request;
        // When an account is renamed, originalName tells which one is meant and name is what it
        // will be called. Without originalName, the account keeps its name.
        const user = findUser(recorder, data.get('originalName') ?? data.get('name'));
        const password = data.get('password');
        change(recorder, () => updateUser(recorder, user, data));
        // Comes after the update, so a refused name or group leaves the password alone too. An
        // empty or missing password means no change.
        if (password) changePassword(site, user, password);
        return succeed();
      },
      DELETE: (request) => {
        const recorder = administered(request);
        const deleted = findUser(recorder, request.data.get('user'));
        change(recorder, () => {
          // Compared as an object, so exactly the account found above goes.
          recorder.users = recorder.users.filter((user) => user !== deleted);
        });
        return succeed();
      },
    }),
  };
};

/**
 * Picks the members to send one by one, so the password stays out of the list.
 */
const describe = ({ name, groupName, accountType, isOrphaned = false, isManaged = false }: User) => ({
  name,
  groupName,
  accountType,
  isOrphaned,
  managed: isManaged,
});

/** The account that a request is to change. */
function findUser({ users }: Recorder, named: string | null): User {
  const user = users.find(({ name }) => name === named);
  if (!user) throw new Refusal('There is no such user');
  if (user.isManaged) throw new Refusal('This user is looked after elsewhere');
  return user;
}

function addUser(recorder: Recorder, data: URLSearchParams): void {
  // The name is checked first: keepGroup may already change the groups, and a refusal after it
  // would leave that change behind.
  const name = readName(recorder, data);
  recorder.users.push({
    name,
    password: data.get('password') ?? '',
    groupName: keepGroup(recorder, readGroup(data)),
    accountType: Number(data.get('accountType')),
  });
}

function updateUser(recorder: Recorder, user: User, data: URLSearchParams): void {
  const name = readName(recorder, data, user);
  // Without a group name in the request the user stays in their group. The new name is written
  // only after this, as keepGroup can still refuse.
  if (data.has('grpName')) user.groupName = keepGroup(recorder, readGroup(data));
  user.name = name;
}

function readName({ users }: Recorder, data: URLSearchParams, owner?: User): string {
  const name = data.get('name');
  if (!name) throw new Refusal('A user needs a name');
  // The account being changed doesn't stand in its own way, so it can be sent with its name
  // unchanged.
  if (users.some((user) => user.name === name && user !== owner)) {
    throw new Refusal('There is a user of this name already');
  }
  return name;
}

/**
 * A custom group becomes what was sent, under its new name too. Without an id it is known by its name. Those that every
 * recorder has stay as they are, and so do those that are looked after elsewhere.
 */
function keepGroup(recorder: Recorder, group: UserGroup): string {
  // The id goes before the name, so a renamed group is still recognised. Groups without an id are
  // skipped here, or null would equal null and the first of them would match.
  const known =
    recorder.userGroups.find(({ guid }) => guid !== null && guid === group.guid) ??
    recorder.userGroups.find(({ name }) => name === group.name);
  // The name led to a group without an id, but the one sent is a custom group: it may not take
  // that name.
  const isOtherKind = known?.guid === null && group.guid !== null;
  // Also refuses a rename onto another group: if Night is sent as Day by its id and a Day exists,
  // known is Night and the name belongs to someone else.
  if (isOtherKind || recorder.userGroups.some(({ name }) => name === group.name && name !== known?.name)) {
    throw new Refusal('There is a group of this name already');
  }
  if (!known) recorder.userGroups.push(group);
  else if (known.guid !== null && !known.managed) {
    // Members hold the group's name and not its id, so they must follow the rename or they would
    // point to a group that is gone.
    for (const user of recorder.users) if (user.groupName === known.name) user.groupName = group.name;
    // The old id is kept, since a group that was found by name may have been sent with a freshly
    // made one.
    recorder.userGroups = recorder.userGroups.map((listed) =>
      listed === known ? { ...group, guid: known.guid } : listed,
    );
  }
  // A managed group wasn't renamed above, so the user gets the name it still has.
  return known?.managed ? known.name : group.name;
}

function readGroup(data: URLSearchParams): UserGroup {
  const number = (name: string) => Number(data.get(name));
  // "771,1027" becomes [771, 1027]. Empty text is turned into undefined first, because splitting
  // it would give one empty part and so the id 0.
  const ids = (name: string) => (data.get(name) || undefined)?.split(',').map(Number) ?? [];
  // A priority that wasn't sent is left out, which keeps it apart from one sent as 0.
  const priority = (kind: number, name: string) =>
    data.has(name) ? [{ priority: kind, value: number(name) }] : [];
  const role = number('role');
  return {
    name: data.get('grpName') ?? '',
    role,
    guid: role === accessLevelType.none ? data.get('guid') || randomUUID() : null,
    permissions: {
      user: number('grpUserPermission'),
      admin: number('grpAdminPermission'),
      group: number('grpGroupPermission'),
    },
    priorities: [
      ...priority(groupPriorityTypes.ptz, 'grpPtzPriority'),
      ...priority(groupPriorityTypes.twoWayAudio, 'grpAudioPriority'),
      ...priority(groupPriorityTypes.client, 'grpRemotePriority'),
    ],
    cameras: ids('grpCameras'),
    audios: ids('grpAudios'),
    serials: ids('grpSerials'),
    softTriggers: ids('grpSoftTriggers'),
  };
}
