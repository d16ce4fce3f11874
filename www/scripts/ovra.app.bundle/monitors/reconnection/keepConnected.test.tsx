/*
 * Drives the application's stores and actions against a demo web service, and checks what a pause,
 * a lost network or an ended session does to log-ins, connection states and video. A test mostly
 * connects a site, disturbs it through the demo or the phone, brings it back, and lets it settle
 * with calmDown before it reads the stores and the requests. Time is faked, so checks that are due
 * at intervals go out only when a test moves the clock. Requests are taken in portions: what one
 * takeRequests has returned is no longer in the next, which is why some results are thrown away.
 * Answers have to be held or replaced before the step that asks for them.
 */
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { addService } from '../../../../../test/browser/addService';
import { calmDown, connectSite, nextTurn } from '../../../../../test/browser/connectedSite';
import { startDemo } from '../../../../../test/browser/demo';
import { serverNamed } from '../../../../../test/browser/knownRecorders';
import { nextAction } from '../../../../../test/browser/nextAction';
import { renameWarehouse } from '../../../../../test/browser/renameWarehouse';
import { getSensor } from '../../../../../test/browser/securityDevices';
import { watchLog } from '../../../../../test/browser/watchLog';
import * as KZWEB2 from '../../../api-v2';
import { waitForTriggers } from '../../../api-v2/events/TriggerSwitch';
import ApplicationActions from '../../actions/ApplicationActions';
import CameraActions from '../../actions/CameraActions';
import HostDeviceActions from '../../actions/HostDeviceActions';
import PanelActions from '../../actions/PanelActions';
import SecurityIntegrationsActions from '../../actions/SecurityIntegrationsActions';
import ServerActions from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
import { appFlux } from '../../libs/appFlux';
import { AudioPlaybackController } from '../../libs/audio/AudioPlaybackController';
import { PageTypes } from '../../libs/PageTypes';
import { UxConstants } from '../../libs/UxConstants';
import APIFetchStore from '../../stores/APIFetchStore';
import ApplicationStore from '../../stores/ApplicationStore';
import { getServerStatus } from '../../stores/aggregators/Server';
import { getServiceStatus } from '../../stores/aggregators/Service';
import CameraStore from '../../stores/CameraStore';
import PanelStore from '../../stores/PanelStore';
import SecurityIntegrationsStore from '../../stores/SecurityIntegrationsStore';
import ServerStore from '../../stores/ServerStore';
import ServiceStore from '../../stores/ServiceStore';
import SoftTriggerStore from '../../stores/SoftTriggerStore';
import StartupStore from '../../stores/StartupStore';
import { ConnectionTypes } from '../../types/ConnectionTypes';
import { PTZControlDirections, ptzTypes } from '../../types/PtzTypes';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import { ServiceConnectionState } from '../../types/ServiceConnectionState';
import { getServerKey } from '../../types/StoreUtils';
import { PanelAudioManager } from '../../utils/managers/PanelAudioManager';
import '../../utils/managers/renewLogins';
import { SecurityIntegrationActionManager } from '../../utils/managers/SecurityIntegrationActionManager';
import { createLogin } from '../../utils/steps/createLogin';
import { switchTrigger } from '../../utils/switchTrigger';

const { unlock } = KZWEB2.securityIntegrationsSensorAction;
const { keepAlive } = UxConstants.interval;
const HOUR = 60 * 60_000;
/**
 * Written as the request lists write it, method first. The method matters, since a session check
 * goes to the same path with GET.
 */
const LOGIN = 'POST login.web';
/**
 * The log-in to the web service itself, as opposed to the one to a recorder behind it.
 */
const EXTERNAL_LOGIN = 'POST auth.web';

/**
 * Listeners run before dispatchEvent returns, so whatever they start at once is under way when the
 * next line of a test runs.
 */
const goOnline = () => window.dispatchEvent(new Event('online'));
/**
 * 0 while the video is held. Tests without a speed of their own expect 1 once it plays again.
 */
const getLiveSpeed = () => PanelStore.getPlaybackSpeeds().live;
/**
 * One state for each recorder, in the order of the store, so an expected list must name them in
 * that order.
 */
const getStates = () => ServerStore.getServers().map(getServerStatus);
/**
 * Keeps order and duplicates, as tests count the log-ins and check which comes first. Whole lines
 * are compared, so "GET login.web" does not count.
 */
const logInsOf = (requests: readonly string[]) =>
  requests.filter((line) => line === LOGIN || line === EXTERNAL_LOGIN);

type Site = Awaited<ReturnType<typeof connectSite>>;

/** Shows a camera of the first recorder on the live page, and one of its details page. */
function watchVideo() {
  // Both panels get the same camera but keep speeds of their own, so a test can tell whether each
  // gets back its own speed.
  const [camera] = CameraStore.getCameras();
  for (const id of ['live', 'editView']) PanelActions.setCamera({ id, slot: 0, camera });
}

/**
 * The turn in between lets the work that a pause sets off begin before the resume, as on a phone
 * where the two never fall together.
 */
async function pauseAndResume({ phone }: Site) {
  phone.pause();
  await nextTurn();
  phone.resume();
  await nextTurn();
}

/** Starts a refresh that gets no further than the log-ins to the recorders, until "login.web" is released. */
async function startSlowRefresh({ demo }: Site) {
  // The hold has to be in place before the event, or a log-in could slip through and the refresh
  // would be over too soon.
  await demo.hold('login.web');
  goOnline();
  // Waits until as many requests have arrived as there are recorders. From then on the refresh is
  // stuck for all of them, and a test can act in the middle of it.
  await expect.poll(() => demo.requests('login.web')).toHaveLength(ServerStore.getServers().length);
}

