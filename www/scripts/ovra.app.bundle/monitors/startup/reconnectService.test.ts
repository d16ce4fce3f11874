/*
 * Follows a web service with two recorders through being down, lost, edited, deleted and back
 * again, and checks what a tap on reconnecting does in these cases. The tests set up the demo, cut
 * it off or hold its answers, then call reconnectService and compare the states of the site and
 * its recorders. Where states alone would not tell, they count the requests that reached the demo.
 * Which recorders were in use beforehand matters throughout: with none in use the tap switches on
 * what is listed, otherwise the choice of the user stays.
 */
import { expect, test } from 'vitest';
import { calmDown, nextTurn } from '../../../../../test/browser/connectedSite';
import { type Demo, startDemo } from '../../../../../test/browser/demo';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { serverDefaults } from '../../../../../test/browser/operator';
import { startApplication, withServices } from '../../../../../test/browser/startApplication';
import { urls } from '../../../api-v2';
import BookmarkingActions from '../../actions/BookmarkingActions';
import ServerActions from '../../actions/ServerActions';
import APIFetchStore from '../../stores/APIFetchStore';
import { getServerStatus } from '../../stores/aggregators/Server';
import { getServiceStatus } from '../../stores/aggregators/Service';
import { stateContainer } from '../../stores/container';
import { deleteWebService, setWebServiceUrl } from '../../stores/container/service';
import ServerStore from '../../stores/ServerStore';
import ServiceStore from '../../stores/ServiceStore';
import StartupStore from '../../stores/StartupStore';
import { APIFetchState } from '../../types/APIFetchState';
import { ConnectionText } from '../../types/ConnectionTypes';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import { reconnectService } from './reconnectService';

/**
 * Recorders appear here once they are listed, so a web service that was never reached gives just
 * its own entry. There is one key for the web service, which suits tests with a single one.
 */
const getStates = () =>
  Object.fromEntries([
    ...ServiceStore.getServices().map((service) => ['site', getServiceStatus(service)]),
    ...ServerStore.getServers().map((server) => [server.name, ConnectionText[getServerStatus(server)]]),
  ]);

/**
 * Keeps to POST, so that other requests to the same path don't count as log-ins.
 */
const getLogins = async (demo: Demo) =>
  (await demo.requests(urls.login)).filter(({ method }) => method === 'POST');

/** A site with the recorders North Gate, which is in use unless told otherwise, and Warehouse, which isn't. */
async function startSite({ isGateOn = true, isReachable = true } = {}) {
  const demo = await startDemo({ recorders: ['northGate', 'warehouse'] });
  // Comes before the application starts, so that an unreachable site is so from the first request
  // on.
  await demo.setOffline(!isReachable);
  const settings = { url: demo.url, serverDefaults: { ...serverDefaults, enableAllServers: false } };
  const { username, password } = serverDefaults;
  const { explicit, none } = ServerLoginTypes;
  await startApplication({
    ...withServices(settings),
    servers: {
      servers: [
        { serverKey: 'web1/1/', enabled: isGateOn, loginType: explicit, credentials: { username, password } },
        { serverKey: 'web1/12/', enabled: false, loginType: none },
      ],
    },
  });
  // The start completes for an unreachable site too, so tests can begin with a tap on one that is
  // down.
  await expect.poll(StartupStore.isComplete).toBe(true);
  return demo;
}

test.each([
  { inUse: 'one recorder', isGateOn: true, before: 'error', warehouse: 'Disabled' },
  { inUse: 'none', isGateOn: false, before: 'disabled', warehouse: 'Connected' },
])(
  'a web service that was down with $inUse in use has the other one $warehouse, and two taps make one attempt',
  async ({ isGateOn, before, warehouse }) => {
    const demo = await startSite({ isGateOn, isReachable: false });
    // With a recorder in use the start has tried and failed. With none it has not tried, hence
    // disabled and not error.
    await expect.poll(getStates).toEqual({ site: before });
    await demo.setOffline(false);
    reconnectService('web1');
    reconnectService('web1');
    await expect
      .poll(getStates)
      .toEqual({ site: 'connected', 'North Gate': 'Connected', Warehouse: warehouse });
    // Two attempts would ask for the list twice, so a single request shows that the second tap has
    // joined the first.
    expect(await demo.requests(urls.getServerList)).toHaveLength(1);
  },
);

test('a web service that has listed no recorder is asked again, and all that it lists by then are switched on', async () => {
  const demo = await startDemo({ recorders: ['northGate', 'warehouse'] });
  // An empty list is a sound answer: the web service counts as connected, though it has no
  // recorders.
  await demo.answer(urls.getServerList, { body: { list: [] } });
  const settings = { url: demo.url, serverDefaults: { ...serverDefaults, enableAllServers: false } };
  await startApplication(withServices(settings));
  await expect.poll(getStates).toEqual({ site: 'connected' });
  reconnectService('web1');
  // The state changes during the call itself. Checking that without polling matters, as the state
  // is the same before and after the attempt, and the next poll could otherwise pass before
  // anything had happened.
  expect(getStates()).toEqual({ site: 'connecting' });
  await expect.poll(getStates).toEqual({ site: 'connected' });

  await demo.release(urls.getServerList);
  reconnectService('web1');
  await expect
    .poll(getStates)
    .toEqual({ site: 'connected', 'North Gate': 'Connected', Warehouse: 'Connected' });
});

