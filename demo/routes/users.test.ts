/*
 * Checks how accounts and their groups are added, changed and read at one recorder, and who is
 * listed as connected. startGate logs in as administrator and hands out a sender for account
 * requests. Several tests then read the service's list of changes, which shows what was really
 * stored, apart from what the reply said.
 */
import { expect, test } from 'vitest';
import { urls } from '../../www/scripts/api-v2/head/urls';
import { permissions } from '../site/userGroups';
import { openStream } from '../testing/openStream';
import { startService } from '../testing/startService';

/**
 * One call gives both numbers, as a group keeps its user and group permissions in separate fields.
 */
const { user, group } = permissions({ live: ['base', 'cameras'], items: ['groupVideo', 'groupSoftTrigger'] });

/** A group that may watch these cameras, and was loaded with the permission for all of them. */
const guards = {
  role: '1',
  grpName: 'Guards',
  grpUserPermission: `${user}`,
  grpAdminPermission: '0',
  grpGroupPermission: `${group}`,
  grpCameras: '771',
};

async function startGate() {
  const started = await startService({ recorders: ['northGate'] });
  const s = await started.logIn(1, 'admin', 'gate');
  // The fields of a test come last, so they can replace the session or the account type.
  const send = async (method: 'POST' | 'PUT', data: Record<string, string>) =>
    (await started.ask(urls.users, { method, body: new URLSearchParams({ s, accountType: '0', ...data }) }))
      .body;
  return { ...started, s, send };
}

test('a group with a list of cameras sees only those, whatever its permission for all of them says', async () => {
  const { get, logIn, send } = await startGate();
  // The existing account is moved into the new group, and only the log-in after this takes up the
  // new rights.
  await send('PUT', { name: 'guard', ...guards });
  const { body } = await get('getCameraList', { s: await logIn(1, 'guard', 'door') });
  // An array has to match in length too, so a second camera would fail the test.
  expect(body).toMatchObject({ Cameras: [{ id: '771' }] });
});

test('without an id, the name of a known group means that group, and never one that every recorder has', async () => {
  const { service, get, s, send } = await startGate();
  const countGroups = async () =>
    ((await get('userGroups', { s })).body as { groups: unknown[] }).groups.length;
  const before = await countGroups();

  // An empty id counts as none. This request creates the group Night; the next one finds it by
  // name and changes its cameras, so the count rises by one and not by two.
  await send('POST', { name: 'pia', password: 'tide', ...guards, grpName: 'Night', guid: '' });
  await send('PUT', { name: 'pia', ...guards, grpName: 'Night', guid: '', grpCameras: '1027' });
  expect(await countGroups()).toBe(before + 1);
  expect(await send('PUT', { name: 'pia', ...guards, grpName: 'Operators', guid: '' })).toMatchObject({
    success: false,
  });
  // One request can leave two entries, the group before its user. The refused move to Operators
  // leaves none.
  expect(service.changes()).toMatchObject([
    { kind: 'group', id: 'Night', done: 'added', fields: { cameras: [771] } },
    { kind: 'user', id: 'pia', done: 'added', fields: { password: 'tide' } },
    { kind: 'group', id: 'Night', done: 'changed', fields: { cameras: [1027] } },
  ]);
});

test('a change can be carried out while its reply is lost, once', async () => {
  const { service, send } = await startGate();
  // The fault holds for one request: the password is stored, but the client sees a failure.
  // Sending the same again then succeeds and adds no second entry to the changes.
  service.answerOne({ path: urls.users, recorder: 1 }, { fault: 'drop', isCarriedOut: true });
  await expect(send('PUT', { name: 'guard', password: 'window' })).rejects.toThrow();
  expect(await send('PUT', { name: 'guard', password: 'window' })).toEqual({ success: true });
  expect(service.changes()).toMatchObject([{ id: 'guard', fields: { password: 'window' } }]);
});

test('users who are looked after elsewhere can only be read', async () => {
  const { service, get, s, send } = await startGate();
  service.manageUsers(1, true);
  service.addAccounts(1, 2000);
  expect((await get('getServerList')).body).toMatchObject({ list: [{ managedFeatures: [1] }] });
  expect(await send('PUT', { name: 'guard', password: 'window' })).toMatchObject({ success: false });
  // The 2000 added accounts join the 4 that the recorder comes with. Reading still works while
  // changes are refused.
  expect(((await get('users', { s })).body as { users: unknown[] }).users).toHaveLength(2004);
});

test('those who are connected are listed with what they watch', async () => {
  const { service, get, s } = await startGate();
  const stream = await openStream(service, `s=${s}&camera=771`);
  expect((await get('serverUsers', { s })).body).toMatchObject({
    users: [{ username: 'admin', streams: 1 }],
  });
  stream.socket.close();
  // The service learns of the closed socket a little later, so the list is asked for until the
  // stream is gone.
  await expect
    .poll(async () => (await get('serverUsers', { s })).body)
    .toMatchObject({ users: [{ streams: 0 }] });
});