/** Lets the next session checks go out, and waits for one that fails. */
async function failCheck() {
  // Listens before the clock moves, so that a failure which comes quickly is not missed. The turn
  // at the end lets those who react to the failure start their work.
  const failure = nextAction(ServerActions.checkSessionError);
  vi.advanceTimersByTime(keepAlive);
  await failure;
  await nextTurn();
}

describe('a pause', () => {
  test('holds the video until every recorder has a new log-in, and brings up nothing a second time', async () => {
    const site = await connectSite({ recorders: ['warehouse', 'northGate'] });
    const { phone, demo, takeRequests, countSteps } = site;
    const readLog = await watchLog('Restore');
    watchVideo();
    PanelActions.setPlaybackSpeed('editView', 4);
    const getSpeeds = () => [getLiveSpeed(), PanelStore.getPlaybackSpeed('editView')];

    phone.pause();
    // The network's return during a pause must wait for the resume. The expectation of no timers
    // and no steps below would fail if a refresh began here.
    goOnline();
    await nextTurn();
    expect(getSpeeds()).toEqual([0, 0]);
    // Chosen while the video is held. It has to replace the 4 from before the pause, so the speeds
    // at the end are 1 for the live page and 2 for this panel.
    PanelActions.setPlaybackSpeed('editView', 2);
    expect([vi.getTimerCount(), countSteps()]).toEqual([0, 0]);

    // With the old sessions gone, only new log-ins can make the recorders work again after the
    // resume.
    await demo.endSessions();
    await demo.hold('login.web');
    phone.resume();
    const getLogIns = async () =>
      (await demo.requests('login.web')).filter(({ method }) => method === 'POST');
    // One log-in for each of the two recorders: the first round is under way, and held.
    await expect.poll(getLogIns).toHaveLength(2);
    await demo.hold('version.web'); // a log-in that is still under way would do for both rounds
    goOnline();
    await demo.release('login.web');
    await expect.poll(getStates).toEqual([ConnectionTypes.connected, ConnectionTypes.connected]);
    // The first round has connected both recorders, but the second waits for the version. The
    // video must stay held until the last round is done, not just until the states look right.
    expect(getLiveSpeed()).toBe(0);

    await demo.release('version.web');
    await calmDown();
    expect(getSpeeds()).toEqual([1, 2]);
    expect(getStates()).toEqual([ConnectionTypes.connected, ConnectionTypes.connected]);
    // Drops the calls that a refresh may repeat. What is left would show any list that was fetched
    // a second time, and should be log-ins alone: two recorders in two rounds make four.
    const others = (await takeRequests()).filter(
      (line) => !/verify|notify|resourcekey|version|addresses|serviceinfo|serverlist/.test(line),
    );
    expect(others).toEqual([LOGIN, LOGIN, LOGIN, LOGIN]); // the network may be another one since the first of them
    const { name } = site.service;
    // The order shows that the rounds follow each other: the second is logged as begun only after
    // the first is complete.
    expect(await readLog()).toEqual([
      `refresh due to app resume ${name}`,
      `refresh complete ${name}`,
      `refresh due to network state change ${name}`,
      `refresh complete ${name}`,
    ]);
  });

  // The cases differ in what is still open or has just failed when the pause begins. None of it
  // may change the order of the requests afterwards or add a log-in.
  test.each([
    { when: 'all is well', prepare: (_: Site) => undefined },
    { when: 'the log-out is still on its way', prepare: ({ demo }: Site) => demo.hold('auth.web/logout') },
    {
      when: 'another call has failed',
      prepare: ({ service }: Site) => ServiceActions.fetchAddressesError(service),
    },
  ])('is followed by one log-in to the web service before all else, when $when', async ({ prepare }) => {
    const site = await connectSite({ serviceLogin: 'qdm' });
    await prepare(site);
    const onFailure = vi.fn();
    const { checkSessionError, performKeepAliveError, performLoginError } = ServerActions;
    const failures = [checkSessionError, performKeepAliveError, performLoginError];
    // Not awaited on purpose: the promise is expected to stay open. The callback only records a
    // failure, and the test checks at its end that there was none.
    nextAction(...failures, ServiceActions.fetchResourceKeyError).then(onFailure);

    await pauseAndResume(site);
    await calmDown();
    const requests = (await site.takeRequests()).filter((line) => !line.endsWith('logout'));
    // The version comes before the credentials, so that the web service is known to be there when
    // they are sent. The recorder's log-in follows that of the web service.
    expect(requests.slice(0, 2)).toEqual(['GET version.web', EXTERNAL_LOGIN]);
    expect(logInsOf(requests)).toEqual([EXTERNAL_LOGIN, LOGIN]);
    expect(onFailure).not.toHaveBeenCalled();
  });

  test('leaves the log-in to the web service alone in a desktop browser', async () => {
    const site = await connectSite({ serviceLogin: 'qdm' });
    // Without the phone shell the application takes itself to be in a desktop browser. It is
    // removed only after the site has connected, so that just the pause is handled differently.
    window.phoneShell = undefined;
    await pauseAndResume(site);
    await calmDown();
    expect(logInsOf(await site.takeRequests())).toEqual([LOGIN]);
  });

  test('sends no password to a stranger who holds the address in another network', async () => {
    const site = await connectSite({ serviceLogin: 'qdm' });
    const { demo, takeRequests } = site;
    // Every path now answers successfully, but with a web page. A mere answer is therefore not
    // enough to count as the web service, and nothing that holds a password may follow it.
    await demo.answer('*', { body: '<title>Router</title>' });
    await pauseAndResume(site);
    await calmDown();
    // Finding nobody ends the refresh too, and the video must not stay held because of it.
    expect(getLiveSpeed()).toBe(1);
    // A failed session check would normally lead to a new log-in. It must not do so here either,
    // since the stranger still answers.
    await failCheck();
    await calmDown();
    expect(logInsOf(await takeRequests())).toEqual([]);

    await demo.release('*');
    // No event tells of the return. The next check that falls due finds the web service, and both
    // log-ins follow in their usual order.
    vi.advanceTimersByTime(keepAlive);
    await expect.poll(getStates).toEqual([ConnectionTypes.connected]);
    await calmDown();
    expect(logInsOf(await takeRequests())).toEqual([EXTERNAL_LOGIN, LOGIN]);
  });
});

