/*
 * Mounts the components that connect web services against demo services, then reads the outcome
 * from the stores and from the requests the demos have recorded. The order matters: a test starts
 * its demo, sets up the trouble there and adds the web service to the stores before it mounts,
 * because mounting begins the connection. The work runs on in the background, so expectations poll
 * until a state is reached, and a plain expect follows where an earlier poll has already settled
 * things. Several tests wait for StartupStore's completed servers, which mark the end of a
 * recorder's start, whether or not it succeeded.
 */
import { StrictMode } from 'react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { addService } from '../../../../../test/browser/addService';
import { startDemo } from '../../../../../test/browser/demo';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { serverNamed } from '../../../../../test/browser/knownRecorders';
import { nextAction } from '../../../../../test/browser/nextAction';
import { auth, serverDefaults } from '../../../../../test/browser/operator';
import { type Rendered, render } from '../../../../../test/browser/render';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import ServerActions from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
import APIFetchStore from '../../stores/APIFetchStore';
import { getServerStatus } from '../../stores/aggregators/Server';
import { getServiceStatus } from '../../stores/aggregators/Service';
import CameraStore from '../../stores/CameraStore';
import ServerStore from '../../stores/ServerStore';
import ServiceStore from '../../stores/ServiceStore';
import StartupStore from '../../stores/StartupStore';
import SystemAlertsStore from '../../stores/SystemAlertsStore';
import { ConnectionText } from '../../types/ConnectionTypes';
import { DEFAULT_ACTION_TIMEOUT } from '../../utils/queue/SequenceQueueItem';
import { createLogin } from '../../utils/steps/createLogin';
import { RuntimeInitializer } from './RuntimeInitializer';
import { ServiceInitializer } from './ServiceInitializer';

/**
 * Renders a fixed list of initializers. Switching a service off in the stores therefore doesn't
 * unmount its initializer here, unlike with RuntimeInitializer, which follows the enabled
 * services.
 */
const connect = (...services: readonly KZWEB2.Service[]) =>
  render(services.map((service) => <ServiceInitializer key={service.slug} service={service} />));

/** Each web service and each recorder with its state, as far as there is any. */
const getStates = () =>
  Object.fromEntries([
    ...ServiceStore.getServices().map((service) => [service.name, getServiceStatus(service)]),
    ...ServerStore.getServers().map((server) => [
      `${server.service.name}: ${server.name}`,
      ConnectionText[getServerStatus(server)],
    ]),
  ]);

/**
 * Service names become the keys, so two web services of one test need different names, or the
 * later one replaces the earlier. An empty object means that there is no configuration alert.
 */
const getAlerts = () =>
  Object.fromEntries(
    SystemAlertsStore.getConfigAlerts().map(({ service, errors }) => [
      service.name,
      errors.map(({ description }) => description),
    ]),
  );

/**
 * The outer keys are dropped and the names of calls in state 'started' remain, so a call that runs
 * for two owners is listed twice. An empty list means that nothing is under way.
 */
const getRunningCalls = () =>
  Object.values(APIFetchStore.getState()).flatMap((calls) =>
    Object.entries(calls).flatMap(([call, state]) => (state === 'started' ? [call] : [])),
  );

/**
 * Starts six demos and then gives four of them their trouble; 'old' has it from its version, and
 * 'fine' has none. The names of the returned demos become the names of the web services.
 */
async function startInTrouble() {
  // The names on the left match the calls by position, so both lists must be changed together.
  const [fine, silent, old, late, moved, terse] = await Promise.all([
    startDemo({ recorders: ['warehouse', 'northGate'] }),
    startDemo(),
    startDemo({ version: '7.5.9.9', anyOrigin: true }),
    startDemo(),
    startDemo(),
    startDemo(),
  ]);
  // A closed address and a held answer are different troubles: 'silent' can't be reached at all,
  // while 'late' can, but leaves the request for its recorders open until it is released.
  await silent.closeAddress(silent.url);
  await late.hold('serverlist.web');
  await terse.hold('addresses.web'); // says nothing of itself, and has all its recorders
  // The relay is the one way left to 'moved' once its own address is closed.
  const relay = await moved.openAddress();
  await moved.setAddresses({ relay });
  await moved.closeAddress(moved.url);
  return { fine, silent, old, late, moved, terse, relay };
}

