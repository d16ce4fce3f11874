/*
 * Puts other recorders, or the same ones under other ids, behind a known address and checks who
 * gets which log-in. The demo's list is rewritten while the application is connected, then a
 * pause, a network event, a restart or a new search makes the application read it again. Log-ins
 * are judged by the recorded requests, and what the user has set up by the stores. Requests made
 * before the return have to be cleared first, or they would be counted as well. Serials tell the
 * recorders apart throughout, since ids and names may be shared by strangers.
 */
import { noop, uniq } from 'es-toolkit';
import { expect, test } from 'vitest';
import { calmDown, connectSite } from '../../../../../test/browser/connectedSite';
import { type Demo, startDemo } from '../../../../../test/browser/demo';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { serverNamed } from '../../../../../test/browser/knownRecorders';
import {
  getStates,
  goOnline,
  LOGIN,
  logInsOf,
  pauseAndResume,
  type Site,
} from '../../../../../test/browser/lostConnections';
import { serverDefaults } from '../../../../../test/browser/operator';
import { startApplication, withServices } from '../../../../../test/browser/startApplication';
import { stopPolls } from '../../../../../test/browser/stopPolls';
import * as KZWEB2 from '../../../api-v2';
import PanelActions from '../../actions/PanelActions';
import ServerActions from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
import { getConnectedServers } from '../../stores/aggregators/Server';
import CameraStore from '../../stores/CameraStore';
import PanelStore from '../../stores/PanelStore';
import ServerStore from '../../stores/ServerStore';
import StartupStore from '../../stores/StartupStore';
import SystemAlertsStore from '../../stores/SystemAlertsStore';
import { AddressType } from '../../types/AddressType';
import { ConnectionTypes } from '../../types/ConnectionTypes';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import { getServerKey } from '../../types/StoreUtils';

const { urls } = KZWEB2;
const { connected, connectionFailed, loginRequired } = ConnectionTypes;

/**
 * Differs from the log-in of the site, so that a request shows whose log-in it carries.
 */
const GATE_LOGIN = { username: 'keeper', password: 'own' };

type Listed = { id: string; name: string; serial: string };

/** Has the web service list its recorders in another way from now on. */
async function relist(demo: Demo, change: (list: readonly Listed[]) => readonly Listed[]): Promise<void> {
  // Reads the list from the demo itself, past the application, as it is answered at the moment.
  // Changes therefore add up: a serial that exchange has given the ending "-new" still has it at
  // the next call, until a change takes it off.
  const reply = await fetch(demo.url + urls.getServerList);
  const { list, ...rest }: { list: Listed[] } = await reply.json();
  // Everything else in the reply stays as it was; only the list is another one. The answer holds
  // until the next change.
  await demo.answer(urls.getServerList, { body: { ...rest, list: change(list) } });
}

/** Has other recorders in the place of some, as after an exchange, or at another site that is set up alike. */
const exchange = (demo: Demo, ...names: readonly string[]) =>
  relist(demo, (list) =>
    list.map((each) => (names.includes(each.name) ? { ...each, serial: `${each.serial}-new` } : each)),
  );

// What counts is how many serials are still known. With one of three exchanged, two remain, and
// all three are logged in to, the new one included. With two of three exchanged, one remains,
// which is too few: nobody gets a password and all connections fail. With one of two exchanged, it
// is a draw, so only the recorder with the known serial gets its password, and the other waits for
// the user.
test.each([
  {
    what: 'a site that has exchanged one of three recorders is logged in to as before',
    recorders: ['northGate', 'northGate', 'northGate'],
    exchanged: ['North Gate'],
    logIns: [LOGIN, LOGIN, LOGIN],
    states: [connected, connected, connected],
  },
  {
    what: 'no password goes to a site that is set up alike, and shares one of three recorders',
    recorders: ['northGate', 'northGate', 'northGate'],
    exchanged: ['North Gate', 'North Gate 2'],
    logIns: [],
    states: [connectionFailed, connectionFailed, connectionFailed],
  },
  {
    what: 'where one of two recorders is another one, only the other gets its password',
    recorders: ['northGate', 'northGate'],
    exchanged: ['North Gate'],
    logIns: [LOGIN],
    states: [loginRequired, connected],
  },
] as const)('$what', async ({ recorders, exchanged, logIns, states }) => {
  const site = await connectSite({ recorders });
  await exchange(site.demo, ...exchanged);
  // Clears the record just before the return, so that the log-ins of the first connection do not
  // count.
  await site.takeRequests();
  await pauseAndResume(site);
  // Log-ins that should not happen can only be ruled out once all has settled.
  await calmDown();
  expect(logInsOf(await site.takeRequests())).toEqual(logIns);
  expect(getStates()).toEqual(states);
});

