/*
 * Checks the administrative requests of a recorder: users, groups, plugins, system details and
 * archive targets. The plain reads share one table, in which each row names a method, its path, a
 * reply and what the callback should get. One test runs every row through a success and a refusal,
 * and another borrows the names to try the methods without a callback. Archive targets and adding
 * a user have tests of their own, since they read nested records or send a form.
 */
import { expect, test } from 'vitest';
import { answerOf, refusal } from '../../../../test/browser/answerOf';
import { startRecorders } from '../../../../test/browser/recorders';
import * as KZWEB2 from '..';

const { urls, ResponseStatus } = KZWEB2;

/**
 * This is the group as it is sent, and `group` below is the same one as it is read. The two must
 * change together: the table compares them, and the last test sends `group` back out.
 */
const groupRecord = {
  name: 'Operators',
  role: 1,
  permissions: { user: 1, admin: 0, group: 0 },
  priorities: [{ priority: 3, value: 2 }],
  guid: 'g-1',
  cameras: [1, 4, 9],
  audios: [],
  serials: [],
  softTriggers: [],
  managed: true,
};
const group = new KZWEB2.UserGroup(
  'Operators',
  KZWEB2.accessLevelType.none,
  new KZWEB2.UserGroupPermissions([KZWEB2.userPermissions.livePermissions.base]),
  [new KZWEB2.UserGroupPriority(KZWEB2.groupPriorityTypes.client, 2)],
  'g-1',
  new KZWEB2.CustomGroupPermissions([1, 4, 9]),
  true,
);

const connected = { username: 'operator', level: 7, address: '10.0.0.50', streams: 2, audit: true };

/** Every read with a reply and what becomes of it. */
const reads = [
  {
    name: 'getSystemUsageInfo',
    path: urls.serverUsers,
    reply: { users: [connected] },
    // What is expected comes from a function because some rows need the server, which each test
    // starts for itself. It returns the callback's arguments after the status, so a list stands
    // inside another list.
    expected: () => [[new KZWEB2.SystemUsageInfo('operator', 7, '10.0.0.50', 2, true)]],
  },
  {
    name: 'getSystemPluginInfo',
    path: urls.serverPlugins,
    reply: {
      plugins: [
        { name: 'Audio', filename: 'audio.dll', version: '1.2', isOpen: true, openCode: 5 },
        { name: 'Serial', isOpen: false },
      ],
    },
    // The open plugin is sent with the code 5 but expected with 0, and the closed one, sent
    // without a code, with -1. Texts that are missing become empty.
    expected: () => [
      [
        new KZWEB2.SystemPluginInfo('Audio', 'audio.dll', '1.2', true, 0),
        new KZWEB2.SystemPluginInfo('Serial', '', '', false, -1),
      ],
    ],
  },
  {
    name: 'getSystemInformation',
    path: urls.systemInfo,
    reply: {
      systemName: 'North Gate',
      utf8Enabled: true,
      serialNumber: 'SN-1',
      os: 'Linux',
      runningSince: 'May',
    },
    expected: (server: KZWEB2.Server) => {
      const hardware = new KZWEB2.SystemHardwareInfo('SN-1', '', '', '', '', '', 'Linux', 'May');
      return [new KZWEB2.SystemConfig(server, 'North Gate', hardware, true)];
    },
  },
  {
    name: 'getUserGroups',
    path: urls.userGroups,
    reply: { groups: [groupRecord] },
    expected: (server: KZWEB2.Server) => [[group], server],
  },
  {
    name: 'getUsers',
    path: urls.users,
    reply: {
      users: [{ name: 'operator', groupName: 'Operators', accountType: 1, isOrphaned: true, managed: true }],
    },
    expected: (server: KZWEB2.Server) => [
      [new KZWEB2.User(server, 'operator', 'Operators', KZWEB2.accountTypes.ldap, true, true)],
      server,
    ],
  },
] as const;

test.each(reads)('$name reads its reply, and reports a refusal', async ({ name, path, reply, expected }) => {
  const { demo, gate: server } = await startRecorders();
  // The two answers are used in turn: the first `ask` gets the reply, the second the refusal.
  await demo.answer(path, { body: reply }, { body: { success: false, errorText: 'Not permitted' } });
  const ask = () => answerOf((callback) => server[name](callback));

  expect(await ask()).toEqual([new ResponseStatus(true), ...expected(server)]);
  expect(await ask()).toEqual([new ResponseStatus(false, 'Not permitted')]);

  // The session is the whole query, so a read that sent anything more would fail here.
  const [sent] = await demo.requests(path);
  expect(sent).toMatchObject({ method: 'GET', query: [['s', '0x1f']] });
});