test('web services in trouble hold up no other, and say what is wrong', async () => {
  startFakePhone();
  const { relay, ...demos } = await startInTrouble();
  // Destructuring has taken the relay out, so this loop sees the six demos and nothing else.
  for (const [name, { url }] of Object.entries(demos)) {
    const service = addService(url, { name, ...(name === 'fine' && { serverDefaults }) });
    if (name !== 'moved') continue;
    // An earlier run has learnt of the relay.
    const address = new KZWEB2.NetworkAddress('http', '127.0.0.1', Number(new URL(relay).port));
    // This has to be in the store before anything connects, since 'moved' no longer answers at the
    // address it was added with. Both address lists stay empty, which leaves the relay as the
    // alternative.
    ServiceActions.fetchAddressesSuccess(
      service,
      new KZWEB2.ServiceAddresses([], [], undefined, address),
      [],
    );
  }
  connect(...ServiceStore.getServices());

  // 'silent', 'old' and 'late' have no recorder entries, because none of them has delivered a
  // list. 'terse' has one although its addresses are still held.
  const states = {
    fine: 'connected',
    'fine: Warehouse': 'Connected',
    'fine: North Gate': 'Connected',
    silent: 'error',
    old: 'error',
    late: 'connecting',
    moved: 'connected',
    'moved: Harbour Depot': 'Connected',
    terse: 'connected',
    'terse: Harbour Depot': 'Connected',
  };
  await expect.poll(getStates, { timeout: DEFAULT_ACTION_TIMEOUT }).toEqual(states); // before any step is given up
  expect(getAlerts()).toEqual({
    silent: [expect.stringContaining('Unable to connect to the web service.')],
    old: ['Unable to connect to an unsupported web service version.'],
  });
  // These are the two held requests, the recorder list of 'late' and the addresses of 'terse'. The
  // web services that failed have left nothing running.
  await expect
    .poll(getRunningCalls)
    .toEqual(['ServiceActions.fetchServers', 'ServiceActions.fetchAddresses']);

  // Releasing both changes the state of 'late' alone, which gains its recorder; 'terse' was
  // connected before.
  await demos.late.release('serverlist.web');
  await demos.terse.release('addresses.web');
  await expect.poll(getStates).toEqual({ ...states, late: 'connected', 'late: Harbour Depot': 'Connected' });
  await expect.poll(getRunningCalls).toEqual([]);
});

test('a web service that could not list its recorders at the start does so once the user opens another page', async () => {
  const demo = await startDemo();
  await demo.answer('serverlist.web', { status: 500 });
  connect(addService(demo.url, { name: 'busy' }));
  await expect.poll(getStates).toEqual({ busy: 'error' });

  // The demo has to recover before the page changes, or the new attempt could meet the 500 again.
  await demo.release('serverlist.web');
  ApplicationActions.changePage('cameras');
  await expect.poll(getStates).toEqual({ busy: 'connected', 'busy: Harbour Depot': 'Connected' });
  expect(getAlerts()).toEqual({});
});

test('everything is asked once, also in development, where React mounts components twice', async () => {
  const demo = await startDemo({ recorders: ['northGate'] });
  const service = addService(demo.url, { serverDefaults });
  // StrictMode runs an effect, its cleanup and the effect again. The test fails if the discarded
  // first mount sends a request that the second one repeats.
  render(
    <StrictMode>
      <ServiceInitializer service={service} />
    </StrictMode>,
  );
  // Once the recorder's start is complete, the list of requests can be read.
  await expect.poll(() => StartupStore.getCompletedServers()).toHaveLength(1);
  const asked = (await demo.requests()).map(({ method, path }) => `${method} ${path}`);
  // A Set drops repeats, so the two lists are equal only if no method and path occur twice: two
  // entries 'GET a' would be compared with one.
  expect(asked).toEqual([...new Set(asked)]);
});

const renewSession = (server: KZWEB2.Server) => ServerActions.performLogin(...createLogin(server));