test('each visit to a site that shares one of two recorders leaves the log-in to the other one as it was', async () => {
  const site = await connectSite({ recorders: ['northGate', 'northGate'] });
  const logIn = async () => {
    await site.takeRequests();
    await pauseAndResume(site);
    await calmDown();
    return logInsOf(await site.takeRequests());
  };
  // Each round leads to the other site and home again. There one of two serials is known, which
  // gives one log-in; at home both are, which gives two. The second round would fail if the first
  // had overwritten or dropped the stored log-in of the exchanged recorder.
  for (const _visit of ['first', 'second']) {
    await exchange(site.demo, 'North Gate');
    expect(await logIn()).toEqual([LOGIN]);
    // Taking the ending off restores the serials, which makes it the home site again.
    await relist(site.demo, (list) =>
      list.map((each) => ({ ...each, serial: each.serial.replace('-new', '') })),
    );
    expect(await logIn()).toEqual([LOGIN, LOGIN]);
    expect(getStates()).toEqual([connected, connected]);
  }
});

// Gives the ids at the other site, the stranger's first and then that of the shared recorder,
// North Gate 2. In the first case the two ids are swapped, so the shared recorder has the id of
// North Gate and the stranger that of North Gate 2. In the second the shared one keeps its id and
// the stranger gets 7. An id alone would thus lead to the wrong recorder in the first case.
test.each<{ where: string; toIds: (ids: readonly string[]) => readonly string[] }>([
  { where: 'in the place of the other', toIds: ([gate = '', other = '']) => [other, gate] },
  { where: 'in its own place', toIds: ([, other = '']) => ['7', other] },
])(
  'the log-in for all recorders goes to no stranger at a site that lists a shared recorder $where',
  async ({ toIds }) => {
    const site = await connectSite({ recorders: ['northGate', 'northGate'] });
    const { demo } = site;
    const ids = [serverNamed('North Gate').id, serverNamed('North Gate 2').id];
    const [strangerId = '', sharedId = ''] = toIds(ids);
    const comeBack = async () => {
      await demo.forgetRequests();
      await pauseAndResume(site);
    };
    const getLogIns = async () => {
      const logIns = (await demo.requests(urls.login)).filter(({ method }) => method === 'POST');
      // The form field s holds the id of the recorder. Repeated log-ins count once and their order
      // does not matter, but the last comparison with ids needs the id of North Gate to sort
      // before the other.
      return uniq(logIns.map(({ form }) => Object.fromEntries(form).s)).toSorted();
    };
    let own: readonly Listed[] = [];
    await relist(demo, (list) => {
      // Keeps the list as it was, with ids and serials, for the way home.
      own = list;
      return list.map((each) =>
        each.name === 'North Gate'
          ? { ...each, id: strangerId, serial: 'stranger' }
          : { ...each, id: sharedId },
      );
    });
    await comeBack();
    await expect.poll(getLogIns).not.toEqual([]);
    // The first log-in may be the right one and a wrong one may follow, so the check waits until
    // nothing more is under way.
    await calmDown();
    expect(await getLogIns()).toEqual([sharedId]);
    await relist(demo, () => own);
    await comeBack();
    await expect.poll(getStates).toEqual([connected, connected]);
    expect(await getLogIns()).toEqual(ids);
  },
);