test('a web service that is back by itself before the tap stays as it is', async () => {
  const demo = await startSite();
  const before = { site: 'connected', 'North Gate': 'Connected', Warehouse: 'Disabled' };
  await expect.poll(getStates).toEqual(before);
  // Forgets the log-in of the start, which would otherwise be counted below.
  await demo.forgetRequests();
  reconnectService('web1');
  await calmDown();
  // Warehouse stays off because North Gate is in use, and the open session is kept, so no log-in
  // is sent.
  expect([getStates(), await getLogins(demo)]).toEqual([before, []]);
});

test('a web service whose recorders are all off is left alone by the start, and brought up after an edit', async () => {
  const demo = await startSite({ isGateOn: false });
  await expect.poll(getStates).toEqual({ site: 'disabled' });
  expect(await demo.requests()).toEqual([]);
  // An edit leaves the web service with a record of its calls, which bringUpService takes as a
  // sign that the user waits for it, even with its recorders off.
  stateContainer.dispatch(setWebServiceUrl('web1', await demo.openAddress()));
  // Unlike the tap, an edit doesn't switch on recorders.
  await expect
    .poll(getStates)
    .toEqual({ site: 'connected', 'North Gate': 'Disabled', Warehouse: 'Disabled' });
});

test('a web service whose recorders are all off is brought up once another window has switched one on', async () => {
  await startSite({ isGateOn: false });
  // The key names the web service and the recorder in it, so the web service can be found to be
  // wanted before it has listed anything.
  ServerActions.loadStorageData({ servers: [{ serverKey: 'web1/12/', enabled: true }] });
  await expect.poll(getStates).toMatchObject({ site: 'connected', Warehouse: 'Connected' });
});

test('an attempt ends when its web service is deleted', async () => {
  const demo = await startSite({ isGateOn: false });
  await demo.hold(urls.getServerList);
  reconnectService('web1');
  // Waits until the request has arrived, so that the deletion falls in the middle of the attempt.
  await expect.poll(() => demo.requests(urls.getServerList)).toHaveLength(1);
  stateContainer.dispatch(deleteWebService('web1'));
  await demo.forgetRequests();
  await demo.release(urls.getServerList);
  await calmDown();
  // An attempt that went on would have followed the released list with further requests.
  expect([getStates(), await demo.requests()]).toEqual([{}, []]);
});

/** What makes the application notice that a web service doesn't answer any more. */
const NOTICES = {
  'a pause': async () => {
    document.dispatchEvent(new Event('pause'));
    await nextTurn();
    document.dispatchEvent(new Event('resume'));
  },
  'a session check': () => {
    // The session check fails while the demo is offline, and that failure is what gives the loss
    // away.
    const gate = ServerStore.getServerByKey('web1/1/');
    if (gate) ServerActions.checkSession(gate);
  },
};

test.each(Object.entries(NOTICES))(
  'a web service that was lost, as %s has shown, and has restarted comes back as it was',
  async (_name, notice) => {
    startFakePhone();
    const demo = await startSite();
    const before = { site: 'connected', 'North Gate': 'Connected', Warehouse: 'Disabled' };
    await expect.poll(getStates).toEqual(before);
    await demo.setOffline(true);
    await notice();
    await expect.poll(getStates).toMatchObject({ site: 'error', 'North Gate': 'Connection Failed' });

    // Ends the sessions as a restart would, so that the recorder can't go on with its old one and
    // has to log in anew.
    await demo.endSessions();
    await demo.setOffline(false);
    await demo.forgetRequests();
    reconnectService('web1');
    // One log-in, for North Gate: Warehouse was off before the loss and must not be switched on by
    // the tap.
    await expect.poll(() => getLogins(demo)).toHaveLength(1);
    await expect.poll(getStates).toEqual(before);
  },
);

test('a recorder that was switched on while its web service was lost gets its lists when that is back', async () => {
  startFakePhone();
  const demo = await startSite();
  await expect.poll(getStates).toMatchObject({ 'North Gate': 'Connected' });
  await demo.setOffline(true);
  NOTICES['a session check']();
  await expect.poll(getStates).toMatchObject({ site: 'error' });
  const warehouse = ServerStore.getServerByKey('web1/12/');
  if (warehouse) ServerActions.enableServer(warehouse);
  const fetchCases = () =>
    warehouse && APIFetchStore.getAPIFetchState(warehouse, BookmarkingActions.fetchCases);
  // The fetch has to fail before the network returns. Otherwise it might succeed at the first try,
  // and the test would show nothing about making up for it.
  await expect.poll(fetchCases).toBe(APIFetchState.error);

  await demo.setOffline(false);
  reconnectService('web1');
  await expect
    .poll(getStates)
    .toEqual({ site: 'connected', 'North Gate': 'Connected', Warehouse: 'Connected' });
  // Being connected doesn't prove that the lists are there, as bringUpServer fetches them in steps
  // of their own.
  await expect.poll(fetchCases).toBe(APIFetchState.success);
});