test('no password leaves for another web service at the same address, though nobody has noticed the new network', async () => {
  const { demo, takeRequests } = await connectSite();
  const gate = serverNamed('North Gate');
  // Id and name are those of the known recorder, while address and serial number differ. A
  // comparison by id or name alone would take it for the same one and send the password.
  const other = { id: gate.id, name: gate.name, login: true, address: '10.0.0.9', serial: 'OTHER-1' };
  await demo.answer('serverlist.web', { body: { success: true, list: [other] } });
  vi.advanceTimersByTime(11_000);
  ServerActions.performLogin(...createLogin(gate));
  await calmDown();
  expect(logInsOf(await takeRequests())).toEqual([]);
  // The recorder counts as out of reach, not as one that has refused its credentials, since none
  // were sent to it.
  expect(getStates()).toEqual([ConnectionTypes.connectionFailed]);
});

// The two ways of coming back share one test. One gives a promise and the other does not, which
// makes no difference to the await in the body.
test.each([
  { what: 'a pause', comeBack: pauseAndResume },
  { what: 'a dead spot', comeBack: goOnline },
])(
  'after $what, a recorder without a log-in has the name that it was given meanwhile',
  async ({ comeBack }) => {
    const site = await connectSite({ recorders: ['warehouse'] }, { useCredentials: false });
    await renameWarehouse(site.demo, 'Long Store');
    vi.advanceTimersByTime(5000);
    await comeBack(site);
    await expect.poll(() => ServerStore.getServers().map(({ name }) => name)).toEqual(['Long Store']);
  },
);

test.each([
  { what: 'a pause', comeBack: pauseAndResume },
  { what: 'a dead spot', comeBack: goOnline },
  {
    what: 'its restart',
    // Nothing announces a restart. It shows only when a session check fails because the sessions
    // are gone.
    async comeBack({ demo }: Site) {
      await demo.endSessions();
      await failCheck();
    },
  },
])(
  'after $what, a web service is asked what it is by now, until all of it has come',
  async ({ comeBack }) => {
    const site = await connectSite();
    const { demo, service } = site;
    const relay = 'http://relay.example:8080';
    // Three facts that come from different calls, so each can be outdated while the others are
    // new. The values are read before anything changes at the web service, to tell old ones from
    // new ones.
    const getKnown = () => [
      ServiceStore.getVersion(service)?.toString(),
      ServiceStore.getServiceFCMCapability(service),
      ServiceStore.getAddresses(service)?.relay?.hostname,
    ];
    const before = getKnown();
    await demo.setVersion('25.02.0.0');
    await demo.refuseFcm(true);
    await demo.setAddresses({ relay });
    // Of the three calls, only that for the version still succeeds.
    for (const path of [KZWEB2.urls.serviceInfo, KZWEB2.urls.addresses])
      await demo.answer(path, { status: 500 });

    await comeBack(site);
    // The version is new while the other two values are those from before: a call that fails must
    // not wipe out what is known.
    await expect.poll(getKnown).toEqual(['25.02.0.0', ...before.slice(1)]);
    await calmDown();
    expect([getServiceStatus(service), ...getStates()]).toEqual(['connected', ConnectionTypes.connected]);

    for (const path of [KZWEB2.urls.serviceInfo, KZWEB2.urls.addresses]) await demo.release(path);
    // Opening a page is enough to have the two missing answers asked for again. The capability
    // then turns to false, as refuseFcm was set, and the relay to its new host.
    ApplicationActions.changePage(PageTypes.pushNotifyRules);
    await expect.poll(getKnown).toEqual(['25.02.0.0', false, 'relay.example']);
  },
);

test('a web service that never tells its addresses is asked for them alone, and not connected anew', async () => {
  const { demo, takeRequests } = await connectSite();
  await demo.answer(KZWEB2.urls.addresses, { status: 403 });
  goOnline();
  await calmDown();
  // Thrown away, so that what is counted below comes from the change of page and not from the
  // refresh.
  await takeRequests();
  ApplicationActions.changePage(PageTypes.pushNotifyRules);
  await expect.poll(() => demo.requests(KZWEB2.urls.addresses)).toHaveLength(1);
  await calmDown();
  // A request for the version would be the sign that the web service is being connected from the
  // beginning.
  expect(await takeRequests()).not.toContain('GET version.web');
});

