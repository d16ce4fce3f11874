/*
 * Drives the store of recorders through real actions and checks what its static getters then
 * return. Some tests hand in recorders they built themselves, as if a web service had just listed
 * them; others log in to a demo server and check which requests and sessions are left there.
 * Actions that wait for an answer follow one order: the promise from `nextAction` is made first,
 * then the action is fired, then the promise is awaited. The stores are shared by all tests, so
 * everything is reset before each.
 */
import { beforeEach, expect, test } from 'vitest';
import { startDemo } from '../../../../test/browser/demo';
import { startFakePhone } from '../../../../test/browser/fakePhone';
import { nextAction } from '../../../../test/browser/nextAction';
import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import ServerActions from '../actions/ServerActions';
import ServiceActions from '../actions/ServiceActions';
import { ListSortTypes } from '../libs/SortUtils';
import { ServerLoginTypes } from '../types/ServerLoginTypes';
import ServerStore from './ServerStore';
import { createService } from './service/createService';

const { none, explicit } = ServerLoginTypes;

/**
 * The log-in that a web service offers to all its recorders. It goes in as the default user name
 * and password, and is expected back as a recorder's own user data.
 */
const FOR_ALL = { username: 'guard', password: 'shared' };

const KNOWN = {
  serverKey: 'k3/1/',
  enabled: true,
  loginType: 3,
  credentials: { username: 'operator', password: 'open sesame' },
};

beforeEach(() => ApplicationActions.resetAllData());

function addService(url = 'http://gate.example', slug = 'k3'): KZWEB2.Service {
  const added = createService({ slug, url, protocol: 'http' });
  ServiceActions.addService(added);
  return added.service;
}

/** Lists a recorder that is open to all. */
function listRecorder(service: KZWEB2.Service): KZWEB2.Server {
  const server = new KZWEB2.Server(service, 'Gate', '1', false);
  // The store takes a list as complete: a second call for the same web service with another
  // recorder would schedule the first one for removal.
  ServiceActions.fetchServersSuccess(service, [server]);
  return server;
}

test('a phone keeps log-ins, and a desktop browser does not: others may sit down at it', () => {
  ServerActions.loadStorageData({ servers: [KNOWN] });
  expect(ServerStore.toStorageData()).toEqual({ servers: [{ serverKey: 'k3/1/', enabled: true }] });
  // A log-in type without credentials: a desktop browser can't tell what was chosen, so it writes
  // no entry at all.
  const waiting = { serverKey: 'k3/1/', enabled: false, loginType: KNOWN.loginType };
  ServerActions.loadStorageData({ servers: [waiting] });
  expect(ServerStore.toStorageData()).toEqual({ servers: [] }); // another window may have the log-in
  // Loading replaces all entries, so the full one must come back before the phone is tried.
  ServerActions.loadStorageData({ servers: [KNOWN] });
  // The kind of device counts when the state is written, not when it is loaded: the entry loaded
  // just before now comes out with its credentials.
  startFakePhone();
  expect(ServerStore.toStorageData()).toEqual({ servers: [KNOWN] });
  const { credentials, ...withoutLogin } = KNOWN;
  expect(ServerStore.toExportData()).toEqual({ servers: [withoutLogin] });
  expect(ServerStore.toExportData(true)).toEqual({ servers: [KNOWN] });
});

