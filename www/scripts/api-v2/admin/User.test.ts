/*
 * Checks what a user account holds once it is built, and which account a change or a deletion
 * reaches after its name has been edited. Some tests run against a demo recorder through
 * `startGate` and judge by new log-ins and user lists; others use `startDepot`, and one of them
 * reads the very requests that were sent. Most turn on the difference between `username`, which
 * anyone may overwrite, and the name that the account remembers, which only a successful call
 * moves on.
 */
import { expect, test } from 'vitest';
import { answerOf, refusal, resultsOf } from '../../../../test/browser/answerOf';
import { startDemo } from '../../../../test/browser/demo';
import { startDepot } from '../../../../test/browser/depot';
import * as KZWEB2 from '..';

const { urls, User } = KZWEB2;
const { local, ldap } = KZWEB2.accountTypes;

/** A recorder with its administrator logged in, and the accounts that it has by now. */
async function startGate() {
  const demo = await startDemo({ recorders: ['northGate'] });
  const service = new KZWEB2.Service(demo.url);
  // Takes a new `Server` for each log-in, so that an attempt which fails leaves the
  // administrator's session alone. The status is handed back instead of being required, because
  // some tests expect a refusal.
  const logIn = async (username: string, password: string) => {
    const server = new KZWEB2.Server(service, 'North Gate', '1');
    const [{ success }] = await answerOf<[KZWEB2.ResponseStatus, KZWEB2.Server, string?]>((callback) =>
      server.login(callback, username, password),
    );
    return { success, server };
  };
  const { server: admin } = await logIn('admin', 'gate');
  const listUsers = async () => (await resultsOf<[KZWEB2.User[]]>((callback) => admin.getUsers(callback)))[0];
  // Throws when the name is missing, so that a test stops here and not later on an undefined user.
  // `findGroup` returns undefined instead, and its callers deal with that.
  const findUser = async (name: string) => {
    const user = (await listUsers()).find(({ username }) => username === name);
    if (!user) throw new Error(`There is no user ${name}.`);
    return user;
  };
  const findGroup = async (name: string) => {
    const [groups] = await resultsOf<[KZWEB2.UserGroup[]]>((callback) => admin.getUserGroups(callback));
    return groups.find((group) => group.name === name);
  };
  return { admin, logIn, listUsers, findUser, findGroup };
}

test.each([
  { title: 'a directory account', accountType: ldap, sent: false, fields: { isOrphaned: false } },
  { title: 'a directory account without the flag', accountType: ldap, sent: undefined, fields: {} },
  { title: 'a local account', accountType: local, sent: true, fields: {} },
])('$title sent as orphaned: $sent holds $fields', ({ accountType, sent, fields }) => {
  const user = new User(null, 'operator', 'Operators', accountType, sent);
  // The spread takes the account's own fields, and `toStrictEqual` tells a missing key from one
  // that is undefined. So this fails if `isOrphaned` turns up as an empty field, or if the
  // remembered name is kept as a visible field of the account.
  expect({ ...user }).toStrictEqual({
    server: null,
    username: 'operator',
    groupName: 'Operators',
    accountType,
    isManaged: false,
    ...fields,
  });
});

test('a renamed user logs in under the new name, with what the new group may do', async () => {
  const { logIn, findUser, findGroup } = await startGate();
  const user = await findUser('guard');
  // A letter outside ASCII, spaces and an ampersand: sent without encoding, the ampersand would
  // end the name field of the request early.
  user.username = 'Jörg & Co';
  const group = await findGroup('Power Users');

  // No password is given, so the old one, `door`, has to go on working under the new name.
  await resultsOf((callback) => user.update(callback, group));
  expect((await logIn('guard', 'door')).success).toBe(false);
  const { server } = await logIn('Jörg & Co', 'door');
  expect(server.userGroup?.name).toBe('Power Users');

  await resultsOf((callback) => user.update(callback, group, 'window')); // the old name is forgotten by now
  expect((await logIn('Jörg & Co', 'door')).success).toBe(false);
  expect((await logIn('Jörg & Co', 'window')).success).toBe(true);
});