test('after a pause, a silent web service holds up neither the video nor the log-ins of another one', async () => {
  const site = await connectSite();
  const other = await startDemo();
  addService(other.url);
  // Both web services must have finished starting up first, or the second would be waiting for
  // that and not for its refresh.
  await expect.poll(StartupStore.getCompletedServers).toHaveLength(2);
  const getWaiting = () =>
    ServerStore.getServers().filter((server) => APIFetchStore.isRefreshing(getServerKey(server)));
  await other.hold('version.web');
  await pauseAndResume(site);
  // The first site is through although the second web service is still silent: only the recorder
  // of the second is left waiting.
  await expect.poll(getWaiting).toEqual([serverNamed('Harbour Depot')]);
  expect(logInsOf(await site.takeRequests())).toEqual([LOGIN]);
  // Shows that the second web service was asked as well, and is not merely waiting for its turn.
  expect(await other.requests('version.web')).not.toEqual([]);

  await other.release('version.web');
  await expect.poll(getWaiting).toEqual([]);
});

test('a pause while a new web service comes up begins that anew, however long the answer before it takes', async () => {
  const site = await connectSite();
  const other = await startDemo();
  const service = addService(other.url);
  await other.hold('serverlist.web');
  await expect.poll(() => other.requests('serverlist.web')).toHaveLength(1);
  await pauseAndResume(site);
  // The second request arrives while the first is still held. A new start that waited for the old
  // answer would never get here.
  await expect.poll(() => other.requests('serverlist.web')).toHaveLength(2);
  await other.release('serverlist.web');
  await expect.poll(() => getServiceStatus(service)).toBe('connected');
});

describe('in the middle of a refresh', () => {
  test('a pause keeps the speed, and the web service gets its log-in before any further recorder', async () => {
    const site = await connectSite({ recorders: ['warehouse', 'northGate'], serviceLogin: 'qdm' });
    watchVideo();
    PanelActions.setPlaybackSpeed('live', 2);
    await startSlowRefresh(site);
    // Two pauses fall into the same held refresh. They must add one further round between them,
    // and neither may take the 0 of the held video for the user's speed.
    await pauseAndResume(site);
    await pauseAndResume(site);
    expect(getLiveSpeed()).toBe(0);
    await site.demo.release('login.web');
    await calmDown();
    // The first two belong to the refresh that was held. Then comes the round for the pauses: the
    // web service first, then both recorders. A round for each pause would give eight log-ins.
    expect(logInsOf(await site.takeRequests())).toEqual([LOGIN, LOGIN, EXTERNAL_LOGIN, LOGIN, LOGIN]);
    expect(getStates()).toEqual([ConnectionTypes.connected, ConnectionTypes.connected]);
    expect(getLiveSpeed()).toBe(2);
  });

  test('a user who falls idle keeps the video still, and gets it back afterwards', async () => {
    const site = await connectSite();
    watchVideo();
    await startSlowRefresh(site);
    // A second reason to hold the video, next to the refresh. The end of the refresh may lift only
    // its own hold, so the speed stays 0 until this one is lifted too.
    PanelActions.holdPlayback(true);
    await site.demo.release('login.web');
    await calmDown();
    expect(getLiveSpeed()).toBe(0);
    PanelActions.holdPlayback(false);
    expect(getLiveSpeed()).toBe(1);
  });

  test('recorders that are switched off are not logged in to', async () => {
    const { demo, takeRequests } = await connectSite({ recorders: ['warehouse', 'northGate'] });
    await demo.hold('version.web');
    goOnline();
    // Switched off after the refresh has begun but before it reaches the recorders. The refresh
    // must look at the recorders again when it comes to them, which leaves one log-in of two.
    ServerActions.disableServer(serverNamed('Warehouse'));
    await demo.release('version.web');
    await calmDown();
    expect(logInsOf(await takeRequests())).toEqual([LOGIN]);
  });

  test('the end of the application leaves the video playing and no timer behind', async () => {
    const site = await connectSite();
    await startSlowRefresh(site);
    site.unmount();
    // With the refresh cut short, nobody would be left to release the video later, so the end of
    // the application has to do it.
    expect(getLiveSpeed()).toBe(1);
    expect([vi.getTimerCount(), site.countSteps()]).toEqual([0, 0]);
  });

  const microphone = (id: string) =>
    new KZWEB2.AudioDevice(serverNamed('North Gate'), id, '', true, true, false, undefined, 8000);
  // Each case gives what the user does during the refresh and the id of the device that should be
  // heard afterwards, or undefined where there should be silence.
  test.each([
    { meanwhile: 'nothing', act: () => undefined, heard: '3' },
    {
      meanwhile: 'left the page',
      act: () => ApplicationActions.changePage(PageTypes.cameras),
      heard: undefined,
    },
    {
      meanwhile: 'chosen another device',
      act: () => PanelActions.setAudioInput({ id: 'live', audioDevice: microphone('4') }),
      heard: '4',
    },
  ])(
    'sound stands still, and that of $heard is heard when the user has done: $meanwhile',
    async ({ act, heard }) => {
      const site = await connectSite();
      const manager = new PanelAudioManager();
      // Registered at once, so that the sound stops and the manager is cleaned up even if an
      // expectation fails on the way.
      onTestFinished(() => {
        manager.cleanup();
        AudioPlaybackController.stop();
      });
      const getHeard = () =>
        AudioPlaybackController.isActive()
          ? AudioPlaybackController.activeRequest?.source.device.id
          : undefined;
      ApplicationActions.setAcceptedEula(true);
      ApplicationActions.changePage(PageTypes.live);
      HostDeviceActions.audioPlaybackSupported(true);
      HostDeviceActions.audioPlaybackRequiresUserInteraction(false);
      PanelActions.setAudioInput({ id: 'live', audioDevice: microphone('3') });
      // Sound has to be playing before the refresh begins, or the silence expected later would
      // prove nothing.
      await expect.poll(getHeard).toBe('3');

      await startSlowRefresh(site);
      await pauseAndResume(site);
      act();
      // Holds in all three cases: a device that is chosen during the refresh must wait for its end
      // as well.
      expect(getHeard()).toBeUndefined();
      await site.demo.release('login.web');
      await calmDown();
      await expect.poll(getHeard).toBe(heard);
    },
  );
});