test('a session that has ended is renewed, as are those beside it, and nothing is fetched a second time', async () => {
  const demo = await startDemo({ recorders: ['warehouse', 'northGate'] });
  connect(addService(demo.url, { name: 'Site', serverDefaults }));
  const connected = { Site: 'connected', 'Site: Warehouse': 'Connected', 'Site: North Gate': 'Connected' };
  await expect.poll(getStates).toEqual(connected);
  await expect.poll(() => StartupStore.getCompletedServers()).toHaveLength(2);
  const gate = serverNamed('North Gate');
  // The id is copied now, because the same server object is expected to carry the new one later.
  const { sessionId } = gate;

  await demo.endSessions();
  // Forgets the requests of the start, which include the camera lists, so that the last check
  // counts what the renewal asks for and nothing earlier.
  await demo.forgetRequests();
  // One recorder is checked, yet two open log-ins are expected below: the session of Warehouse
  // must be renewed along with that of North Gate.
  ServerActions.checkSession(gate);
  await expect.poll(() => gate.sessionId).not.toBe(sessionId);
  await expect.poll(() => demo.openLogins()).toMatchObject({ recorder: 2 });
  await expect.poll(getStates).toEqual(connected);
  expect(await demo.requests('cameralist.web')).toEqual([]);
});

test('a recorder that was down at the start gets its cameras with the first log-in that succeeds', async () => {
  const demo = await startDemo({ recorders: ['northGate'] });
  await demo.refuseLogins('1', 500);
  connect(addService(demo.url, { name: 'Site', serverDefaults }));
  // A recorder counts as completed even though its log-in failed, so this waits for the end of the
  // attempt and not for success.
  await expect.poll(() => StartupStore.getCompletedServers()).toHaveLength(1);
  expect(getAlerts()).toEqual({ Site: ['An error occurred while logging in.'] });
  expect(getStates()).toMatchObject({ 'Site: North Gate': 'Login Failed (Internal Server Error)' });

  // Without a status the demo accepts log-ins again.
  await demo.refuseLogins('1');
  renewSession(serverNamed('North Gate'));
  await expect.poll(() => CameraStore.getSourceCameras(serverNamed('North Gate'))).not.toEqual([]);
  await expect.poll(getRunningCalls).toEqual([]);
  // The later success adds no second entry for the same recorder.
  expect(StartupStore.getCompletedServers()).toHaveLength(1);
});

test('a web service that answers late is not waited for, and connected once it answers', async () => {
  // Replaces just the two timeout functions, and lets the fake clock move on with real time. The
  // test can then jump over a timeout while the requests themselves run as usual.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  onTestFinished(() => void vi.useRealTimers());
  const demo = await startDemo();
  for (const path of ['serviceinfo.web', 'serverlist.web']) await demo.hold(path);
  connect(addService(demo.url, { name: 'Site' }));
  for (const path of ['serviceinfo.web', 'serverlist.web']) {
    // Waits until the request has arrived before the clock jumps. A timeout that is set after the
    // jump would still have its full time ahead.
    await expect.poll(() => demo.requests(path)).toHaveLength(1);
    vi.advanceTimersByTime(DEFAULT_ACTION_TIMEOUT);
  }
  await expect.poll(getAlerts).toEqual({ Site: ['An error occurred while fetching servers.'] });
  // The step was given up, but its request is still open, so the web service is 'connecting' and
  // not in error.
  expect(getStates()).toEqual({ Site: 'connecting' });

  for (const path of ['serverlist.web', 'serviceinfo.web']) await demo.release(path);
  await expect.poll(getStates).toEqual({ Site: 'connected', 'Site: Harbour Depot': 'Connected' });
});

test.each([
  { by: 'taken off the page', end: ({ unmount }: Rendered) => unmount() },
  {
    by: 'switched off',
    // Here nothing is unmounted: the log-ins must end through the change in the stores.
    end: (_: Rendered, service: KZWEB2.Service) => ServiceActions.disableService(service),
  },
])('a web service that is $by is left with every log-in ended, once', async ({ end }) => {
  // On a phone the web service's own log-in ends too. The test in a browser further down leaves
  // this out and finds that log-in kept.
  startFakePhone();
  const demo = await startDemo({ recorders: ['warehouse', 'northGate'], serviceLogin: 'qdm' });
  const service = addService(demo.url, { serverDefaults, auth });
  const rendered = connect(service);
  await expect.poll(() => StartupStore.getCompletedServers()).toHaveLength(2);

  end(rendered, service);
  // Two recorders make two log-outs, and the web service's own log-in adds one at another path.
  await expect.poll(() => demo.requests('logout.web')).toHaveLength(2);
  await expect.poll(() => demo.requests('auth.web/logout')).toHaveLength(1);
});