test.each([...reads.map(({ name }) => name), 'addUser', 'checkSession'] as const)(
  '%s refuses to ask for nobody',
  (name) => {
    const server = new KZWEB2.Server(new KZWEB2.Service());
    // `Reflect.apply` gets past the type check that would demand a callback. The server was never
    // connected, so the complaint has to come before anything is asked of it.
    expect(() => Reflect.apply(server[name], server, [])).toThrow('Callback required');
  },
);

test('connected users are read even from a reply that calls itself a failure', async () => {
  const { demo, gate: server } = await startRecorders();
  // Here the list of users outweighs `success: false`. In the table above, a refusal that brings
  // no list is still reported as one.
  await demo.answer(urls.serverUsers, { body: { success: false, users: [connected] } });
  const answer = await answerOf((callback) => server.getSystemUsageInfo(callback));
  expect(answer).toMatchObject([{ success: true }, [{ username: 'operator' }]]);
});

test('the archives of a recorder come with the log-ins that fill and search them', async () => {
  const { demo, gate } = await startRecorders();
  const search = { enabled: true, address: 'https://a.example', username: 'ann', password: 'sesame' };
  const upload = { address: 'https://b.example', percentToUse: 80, password: '', expirationType: 2 };
  // The mount point sent as null has to leave the default of `ArchiveUploadConfig` in place. The
  // second target lacks nearly everything: its id becomes 0, it counts as not enabled, and its
  // type 99 is kept as it came.
  const archiveTargets = [
    { id: 3, enabled: true, type: 6, upload: { ...upload, mountPoint: null }, search },
    { type: 99, search: null },
  ];
  await demo.answer(urls.archiveTargets, { body: { success: true, archiveTargets } }, { body: {} });
  const ask = () => answerOf((callback) => gate.configuration.getArchiveTargets(callback));

  const { ArchiveTarget } = KZWEB2;
  const targets = [
    new ArchiveTarget(gate, 3, true, 6, { ...new KZWEB2.ArchiveUploadConfig(), ...upload }, search),
    new ArchiveTarget(gate, 0, false, 99),
  ];
  expect(await ask()).toEqual([new ResponseStatus(true), targets]);
  // An empty reply is a success with no targets, not a failure.
  expect(await ask()).toEqual([new ResponseStatus(true), []]);
  const { configuration } = gate;
  expect(() => Reflect.apply(configuration.getArchiveTargets, configuration, [])).toThrow(
    'Callback required',
  );
});

test('a new user is sent with the group', async () => {
  const { demo, gate: server } = await startRecorders();
  await demo.answer(
    urls.users,
    { body: { success: true } },
    { body: { success: false, errorText: 'Name taken' } },
  );
  const user = new KZWEB2.User(server, 'new one', 'Operators');
  // The password holds an umlaut, a space and "&", which would garble or split the form if they
  // weren't encoded.
  const add = () => answerOf((callback) => server.addUser(callback, group, user, 'pä ss&1'));

  // A success gives back the very user, group and password that were passed in; a refusal brings
  // the status alone.
  expect(await add()).toEqual([new ResponseStatus(true), user, group, 'pä ss&1']);
  expect(await add()).toEqual([refusal('Name taken')]);

  const [sent] = await demo.requests(urls.users);
  expect(sent?.method).toBe('POST');
  // The form must match in full, so a surplus field fails as well. Lists go out joined by commas,
  // and empty ones as empty fields rather than being left out. The client priority of 2 arrives as
  // `grpRemotePriority`.
  expect(Object.fromEntries(sent?.form ?? [])).toEqual({
    s: '0x1f',
    name: 'new one',
    password: 'pä ss&1',
    role: '1',
    accountType: '0',
    guid: 'g-1',
    grpName: 'Operators',
    grpGroupPermission: '0',
    grpUserPermission: '1',
    grpAdminPermission: '0',
    grpCameras: '1,4,9',
    grpAudios: '',
    grpSerials: '',
    grpSoftTriggers: '',
    grpRemotePriority: '2',
  });
});