describe('a dead spot', () => {
  test.each([
    { on: 'a phone', noticedBy: 'its next check', notice: failCheck },
    {
      on: 'a desktop browser',
      noticedBy: 'any call that fails',
      // Does not move the clock: in a browser, the failure of an ordinary call is what gives the
      // lost network away.
      notice: async () => {
        window.phoneShell = undefined;
        ServerActions.fetchCameras(serverNamed('Old Mill'));
      },
    },
  ])(
    'costs a recorder its connection on $on, noticed by $noticedBy, and the return of the network brings it back',
    async ({ notice }) => {
      const site = await connectSite({ recorders: ['oldMill'] }, { useCredentials: false });
      await site.demo.setOffline(true);
      await notice();
      await expect.poll(getStates).toEqual([ConnectionTypes.connectionFailed]);
      await calmDown();
      // An attempt that fails must release the video just as one that succeeds.
      expect(getLiveSpeed()).toBe(1);

      await site.demo.setOffline(false);
      goOnline();
      await expect.poll(getStates).toEqual([ConnectionTypes.connected]);
    },
  );

  test.each([
    { serviceLogin: 'none', logIns: [LOGIN] },
    { serviceLogin: 'qdm', logIns: [EXTERNAL_LOGIN, LOGIN] },
  ] as const)(
    'that ends during the refresh after a pause is followed by another one ($serviceLogin)',
    async ({ serviceLogin, logIns }) => {
      const site = await connectSite({ serviceLogin });
      // The answers are given in turn: the refresh after the pause meets the 503, and the one for
      // the network's return gets a version. As no log-in follows the 503, one round of log-ins is
      // expected in all.
      await site.demo.answer('version.web', { status: 503 }, { body: { version: '24.9.0.0' } });
      await pauseAndResume(site);
      goOnline();
      await calmDown();
      expect(logInsOf(await site.takeRequests())).toEqual(logIns);
    },
  );

  test('leaves a recorder connected whose earlier log-in fails only after the next one', async () => {
    await connectSite();
    const gate = serverNamed('North Gate');
    // Swallows the first log-in, whose callback stays in the mock's list of calls. The test can
    // thus let it fail later than the second one, which runs as usual.
    const login = vi.spyOn(gate, 'login').mockImplementationOnce(() => undefined);
    ServerActions.performLogin(gate, ServerLoginTypes.explicit);
    goOnline();
    await calmDown();

    // The answer to the swallowed log-in arrives after its successor has connected the recorder.
    // It belongs to the past and must not change the state.
    login.mock.calls[0]?.[0]?.(new KZWEB2.ResponseStatus(false), gate);
    await nextTurn();
    expect(getStates()).toEqual([ConnectionTypes.connected]);
  });

  test('costs no list whose call fails only after the next log-in, and has it asked for once', async () => {
    const { demo } = await connectSite();
    const gate = serverNamed('North Gate');
    const getCameras = vi.spyOn(gate, 'getCameras').mockImplementationOnce(() => undefined);
    ServerActions.fetchCameras(gate);
    goOnline();
    await expect.poll(() => APIFetchStore.isRefreshing()).toBe(false);

    // The repeated call fails as well. It must not be repeated in turn, so the spy ends at two
    // calls: the swallowed one and a single real one.
    await demo.answer('cameralist.web', { status: 500 });
    getCameras.mock.calls[0]?.[0](new KZWEB2.ResponseStatus(false));
    await expect.poll(() => demo.requests('cameralist.web')).toHaveLength(1);
    await calmDown();
    expect(getCameras).toHaveBeenCalledTimes(2);
  });

  test('that has cost a web service its resource key leaves no recorder without views', async () => {
    await connectSite();
    const demo = await startDemo();
    // Keeps the start of the web service open while its resource key fails, so that the key can
    // become available again before the start goes on.
    await demo.hold('serviceinfo.web');
    await demo.answer('resourcekey.web', { status: 503 });
    addService(demo.url);
    await expect.poll(() => demo.requests('serviceinfo.web')).toHaveLength(1);
    await demo.release('resourcekey.web');
    await demo.release('serviceinfo.web');
    await expect.poll(() => demo.requests('viewlist.web')).toHaveLength(1);
  });

  test('that ends unannounced is over as soon as the user opens another page', async () => {
    const { demo } = await connectSite();
    await demo.setOffline(true);
    await failCheck();
    await calmDown();
    // The old sessions are gone too, so the recorder cannot be connected by a mere check. No
    // "online" event follows, and the change of page has to bring about a new log-in.
    await demo.endSessions();
    await demo.setOffline(false);
    ApplicationActions.changePage(PageTypes.doors);
    await expect.poll(getStates).toEqual([ConnectionTypes.connected]);
  });

  test('keeps a web service away, and what fails late from then does not spoil the next attempt', async () => {
    const site = await connectSite();
    const other = await startDemo();
    await other.answer('version.web', { status: 503 });
    const service = addService(other.url);
    await expect.poll(() => getServiceStatus(service)).toBe('error');
    await calmDown();
    await other.release('version.web');
    // Holds back the outcome of this log-in, so that it can fail after the pause has already
    // started the next attempt.
    const earlier = vi.spyOn(service.auth, 'authenticate').mockImplementationOnce(() => undefined);
    ServiceActions.performExternalAuthLogin({ service, username: 'operator', password: 'late' });

    await pauseAndResume(site);
    earlier.mock.calls[0]?.[0](new KZWEB2.ResponseStatus(false));
    await expect.poll(() => getServiceStatus(service)).toBe('connected');
    await calmDown();
    expect(Object.values(APIFetchStore.getAPIFetchStates(service) ?? {})).not.toContain('error');
  });

  test('that a web service has been in since the start ends without any event, also when it comes back in spells', async () => {
    await connectSite();
    const other = await startDemo();
    await other.setOffline(true);
    const service = addService(other.url);
    await expect.poll(() => getServiceStatus(service)).toBe('error');
    // The web service can be reached again but does not yet list its recorders. This first try
    // therefore fails too, and must not be the last.
    await other.answer('serverlist.web', { status: 503 });
    await other.setOffline(false);
    ApplicationActions.changePage(PageTypes.doors);
    await expect.poll(() => other.requests('serverlist.web')).not.toEqual([]);
    await expect.poll(() => getServiceStatus(service)).toBe('error');
    await other.release('serverlist.web');
    // After the release there is neither an event nor a change of page, so the application has to
    // try again by itself. The longer limit leaves time for that.
    await expect.poll(() => getServiceStatus(service), { timeout: 50_000 }).toBe('connected');
  });
});