test('a site with an exchanged recorder is known in its own network, though it was entered by the address of a proxy', async () => {
  const site = await connectSite({ recorders: ['northGate', 'northGate', 'northGate'] });
  const { demo, service } = site;
  const type = AddressType.external;
  const inside = service.url();
  // The service is first reached by the proxy and then by its inner address again, so it has been
  // known by both when the pause comes.
  ServiceActions.performAddressSelectionSuccess(service, { address: 'https://cctv.firm.example/', type });
  ServiceActions.performAddressSelectionSuccess(service, { address: inside, type });
  await exchange(demo, 'North Gate');
  await site.takeRequests();
  await pauseAndResume(site);
  await calmDown();
  // As without a proxy, two known serials of three are enough for all three log-ins.
  expect(logInsOf(await site.takeRequests())).toHaveLength(3);
});

// A known external address outweighs the count of serials. With the same address one shared
// recorder of three is enough for all log-ins, where the count alone would give none. With another
// address two shared ones do not help, where the count alone would give three. With no shared
// recorder at all the same address is not enough either.
test.each([
  { exchanged: ['North Gate', 'North Gate 2'], external: 'http://gate.example', count: 3 },
  { exchanged: ['North Gate'], external: 'http://depot.example', count: 0 },
  {
    exchanged: ['North Gate', 'North Gate 2', 'North Gate 3'],
    external: 'http://gate.example',
    count: 0,
  },
])(
  'a site with an external address gets $count log-ins where $exchanged are others, and $external is named',
  async ({ exchanged, external, count }) => {
    const site = await connectSite({ recorders: ['northGate', 'northGate', 'northGate'] });
    const { demo, service } = site;
    await demo.setAddresses({ external: 'http://gate.example' });
    // The application has to learn the external address while the site is still its own, or there
    // would be nothing to compare with later.
    ServiceActions.fetchAddresses(service);
    await calmDown();
    await exchange(demo, ...exchanged);
    // Changed only after the application has learnt the first one, so this is what it hears on its
    // return.
    await demo.setAddresses({ external });
    await site.takeRequests();
    await pauseAndResume(site);
    await calmDown();
    expect(logInsOf(await site.takeRequests())).toHaveLength(count);
  },
);

test('whoever lists no recorders is asked nothing in the name of the user, until they are there again', async () => {
  const site = await connectSite({ recorders: ['northGate'] });
  let listed: readonly Listed[] = [];
  await relist(site.demo, (list) => {
    // The callback gets the list before it is emptied, which allows putting it back below.
    listed = list;
    return [];
  });
  await site.takeRequests();
  goOnline();
  await calmDown();
  // A call that needs the user's session: it must not go out, so no camera list may be among the
  // requests below.
  ServerActions.fetchCameras(serverNamed('North Gate'));
  await calmDown();
  // How often something is asked does not matter here, only what is asked, hence the set.
  const asked = new Set(await site.takeRequests());
  expect([...asked].sort()).toEqual(['GET addresses.web', 'GET serverlist.web', 'GET version.web']);
  expect(SystemAlertsStore.getConfigAlerts()).toEqual([]); // one's own may just have restarted

  // Nothing tells the application that the recorders are back, so it has to find them by asking
  // again.
  await relist(site.demo, () => listed);
  await expect.poll(getStates).toEqual([connected]);
});