test.each([
  { by: 'switched off', end: ServiceActions.disableService },
  { by: 'deleted', end: ServiceActions.deleteService },
])('no recorder keeps a session when its web service, with a log-in of its own, is $by', async ({ end }) => {
  startFakePhone();
  const demo = await startDemo({ recorders: ['northGate'], serviceLogin: 'qdm' });
  const service = addService(demo.url, { serverDefaults, auth });
  connect(service);
  // Both log-ins must have been open once, or the zeros at the end would prove nothing.
  await expect.poll(() => demo.openLogins()).toMatchObject({ recorder: 1, service: 1 });
  await expect.poll(() => StartupStore.getCompletedServers()).toHaveLength(1);

  end(service);
  await expect.poll(() => demo.openLogins()).toMatchObject({ recorder: 0, service: 0 });
});

test('in a browser, a web service that is switched off keeps its own log-in, which other windows use', async () => {
  const demo = await startDemo({ recorders: ['northGate'], serviceLogin: 'qdm' });
  const service = addService(demo.url, { serverDefaults, auth });
  // Here RuntimeInitializer is needed: it drops the initializer of a web service that is no longer
  // enabled.
  render(<RuntimeInitializer />);
  await expect.poll(() => StartupStore.getCompletedServers()).toHaveLength(1);

  // Listens before the service is switched off, so that the action can't pass unnoticed.
  const isLeft = nextAction(ServiceActions.performExternalAuthLogoutSuccess);
  ServiceActions.disableService(service);
  await isLeft;
  await expect.poll(() => demo.openLogins()).toMatchObject({ recorder: 0, service: 1 });
  // This window has forgotten the log-in, although the demo still counts it as open.
  expect(service.auth.isAuthenticated()).toBe(false);
});

/**
 * The demo goes offline, not the browser, so the browser's own event has to be imitated.
 */
const comeOnline = () => window.dispatchEvent(new Event('online'));

test.each([
  { failed: 'the entered address', learn: () => undefined },
  { failed: 'every known address', learn: ServiceActions.fetchAddressesSuccess },
])('when the network returns, a web service is tried again after $failed was silent', async ({ learn }) => {
  startFakePhone();
  const demo = await startDemo({ serviceLogin: 'qdm' });
  const service = addService(demo.url, { name: 'Site', auth });
  const address = new KZWEB2.NetworkAddress('http', '127.0.0.1', Number(new URL(demo.url).port));
  // Must come before the demo goes offline and the connection begins. In the first case it does
  // nothing, and the entered address is the one known; in the second the stores also hold a
  // network address with the demo's port.
  learn(service, new KZWEB2.ServiceAddresses([address], []), []);
  await demo.setOffline(true);
  connect(service);
  await expect
    .poll(getAlerts)
    .toEqual({ Site: [expect.stringContaining('Unable to connect to the web service.')] });

  await demo.setOffline(false);
  // Two events in a row must lead to a single attempt, which the one GET of the recorder list at
  // the end confirms.
  comeOnline();
  comeOnline();
  await expect.poll(getStates).toEqual({ Site: 'connected', 'Site: Harbour Depot': 'Connected' });
  await expect.poll(() => StartupStore.getCompletedServers()).toHaveLength(1);
  const lists = await demo.requests('serverlist.web');
  expect(lists.filter(({ method }) => method === 'GET')).toHaveLength(1);
});

test('a network that returns during an attempt without an event of its own is found as well', async () => {
  const demo = await startDemo();
  await demo.setOffline(true);
  connect(addService(demo.url, { name: 'Site' }));
  // Waits for the address selection to fail before the network returns. No 'online' event follows,
  // so the web service has to be found without one.
  await nextAction(ServiceActions.performAddressSelectionError);
  await demo.setOffline(false);
  await expect.poll(getStates).toEqual({ Site: 'connected', 'Site: Harbour Depot': 'Connected' });
  expect(getAlerts()).toEqual({});
});