describe.each([
  { what: 'a pause', comeBack: pauseAndResume },
  { what: 'a dead spot', comeBack: goOnline },
])('$what just after a web service was added', ({ comeBack }) => {
  test('does not keep it away, though its call fails only afterwards', async () => {
    const site = await connectSite();
    const demo = await startDemo();
    await demo.hold('serviceinfo.web');
    // The first list fails and the next is empty. An empty list is a valid answer, so the web
    // service still ends up connected.
    await demo.answer('serverlist.web', { status: 500 }, { body: { success: true, list: [] } });
    const added = addService(demo.url);
    await expect.poll(() => demo.requests('serviceinfo.web')).toHaveLength(1);

    await comeBack(site);
    await demo.release('serviceinfo.web');
    await expect.poll(() => getServiceStatus(added)).toBe('connected');
  });

  test('does not leave its recorder without cameras', async () => {
    const site = await connectSite();
    const demo = await startDemo();
    await demo.answer('cameralist.web', { status: 500 });
    addService(demo.url);
    // A recorder completes its start even though its cameras could not be fetched. Coming back
    // must therefore ask for them again and not rely on the start being complete.
    await expect.poll(StartupStore.getCompletedServers).toHaveLength(2);
    await demo.release('cameralist.web');

    await comeBack(site);
    await expect.poll(() => CameraStore.getSourceCameras(serverNamed('Harbour Depot'))).not.toEqual([]);
  });
});

