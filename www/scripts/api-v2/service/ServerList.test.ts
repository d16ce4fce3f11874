import { expect, test } from 'vitest';
import { answerOf } from '../../../../test/browser/answerOf';
import { startRecorders } from '../../../../test/browser/recorders';
import * as KZWEB2 from '..';

const { urls, ResponseStatus } = KZWEB2;
const { livePermissions } = KZWEB2.userPermissions;

const getServers = (service: KZWEB2.Service) =>
  answerOf<[status: KZWEB2.ResponseStatus, servers?: KZWEB2.Server[]]>((callback) =>
    service.getServers(callback),
  );

const northGate = {
  id: 1,
  name: 'North Gate',
  login: true,
  canAutoLogin: true,
  address: '10.0.0.11',
  port: 22609,
  version: '8.2.0',
  licenseInfo: { macAddress: '00:11:22:33:44:55' },
  managedFeatures: [KZWEB2.serverManagementFeatures.users],
  group: { name: 'Passthrough', role: 1, permissions: { user: 1, admin: 0, group: 0 } },
};
const warehouse = {
  id: '12',
  name: 'Warehouse',
  login: false,
  group: null,
  user_permissions: { accessLevel: 5, live: true, ptz: true },
};

test.each([
  { form: 'JSON', body: { success: true, CSRF: true, list: [northGate, warehouse] } },
  { form: 'plain text', body: JSON.stringify({ CSRF: true, list: [northGate, warehouse] }) },
])('a list that comes as $form is read', async ({ body }) => {
  const { demo, service } = await startRecorders();
  await demo.answer(urls.getServerList, { body });

  const [status, servers] = await getServers(service);

  expect(status.success).toBe(true);
  expect(service.csrf).toBe(true);
  expect(servers).toMatchObject([
    {
      id: '1',
      sessionId: '1',
      name: 'North Gate',
      loginRequired: true,
      canAutoLogin: true,
      managedFeatures: [KZWEB2.serverManagementFeatures.users],
      macAddress: '00:11:22:33:44:55',
      detailInfo: { address: '10.0.0.11', port: 22609, version: '8.2.0' },
      passthroughGroup: {
        name: 'Passthrough',
        accessLevel: 1,
        permissions: { permissions: [livePermissions.base] },
      },
      passthroughPermissions: { livePermissions: { base: true, ptz: false } },
      userGroup: undefined,
    },
    {
      id: '12',
      loginRequired: false,
      canAutoLogin: false,
      macAddress: undefined,
      detailInfo: null,
      passthroughGroup: {
        accessLevel: 5,
        permissions: { permissions: [livePermissions.base, livePermissions.ptz] },
      },
    },
  ]);
});

test('a list that is fetched again updates the recorders already held and leaves their log-ins alone', async () => {
  const { demo, service } = await startRecorders();
  const renamed = { ...northGate, id: '1', name: 'South Gate', login: false, licenseInfo: undefined };
  await demo.answer(
    urls.getServerList,
    { body: { CSRF: true, list: [northGate] } },
    { body: { list: [warehouse, renamed, { ...renamed, version: '9.0.0', group: warehouse.group }] } },
  );
  const [, [server] = []] = await getServers(service);
  if (!server) throw new Error('The first list was empty.');
  const userPermissions = new KZWEB2.UserPermissions();
  Object.assign(server, { sessionId: '0x1f', username: 'operator', userPermissions });

  const [, servers] = await getServers(service);

  expect(servers?.map(({ id }) => id)).toEqual(['12', '1']);
  expect(servers?.[1]).toBe(server);
  expect(server).toMatchObject({
    name: 'South Gate',
    loginRequired: false,
    detailInfo: { version: '8.2.0' },
    macAddress: '00:11:22:33:44:55',
    passthroughPermissions: { livePermissions: undefined },
    sessionId: '0x1f',
    username: 'operator',
  });
  expect(server.userPermissions).toBe(userPermissions);
  expect(service.csrf).toBe(true);
});

test.each([
  {
    reply: 'a refusal',
    body: { success: false, errorText: 'Session expired' },
    errorText: 'Session expired',
  },
  { reply: 'the old failure text', body: KZWEB2.errors.servers, errorText: 'An error occurred.' },
  { reply: 'an error with a reason', status: 503, body: { errorText: 'Starting' }, errorText: 'Starting' },
  { reply: 'no list', body: { CSRF: false, list: 'none' }, errorText: 'An error occurred.' },
])('$reply changes nothing that is held', async ({ status, body, errorText }) => {
  const { demo, service } = await startRecorders();
  await demo.answer(urls.getServerList, { body: { CSRF: true, list: [northGate] } }, { status, body });
  const [, [server] = []] = await getServers(service);
  expect(await getServers(service)).toEqual([new ResponseStatus(false, errorText)]);
  expect(server?.name).toBe('North Gate');
  expect(service.csrf).toBe(true);
});

test('a recorder keeps its name where a newer list has none', async () => {
  const { demo, service } = await startRecorders();
  await demo.answer(
    urls.getServerList,
    { body: { list: [northGate] } },
    { body: { list: [null, { name: 'Nameless' }, { ...northGate, name: {} }] } },
  );
  await getServers(service);
  expect(await getServers(service)).toMatchObject([{ success: true }, [{ name: 'North Gate' }]]);
});

test.each([
  { login: 'false', isOpen: true },
  { login: 'False', isOpen: true },
  { login: '0', isOpen: true },
  { login: 'true', isOpen: false },
  { login: 'odd', isOpen: false },
])('a recorder whose log-in is told as "$login" is open: $isOpen', async ({ login, isOpen }) => {
  const { demo, service } = await startRecorders();
  await demo.answer(urls.getServerList, { body: { list: [{ ...northGate, login }] } });
  const [, [server] = []] = await getServers(service);
  expect(server?.isPassthroughServer()).toBe(isOpen);
});

test('a recorder that the log-in calls otherwise than the list keeps that name until the list has a new one', async () => {
  const { demo, service } = await startRecorders();
  const listAs = (name: string) =>
    demo.answer(urls.getServerList, { body: { list: [{ ...northGate, name }] } });
  await listAs('Gate 1');
  const [, [server] = []] = await getServers(service);
  if (!server) throw new Error('The list was empty.');
  await demo.answer(urls.login, { body: { sessionId: '0x1f', name: 'North Gate' } });
  await answerOf((callback) => server.login(callback, 'operator', 'secret'));
  expect(server.name).toBe('North Gate');

  await getServers(service);
  server.renew(server); // as clients do that hold the same object
  await getServers(service);
  expect(server.name).toBe('North Gate');

  await listAs('South Gate');
  await getServers(service);
  expect(server.name).toBe('South Gate');
});