// `login` is what the user enters, `next` what is left after a restart. With keeper/own the
// password comes back empty, and must not turn into guard/shared; a recorder given the common
// log-in gets that again.
test.each([
  { chosen: 'that of somebody else', login: { username: 'keeper', password: 'own' }, next: { password: '' } },
  { chosen: 'the public account', login: { loginType: none }, next: { loginType: none, password: '' } },
  { chosen: 'the one for all recorders', login: FOR_ALL, next: FOR_ALL },
])('where a log-in to a recorder was $chosen, a desktop browser starts with no other', ({ login, next }) => {
  const service = addService();
  const userData = {
    useDefaultCredentials: true,
    defaultUsername: FOR_ALL.username,
    defaultPassword: FOR_ALL.password,
  };
  ServiceActions.setUserData({ service, userData });
  const server = listRecorder(service);
  expect(ServerStore.getUserData(server)).toMatchObject(FOR_ALL);
  // `login` is spread last, so a row overrides only what it names: the second stays without a user
  // name, and replaces the explicit type by none.
  ServerActions.updateServerSettings({ server, loginType: explicit, username: '', password: '', ...login });
  const stored = ServerStore.toStorageData();
  // The closing quote ties "own" to the end of a JSON string, so the same letters inside a longer
  // word don't count.
  expect(JSON.stringify(stored)).not.toMatch(/keeper|own"|guard|shared/);

  // Stands for a restart: only `stored` survives. It is loaded before the recorder is listed,
  // because listing decides about a recorder from the entries already there.
  ApplicationActions.resetAllData();
  ServerActions.loadStorageData(stored);
  const again = addService();
  ServiceActions.setUserData({ service: again, userData });
  const listed = listRecorder(again);
  expect(ServerStore.getUserData(listed)).toMatchObject({ enabled: true, ...next });
  // As when the vault opens late, or the web service moves.
  ServiceActions.setUserData({ service: again, userData });
  // The change of settings has taken the recorder off the list, but its user data is kept apart
  // from the list and is still found.
  expect(ServerStore.getUserData(listed)).toMatchObject({ enabled: true, ...next });
});

test('a list that is fetched again lists nothing twice, and every session lives on', async () => {
  const demo = await startDemo({ recorders: ['northGate', 'warehouse'] });
  const service = addService(demo.url);
  const fetchServers = async () => {
    const answered = nextAction(ServiceActions.fetchServersSuccess);
    ServiceActions.fetchServers(service);
    await answered;
  };
  await fetchServers();
  const before = ServerStore.getServers();
  const [northGate] = before;
  if (!northGate) throw new Error('There are two recorders.');
  const loggedIn = nextAction(ServerActions.performLoginSuccess);
  ServerActions.performLogin(northGate, explicit, 'operator', 'pä ss&1');
  await loggedIn;

  await fetchServers();
  // The same recorder in another object, as a client without a memory would deliver it.
  ServiceActions.fetchServersSuccess(service, [new KZWEB2.Server(service, 'South Gate', '1')]);

  // The last list lacks the second recorder, which goes only with a deferred `dropServer`. An
  // `await` before these checks could let that happen, and the count would be 1.
  expect(ServerStore.getServers()).toHaveLength(2);
  // Compared by identity: an equal copy would not carry the session that the first object holds.
  expect(ServerStore.getServers().every((server, index) => server === before[index])).toBe(true);
  expect(northGate).toMatchObject({ name: 'South Gate', sessionId: '0x1f', username: 'operator' });
  expect(ServerStore.getServerById(service, '0x1f')).toBe(northGate);
});

test.each([
  { change: 'disabled', act: (service: KZWEB2.Service) => ServiceActions.disableService(service) },
  { change: 'deleted', act: (service: KZWEB2.Service) => ServiceActions.deleteService(service) },
  {
    change: 'edited',
    act: (service: KZWEB2.Service) => ServiceActions.setUserData({ service, userData: {} }),
  },
  {
    change: 'reached anew',
    // Without `enabledServices` the store would ignore the reset and keep its recorders.
    act: (service: KZWEB2.Service) =>
      ApplicationActions.resetConnection({ connectionType: 'wifi', enabledServices: [service] }),
  },
])('when a web service is $change, the sessions of its recorders end, and no others', async ({ act }) => {
  const demo = await startDemo({ recorders: ['northGate'] });
  // The slug k30 begins with k3, so matching keys by a bare prefix would end the session of the
  // depot too.
  const [service, other] = [addService(demo.url), addService('http://depot.example', 'k30')];
  const [gate, depot] = [listRecorder(service), listRecorder(other)];
  const loggedIn = nextAction(ServerActions.performLoginSuccess);
  ServerActions.performLogin(gate, explicit, 'operator', 'pä ss&1');
  await loggedIn;
  // Nothing is sent for the depot: the action alone makes the store note a log-in, which is enough
  // to see whether it survives.
  ServerActions.performLoginSuccess(depot, explicit);

  act(service);
  // A late answer must not bring the log-in back: the store renews the time only of a log-in it
  // still knows.
  ServerActions.performKeepAliveSuccess(gate); // comes too late
  expect(ServerStore.getServers()).toEqual([depot]);
  expect([gate, depot].map((server) => ServerStore.getLoginInfo(server)?.type)).toEqual([
    undefined,
    explicit,
  ]);
  await expect.poll(() => demo.openLogins()).toMatchObject({ recorder: 0 });
});

test('no session stays open when everything is forgotten', async () => {
  const demo = await startDemo({ recorders: ['northGate'] });
  const gate = listRecorder(addService(demo.url));
  const loggedIn = nextAction(ServerActions.performLoginSuccess);
  ServerActions.performLogin(gate, explicit, 'operator', 'pä ss&1');
  await loggedIn;
  ApplicationActions.resetAllData();
  // The log-out is sent without being awaited, hence the polling. It depends on the store ending
  // the sessions before it empties its list.
  await expect.poll(() => demo.requests(KZWEB2.urls.logout)).toMatchObject([{ query: [['s', '0x1f']] }]);
});

test('new settings of a web service reach the recorders that have none of their own', () => {
  const service = addService();
  const [gate, depot] = ['1', '2'].map((id) => new KZWEB2.Server(service, 'Recorder', id));
  if (!gate || !depot) throw new Error('There are two recorders.');
  ServiceActions.fetchServersSuccess(service, [gate, depot]);
  ServerActions.updateServerSettings({ server: gate, username: 'kim', password: 'own', loginType: explicit });
  // An empty password keeps the earlier one while the user name changes: kim/own becomes lee/own.
  ServerActions.updateServerSettings({ server: gate, username: 'lee', password: '', loginType: explicit });

  const userData = { useDefaultCredentials: true, defaultUsername: 'guard', defaultPassword: 'shared' };
  ServiceActions.setUserData({ service, userData });

  expect(ServerStore.getUserData(gate)).toMatchObject({ username: 'lee', password: 'own' });
  expect(ServerStore.getUserData(depot)).toMatchObject({ username: 'guard', password: 'shared' });
});

// Without a slug, or with one that has no entries, the answer is yes. Both recorders of k3 are
// off, so no; the enabled k30/1/ must not count for k3.
test.each([
  { slug: '', isNeeded: true },
  { slug: 'new', isNeeded: true },
  { slug: 'k3', isNeeded: false },
  { slug: 'k30', isNeeded: true },
])('that the web service "$slug" may be needed is $isNeeded', ({ slug, isNeeded }) => {
  const servers = ['k3/1/', 'k3/2/', 'k30/1/'].map((serverKey) => ({
    serverKey,
    enabled: serverKey === 'k30/1/',
  }));
  ServerActions.loadStorageData({ servers });
  expect(ServerStore.checkMinServerEnabled(slug)).toBe(isNeeded);
});

test('recorders of the same name are sorted by their web service', () => {
  const [first, second] = [addService('http://b.example', 'k1'), addService('http://a.example', 'k2')];
  const annex = new KZWEB2.Server(second, 'annex', '2', false);
  const servers = [listRecorder(first), listRecorder(second), annex];
  // Names both recorders of the second web service, since one left out would be dropped.
  ServiceActions.fetchServersSuccess(second, servers.slice(1));
  const sorted = ServerStore.getServers(ListSortTypes.alphabetical);
  // The annex comes first although its name is in lower case. The two named Gate follow with
  // a.example before b.example, against the order of their slugs.
  expect(sorted.map((server) => servers.indexOf(server))).toEqual([2, 1, 0]);
});

test('the relay slows down only the recorders that the web service has named', () => {
  const service = addService();
  const [slow, fast, unknown] = ['aa:bb', 'cc:dd', undefined].map((macAddress, index) =>
    Object.assign(new KZWEB2.Server(service, '', `${index}`), { macAddress }),
  );
  // Only the first address is named. The third recorder has none, and counts as not throttled.
  ServiceActions.fetchAddressesSuccess(service, new KZWEB2.ServiceAddresses(), ['aa:bb']);
  expect([slow, fast, unknown].map((server) => server && ServerStore.isRelayThrottled(server))).toEqual([
    true,
    false,
    false,
  ]);
});