test('a group that is changed along with its user is the same group to all others', async () => {
  const { logIn, findUser, findGroup } = await startGate();
  const [guard, keeper, group] = [
    await findUser('guard'),
    await findUser('keeper'),
    await findGroup('Guards'),
  ];
  // The keeper joins the group first, so that the change made through the guard has another member
  // to reach.
  await resultsOf((callback) => keeper.update(callback, group));
  // `Object.assign` changes the group that was found and keeps its other fields, so it is still
  // the same group under a new name. The new `UserGroup` only stands in where none was found.
  const renamed = Object.assign(group ?? new KZWEB2.UserGroup(), {
    name: 'Night Guards',
    customGroupPermissions: new KZWEB2.CustomGroupPermissions([771, 1027]),
  });
  await resultsOf((callback) => guard.update(callback, renamed));

  // A new log-in reads the group from the recorder, whereas the objects above were already changed
  // on this side.
  const { server } = await logIn('keeper', 'läns "2" \\');
  expect(server.userGroup).toMatchObject({
    name: 'Night Guards',
    customGroupPermissions: { cameras: [771, 1027] },
  });
});

test('a user who was refused a name is deleted, and not the one who has it', async () => {
  const { listUsers, findUser } = await startGate();
  const user = await findUser('guard');
  // Only the field changes here. The update is refused, so the account is still remembered as
  // `guard`.
  user.username = 'operator';
  expect(await answerOf((callback) => user.update(callback))).toEqual([
    refusal('There is a user of this name already'),
  ]);

  await resultsOf((callback) => user.deleteUser(callback));
  // `operator` is still listed and `guard` is gone, so the deletion went by the remembered name
  // and not by the field.
  expect((await listUsers()).map(({ username }) => username)).toEqual(['operator', 'admin', 'keeper']);
});

test('a new user who got another name than the first one that was tried is deleted by that name', async () => {
  const { admin, listUsers, findGroup } = await startGate();
  const group = (await findGroup('Guards')) ?? new KZWEB2.UserGroup();
  const usersBefore = await listUsers();
  // The constructor remembers `operator` at once, although that name belongs to somebody else.
  // Adding the user under another name has to replace it.
  const user = new User(admin, 'operator');
  const add = () =>
    answerOf<[KZWEB2.ResponseStatus, ...unknown[]]>((callback) =>
      admin.addUser(callback, group, user, 'tide'),
    );
  expect((await add())[0].success).toBe(false);
  user.username = 'pia';
  expect((await add())[0].success).toBe(true);

  await resultsOf((callback) => user.deleteUser(callback));
  // Had the deletion gone by the first name, `operator` would be missing here and `pia` left over.
  expect(await listUsers()).toEqual(usersBefore);
});

test('an account remembers the name that was sent, and not the one typed since', async () => {
  const { demo, depot, sentTo } = await startDepot();
  await demo.answer(urls.users, { body: { success: true } });
  const user = new User(depot, 'ina', 'Operators', ldap);
  user.username = 'pia';
  const updated = answerOf((callback) => user.update(callback, undefined, ''));
  // Typed while the first update is still under way. When its answer comes, the account must
  // remember `pia`, which was sent, and not `eva`, which the field holds by then.
  user.username = 'eva';
  await updated;
  await resultsOf((callback) => user.update(callback));
  await resultsOf((callback) => user.update(callback));

  // The first request renames ina to pia, the second pia to eva. The third finds the name
  // unchanged and leaves out `originalName`. The empty password of the first call isn't sent
  // either.
  expect(await sentTo(urls.users)).toEqual([
    'PUT s=2&name=pia&accountType=1&originalName=ina',
    'PUT s=2&name=eva&accountType=1&originalName=pia',
    'PUT s=2&name=eva&accountType=1',
  ]);
});

test('an account that is looked after elsewhere stays as it is', async () => {
  const { depot } = await startDepot();
  const [users] = await resultsOf<[KZWEB2.User[]]>((callback) => depot.getUsers(callback));
  const managed = users.find(({ isManaged }) => isManaged);
  // Counts the accounts that have the flag at all, whether it is true or false.
  expect(users.filter(({ isOrphaned }) => isOrphaned !== undefined)).toHaveLength(2);
  const deleted = await answerOf((callback) => managed?.deleteUser(callback));
  expect(deleted).toEqual([refusal('This user is looked after elsewhere')]);
});