test.each([
  { when: 'while the application is away', notice: pauseAndResume },
  {
    when: 'while nobody looks for it',
    notice: async ({ service }: Site) => ServiceActions.lookForServers(service),
  },
  {
    when: 'before the user enters its address anew',
    notice: async ({ service, demo }: Site) => {
      ServiceActions.disableService(service);
      ServiceActions.setUserData({ service, userData: { enteredUrl: demo.url } });
      ServiceActions.enableService(service);
    },
  },
])(
  'a web service that numbers its recorders anew $when has each with its own log-in and panel',
  async ({ notice }) => {
    const site = await connectSite({ recorders: ['northGate', 'northGate'] });
    const { demo } = site;
    const [gate, other] = [serverNamed('North Gate'), serverNamed('North Gate 2')];
    // Swaps the ids: North Gate gets that of North Gate 2 and the other way round. An id that is
    // not in the map would stay as it is.
    const ids = new Map([
      [gate.id, other.id],
      [other.id, gate.id],
    ]);
    // The two recorders are made unlike before the swap: North Gate has a log-in of its own, and
    // the other is disabled. Settings that stuck to the id instead of the recorder would show at
    // once.
    ServerActions.updateServerSettings({ server: gate, ...GATE_LOGIN, loginType: ServerLoginTypes.explicit });
    ServerActions.disableServer(other);
    const [camera] = CameraStore.getCameras();
    PanelActions.setCamera({ id: 'live', slot: 0, camera });
    await calmDown();

    await relist(demo, (list) => list.map((each) => ({ ...each, id: ids.get(each.id) ?? each.id })));
    await demo.forgetRequests();
    await notice(site);
    const getLogIns = async () => {
      const logIns = (await demo.requests(urls.login)).filter(({ method }) => method === 'POST');
      return logIns.map(({ form }) => Object.fromEntries(form));
    };
    await expect.poll(getLogIns).not.toEqual([]);
    await calmDown();
    // North Gate is now listed under the former id of the other, so its own user name has to go
    // there. Further form fields are ignored, but a second log-in would fail the check, as the
    // disabled recorder must get none.
    expect(await getLogIns()).toMatchObject([{ s: other.id, u: GATE_LOGIN.username }]);
    expect(ServerStore.getEnabledServers().map(({ id }) => id)).toEqual([other.id]);
    const [item] = PanelStore.getStoredLiveView().items;
    // The panel follows its recorder too: its key is now the one that belonged to the other id.
    expect(item?.serverKey).toBe(getServerKey(other));
  },
);

test.each([
  { device: 'a phone', prepare: () => void startFakePhone() },
  { device: 'a desktop browser', prepare: noop },
])(
  'what the user has set up on $device is found after a restart, though all recorders have other ids',
  async ({ prepare }) => {
    stopPolls();
    prepare();
    const demo = await startDemo({ recorders: ['northGate', 'northGate'] });
    const application = await startApplication(withServices({ url: demo.url, serverDefaults }));
    const getConnected = () => getConnectedServers().map(({ id }) => id);
    await expect.poll(getConnected).toHaveLength(2);
    await calmDown();
    const [gate, other] = [serverNamed('North Gate'), serverNamed('North Gate 2')];
    // Looks for a camera of North Gate, the recorder that stays enabled, so that the panel can be
    // followed to its new id.
    const camera = CameraStore.getCameras().find(({ serverKey }) => serverKey === getServerKey(gate));
    PanelActions.setCamera({ id: 'live', slot: 0, camera });
    PanelActions.deleteCamera({ id: 'live', slot: 1 });
    ServerActions.disableServer(other);
    await calmDown();

    // North Gate takes over the id of the other, which itself moves on to 7. One known id thus
    // means another recorder after the restart, and one is wholly new.
    const ids = new Map([
      [gate.id, other.id],
      [other.id, '7'],
    ]);
    await relist(demo, (list) => list.map((each) => ({ ...each, id: ids.get(each.id) ?? each.id })));
    await application.restart();
    await expect.poll(() => ServerStore.getServers().map(({ id }) => id)).toEqual([other.id, '7']);
    // Only North Gate, under its new id, is connected: the recorder that is now 7 was disabled
    // before the restart and has to stay so.
    await expect.poll(getConnected).toEqual([other.id]);
    await expect.poll(StartupStore.isComplete).toBe(true);
    await calmDown();
    expect(PanelStore.getStoredLiveView().items[0]?.serverKey).toBe(getServerKey(other));
  },
);