describe('a lost session', () => {
  test.each([
    { device: 'a phone', serviceLogin: 'none', logIns: [LOGIN] },
    { device: 'a phone', serviceLogin: 'qdm', logIns: [EXTERNAL_LOGIN, LOGIN] },
    { device: 'a desktop browser', serviceLogin: 'qdm', logIns: [EXTERNAL_LOGIN, LOGIN] },
  ] as const)(
    'is renewed on $device after a restart of the web service ($serviceLogin)',
    async ({ device, serviceLogin, logIns }) => {
      const { demo, takeRequests } = await connectSite({ serviceLogin });
      if (device === 'a desktop browser') window.phoneShell = undefined;
      await demo.endSessions();
      await failCheck();
      // Exactly one session is open at the recorder: the lost one is replaced once, not by several
      // log-ins that overlap.
      await expect.poll(() => demo.openLogins()).toMatchObject({ recorder: 1 });
      await calmDown();
      expect(logInsOf(await takeRequests())).toEqual(logIns);
      expect(getStates()).toEqual([ConnectionTypes.connected]);
    },
  );

  test('is not looked for in the time that a web service names, since the device may have another', async () => {
    // Taken before the spy is in place. The mock calls it for the real time, and would call itself
    // without end if it looked up Date.now instead.
    const { now } = Date;
    const clock = vi.spyOn(Date, 'now').mockImplementation(() => now() + 2 * HOUR);
    onTestFinished(() => clock.mockRestore());
    const { takeRequests } = await connectSite({ serviceLogin: 'qdm' });
    const checked = nextAction(ServerActions.checkSessionSuccess);
    // The check succeeds, and that alone decides. A clock two hours ahead must not make a session
    // look expired and cause a log-in.
    vi.advanceTimersByTime(keepAlive);
    await checked;
    await calmDown();
    expect(logInsOf(await takeRequests())).toEqual([]);
  });

  test('that came with a cookie is not replaced by an empty one', async () => {
    const { demo, service, takeRequests } = await connectSite({ serviceLogin: 'qdm' });
    const userData = ServiceStore.getUserData(service);
    if (!userData) throw new Error('A web service that is in use was expected.');
    const stored = vi.spyOn(ServiceStore, 'getUserData');
    // The web service is in use, but there are no stored credentials to renew its session with. It
    // has to end in an error, without an attempt that sends empty ones.
    stored.mockReturnValue({ ...userData, authUsername: '', authPassword: '' });
    onTestFinished(() => stored.mockRestore());
    await demo.endSessions();
    await failCheck();
    await expect.poll(() => getServiceStatus(service)).toBe(ServiceConnectionState.error);
    expect(logInsOf(await takeRequests())).toEqual([]);
  });

  test('of a web service is renewed twice within a minute for taps on doors, which open once', async () => {
    const { demo, takeRequests } = await connectSite(
      { recorders: ['depot'], serviceLogin: 'qdm' },
      { useCredentials: false },
    );
    const manager = new SecurityIntegrationActionManager();
    onTestFinished(() => manager.cleanup());
    await expect.poll(SecurityIntegrationsStore.getAllSensors).not.toEqual([]);
    const locks = [getSensor('mainGateLock'), getSensor('sideGateLock')];
    for (const sensor of locks) {
      // Ended anew for each door, so the second tap needs a renewal shortly after the first. A
      // limit on renewals must not stop a user's own action.
      await demo.endSessions();
      SecurityIntegrationsActions.performSensorAction({ sensor, action: unlock });
      await expect.poll(async () => (await demo.sensorActions()).at(-1)?.sensor).toBe(sensor.id);
      await calmDown();
      expect(logInsOf(await takeRequests())).toEqual([EXTERNAL_LOGIN]);
    }
    // Two taps, two actions at the web service. The action is sent again after the renewal, but a
    // door must never get it twice.
    expect(await demo.sensorActions()).toHaveLength(locks.length);
    expect(ApplicationStore.getMessageDialogData()).toBeNull();
  });

  test('of a recorder is renewed twice within a minute for taps on a trigger', async () => {
    const { demo, takeRequests } = await connectSite();
    const [opener] = SoftTriggerStore.getTriggers(serverNamed('North Gate'));
    if (!opener) throw new Error('A trigger was expected.');
    for (const count of [1, 2]) {
      // Both rounds start without a session, so each needs a log-in of its own, and the switch has
      // to go through after it without any message to the user.
      await demo.endSessions();
      switchTrigger(opener);
      await expect.poll(() => demo.triggerSwitches()).toHaveLength(count);
      await calmDown();
      expect(logInsOf(await takeRequests())).toEqual([LOGIN]);
      switchTrigger(opener);
      await waitForTriggers(opener.server);
    }
    expect(ApplicationStore.getMessageDialogData()).toBeNull();
  });

  test('of a recorder is renewed for a camera that is told to move, which then does, and stops', async () => {
    const { demo } = await connectSite();
    const camera = CameraStore.getCameras().find((each) => each.getPtzType() === ptzTypes.standard);
    if (!camera) throw new Error('A PTZ camera was expected.');
    const { up, none } = PTZControlDirections;
    // Where its answer is late, a stop is sent once more.
    const getMoves = async () => [...new Set((await demo.ptzCommands()).map(({ value }) => value))];
    await demo.endSessions();
    CameraActions.ptzMove({ camera, direction: up });
    // The first command meets a lost session. It must still reach the camera after the renewal, as
    // the user is not going to repeat it.
    await expect.poll(getMoves).toEqual(['up']);
    CameraActions.ptzMove({ camera, direction: none });
    await expect.poll(getMoves).toEqual(['up', 'none']);
    expect(ApplicationStore.getActiveSnackbar()).toBeUndefined();
  });

  test('is renewed once its recorder can be logged in to again', async () => {
    const { demo } = await connectSite();
    await demo.refuseLogins('1', 500);
    await demo.endSessions();
    await failCheck();
    await expect.poll(getStates).toEqual([ConnectionTypes.loginFailed]);
    await demo.refuseLogins('1');
    // No event and no change of page comes before this: the recorder is tried again by itself
    // after a log-in that failed with an error of the server.
    await expect.poll(getStates).toEqual([ConnectionTypes.connected]);
  });

  test.each([
    { errorText: 'Login failed.', state: ConnectionTypes.invalidCredentials },
    { errorText: 'Invalid user name or password.', state: ConnectionTypes.loginRefused },
  ])(
    'is not renewed with credentials that the web service keeps, once they were refused with "$errorText"',
    async ({ errorText, state }) => {
      const { demo } = await connectSite({ recorders: ['oldMill'] }, { useCredentials: false });
      // Only the log-in itself is refused. Session checks use GET on the same path and still get
      // the demo's own answer.
      await demo.answer({ path: 'login.web', method: 'POST' }, { body: { success: false, errorText } });
      await demo.endSessions();
      await failCheck();
      await expect.poll(getStates).toEqual([state]);
      // The network's return and a new page would each revive a recorder that is merely out of
      // reach. After a refusal they must not, so the single log-in below is the one that was
      // refused.
      goOnline();
      ApplicationActions.changePage(PageTypes.doors);
      await calmDown();
      expect(logInsOf((await demo.requests()).map(({ method, path }) => `${method} ${path}`))).toEqual([
        LOGIN,
      ]);
    },
  );

  test('is left alone, as is its video, while the recorder says nothing of it', async () => {
    const { demo, takeRequests } = await connectSite();
    const onHold = vi.fn();
    onTestFinished(appFlux.listenTo(ServiceActions.setRefreshing, onHold));
    // The check fails without saying whether the session still exists. That is no ground for a
    // log-in, and the recorder stays connected, with errors.
    await demo.answer({ path: 'login.web', method: 'GET' }, { status: 503 });
    await failCheck();
    await calmDown();
    expect(logInsOf(await takeRequests())).toEqual([]);
    expect([getStates(), getLiveSpeed()]).toEqual([[ConnectionTypes.connectedWithErrors], 1]);
    // The speed alone would not show a hold that was lifted again before it was read, so the
    // action itself is watched.
    expect(onHold).not.toHaveBeenCalled();
  });

  test('has nobody look for the web service where its recorder alone is silent', async () => {
    const { demo, takeRequests } = await connectSite({ recorders: ['northGate', 'warehouse'] });
    await demo.answer({ path: '*', recorder: 12 }, { fault: 'drop' });
    await failCheck();
    await calmDown();
    expect(await takeRequests()).toContain('GET version.web'); // nobody knows that yet
    await failCheck();
    await calmDown();
    // The second round may go either way and is not judged. By the third, the other recorder's
    // answers have shown that the web service is there.
    await takeRequests();
    await failCheck();
    await calmDown();
    expect(await takeRequests()).not.toContain('GET version.web');
  });

  test('has the web service looked for once nobody there answers, though another recorder is asked for nothing', async () => {
    const { demo } = await connectSite({ recorders: ['northGate', 'warehouse'] });
    // This recorder ends up with refused credentials and is asked for nothing more, so its silence
    // says nothing about the web service.
    await demo.refuseLogins('12', 403);
    await demo.endSessions();
    await failCheck();
    await expect.poll(getStates).toEqual([ConnectionTypes.connected, ConnectionTypes.invalidCredentials]);
    // At first only this recorder is silent while the web service still answers. Having found it
    // there must not stop later searches, once the whole site is offline.
    await demo.answer({ path: '*', recorder: 1 }, { fault: 'drop' });
    for (let minute = 0; minute < 2; minute += 1) {
      await failCheck();
      await calmDown();
    }
    await demo.setOffline(true);
    for (let minute = 0; minute < 2; minute += 1) await failCheck();
    await expect.poll(() => getStates()[0], { timeout: 2000 }).toBe(ConnectionTypes.connectionFailed);
  });

  test('is renewed once a minute when no check ever succeeds', async () => {
    const { takeRequests } = await connectSite();
    const gate = serverNamed('North Gate');
    // Answers at once that the call went well but the session is gone, whatever log-ins came
    // before. Without a limit, every check would cause another log-in.
    vi.spyOn(gate, 'checkSession').mockImplementation((callback) =>
      callback(new KZWEB2.ResponseStatus(true), false),
    );
    for (let minute = 0; minute < 2; minute += 1) {
      await failCheck();
      await calmDown();
      // A second check right after the renewal also reports a lost session, yet the round must
      // still show a single log-in.
      ServerActions.checkSession(gate);
      await calmDown();
      expect(logInsOf(await takeRequests())).toEqual([LOGIN]);
    }
  });

  test('is no news once it has been replaced', async () => {
    const site = await connectSite();
    const gate = serverNamed('North Gate');
    const check = vi.spyOn(gate, 'checkSession').mockImplementationOnce(() => undefined);
    const notify = vi.spyOn(gate, 'notifyUse').mockImplementationOnce(() => undefined);
    ServerActions.checkSession(gate);
    ServerActions.performKeepAlive(gate);
    await pauseAndResume(site);
    await calmDown();

    // Both calls were sent in the old session, and fail only when the new one is in place. The one
    // log-in below is that of the resume; acting on these failures would add another.
    for (const { mock } of [check, notify]) mock.calls[0]?.[0]?.(new KZWEB2.ResponseStatus(false));
    await calmDown();
    expect(logInsOf(await site.takeRequests())).toEqual([LOGIN]);
    expect(getStates()).toEqual([ConnectionTypes.connected]);
  });

  test('is no news when its replacement is answered in the same moment', async () => {
    const { takeRequests } = await connectSite();
    const gate = serverNamed('North Gate');
    const check = vi.spyOn(gate, 'checkSession').mockImplementationOnce(() => undefined);
    const login = vi.spyOn(gate, 'login').mockImplementationOnce(() => undefined);
    ServerActions.checkSession(gate);
    goOnline();
    await expect.poll(() => login.mock.calls).toHaveLength(1);

    // Nothing is awaited between the two answers, so the failed check is still being dealt with
    // when the log-in succeeds. The log-in itself was swallowed by the spy, hence no request at
    // all is expected.
    check.mock.calls[0]?.[0]?.(new KZWEB2.ResponseStatus(false));
    login.mock.calls[0]?.[0]?.(new KZWEB2.ResponseStatus(true), gate);
    await calmDown();
    expect(logInsOf(await takeRequests())).toEqual([]);
  });

  test('is no news either when the web service refuses what was sent before its new log-in', async () => {
    const { service, takeRequests } = await connectSite({ serviceLogin: 'qdm' });
    const { auth } = service;
    const { token } = auth;
    auth.token = '';
    auth.onUnauthorized?.();
    // The token is back before anything asynchronous can run. What the refusal sets off has to
    // notice that a valid log-in is in place by then, and send none of its own.
    auth.token = token;
    await calmDown();
    expect(logInsOf(await takeRequests())).toEqual([]);
  });
});
