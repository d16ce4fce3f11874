/*
 * Starts the whole application against one or more demo web services and judges it from outside:
 * by the states it shows, its alerts, the address in use and the requests that the demos have
 * received. The cases change the network, the addresses or the log-in, then send the events that a
 * phone or browser would send. Most go the same way: prepare the device, start a demo, start the
 * application with its address, wait until the start is through, disturb something, and wait for
 * the outcome. Where a password must not go, the requests of the other demo are the proof.
 */
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import type { DemoOptions } from '../../../../demo/steering';
import { acceptAnyCertificate } from '../../../../test/browser/acceptAnyCertificate';
import { calmDown, nextTurn } from '../../../../test/browser/connectedSite';
import { type Demo, startDemo } from '../../../../test/browser/demo';
import { startFakePhone } from '../../../../test/browser/fakePhone';
import { serverNamed } from '../../../../test/browser/knownRecorders';
import { nextAction } from '../../../../test/browser/nextAction';
import { auth, operator, serverDefaults } from '../../../../test/browser/operator';
import { startApplication, withServices } from '../../../../test/browser/startApplication';
import { stopPolls } from '../../../../test/browser/stopPolls';
import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import PanelActions from '../actions/PanelActions';
import SearchActions from '../actions/SearchActions';
import ServerActions from '../actions/ServerActions';
import ServiceActions from '../actions/ServiceActions';
import { appFlux } from '../libs/appFlux';
import { UxConstants } from '../libs/UxConstants';
import ApplicationStore from '../stores/ApplicationStore';
import { getConnectedServers, getServerStatus } from '../stores/aggregators/Server';
import { getServiceStatus } from '../stores/aggregators/Service';
import CameraStore from '../stores/CameraStore';
import { stateContainer } from '../stores/container';
import { enableService, setWebServiceAuth, setWebServiceUrl } from '../stores/container/service';
import PanelStore from '../stores/PanelStore';
import PermissionsStore from '../stores/PermissionsStore';
import SearchStore from '../stores/SearchStore';
import ServerStore from '../stores/ServerStore';
import ServiceStore from '../stores/ServiceStore';
import StartupStore from '../stores/StartupStore';
import SystemAlertsStore from '../stores/SystemAlertsStore';
import { ConnectionText } from '../types/ConnectionTypes';
import type { MigratedService } from '../types/MigratedService';
import { flagsOf } from '../types/Permission';
import { ServerLoginTypes } from '../types/ServerLoginTypes';
import { ServerPermissions } from '../types/ServerPermissions';
import { generateExportData } from '../utils/backup/ExportUtils';
import { importBackup } from '../utils/backup/importBackup';
import { searchLast } from '../utils/search/quickSearch';

/* What a user relies on, whichever part of the application connects: the whole of it runs here. */

const { urls } = KZWEB2;

/**
 * The web services come first, then the recorders. So ['connected', 'Connected'] is one of each,
 * while ['error'] is a web service of which no recorder is known.
 */
const getStates = () => [
  ...ServiceStore.getServices().map(getServiceStatus),
  ...ServerStore.getServers().map((server) => ConnectionText[getServerStatus(server)]),
];
const getAlerts = () =>
  SystemAlertsStore.getConfigAlerts().flatMap(({ errors }) => errors.map(({ description }) => description));
const getAddress = () => ServiceStore.getServices()[0]?.url();

/**
 * Finds log-ins by their form fields and not by path, so a password would be noticed wherever it
 * was sent.
 */
const passwordsSentTo = async (demo: Demo) =>
  (await demo.requests()).filter(({ form }) => form.some(([name]) => name === 'p' || name === 'password'));

const untilStarted = async () => {
  await expect.poll(StartupStore.isComplete).toBe(true);
  await calmDown();
};

/**
 * Fits sites with a single recorder: exactly one has to be through.
 */
const untilFetched = () => expect.poll(StartupStore.getCompletedServers).toHaveLength(1);

/** @param platform none for a desktop browser */
function prepareDevice(platform?: 'iOS' | 'Android') {
  stopPolls();
  // Without a platform no phone is set up, and the application runs as in a desktop browser.
  if (platform) startFakePhone({ device: { platform } });
}

/**
 * The options come last, so a test may also name other recorders.
 */
const startGate = (options: DemoOptions = {}) => startDemo({ recorders: ['northGate'], ...options });

/**
 * The valid log-ins are defaults that the argument overrides. An explicit undefined overrides them
 * too, which is how a test starts without any log-in.
 */
async function start(service: Partial<MigratedService>) {
  const application = await startApplication(withServices({ auth, serverDefaults, ...service }));
  await untilStarted();
  return application;
}

/**
 * The turn between the two events lets the pause take effect before the application is resumed.
 */
async function resume() {
  document.dispatchEvent(new Event('pause'));
  await nextTurn();
  document.dispatchEvent(new Event('resume'));
  await calmDown();
}

async function goOnline() {
  window.dispatchEvent(new Event('online'));
  await calmDown();
}

/** Lets the next session checks go out, and waits for the outcome of one. */
async function checkSessions() {
  // The listener has to be there before the clock moves, or a quick outcome would be missed and
  // the wait would not end.
  const checked = nextAction(ServerActions.checkSessionSuccess, ServerActions.checkSessionError);
  vi.advanceTimersByTime(UxConstants.interval.keepAlive);
  await checked;
  await calmDown();
}

describe('an address that was typed', () => {
  /** A web service with HTTPS that names plain addresses of every kind, where another one takes note. */
  async function startSecureGate() {
    await acceptAnyCertificate();
    const [secure, plain] = [await startGate({ protocol: 'https' }), await startGate()];
    // The plain address is offered as every kind there is, so whichever one the application might
    // turn to, the other demo would record it.
    await secure.setAddresses({
      internal: [plain.url],
      detected: [plain.url],
      external: plain.url,
      relay: plain.url,
    });
    return { secure, plain };
  }

  test.each(['iOS', 'Android', undefined] as const)(
    'with https:// is never left for HTTP, also when nothing else answers (%s)',
    async (platform) => {
      prepareDevice(platform);
      const { secure, plain } = await startSecureGate();
      const application = await start({ url: secure.url });
      // The restart comes after the addresses were learned, so this run could also choose from
      // remembered ones.
      await application.restart();
      await untilStarted();
      expect(getStates()).toEqual(['connected', 'Connected']);

      // With the secure address gone, a resume, a restart and a new network each give the
      // application a reason to look for another one.
      await secure.setOffline(true);
      await resume();
      await application.restart();
      await untilStarted();
      await goOnline();
      expect(getAlerts()).toEqual([expect.stringContaining('certificate')]);

      await secure.setOffline(false);
      await resume();
      await expect.poll(getStates).toEqual(['connected', 'Connected']);
      // The plain demo has had no request in the whole test, not even a question without a
      // password.
      expect([getAlerts(), await plain.requests()]).toEqual([[], []]);
    },
  );

  test('with https:// has the certificate named when the web service is cut off later', async () => {
    prepareDevice('iOS');
    const { secure } = await startSecureGate();
    await start({ url: secure.url });
    await untilFetched();
    // The start is through by now, so the alert has to come from the connection that breaks later
    // and not from the first attempt.
    await secure.setOffline(true);
    await resume();
    expect(getAlerts()).toEqual([expect.stringContaining('certificate')]);
  });

  test('with http:// may redirect a log-in to HTTPS', async () => {
    prepareDevice('iOS');
    await acceptAnyCertificate();
    const [plain, secure] = [await startGate(), await startGate({ protocol: 'https', anyOrigin: true })];
    // Status 307 has the browser repeat the request with the same method and body, so the password
    // goes along to the secure address.
    await plain.answer(urls.login, { status: 307, headers: { Location: secure.url + urls.login } });
    await start({ url: plain.url });
    expect(await passwordsSentTo(secure)).not.toEqual([]);
  });

  test('with https:// outweighs the plain addresses that a backup remembers', async () => {
    prepareDevice('Android');
    const { secure, plain } = await startSecureGate();
    const address = { protocol: 'http', hostname: '127.0.0.1', port: Number(new URL(plain.url).port) };
    const remembered = { originalAddress: address, lastAddress: address, addresses: { internal: [address] } };
    await startApplication();
    await importBackup({
      ...withServices({ url: secure.url, protocol: 'http', serverDefaults }),
      services: { services: [{ slug: 'web1', ...remembered }] },
    });
    await expect.poll(getStates).toEqual(['connected', 'Connected']);
    expect(await plain.requests()).toEqual([]);
  });

  test('without a scheme gets HTTPS, and HTTP only once the user enters that', async () => {
    prepareDevice('iOS');
    const { secure, plain } = await startSecureGate();
    const application = await start({ url: new URL(secure.url).host });
    // Just the host and port were entered; the scheme was added by the application.
    expect(getAddress()).toBe(secure.url);

    await secure.setOffline(true);
    await application.restart();
    await untilStarted();
    expect(getStates()).toEqual(['error']);
    expect(await passwordsSentTo(plain)).toEqual([]);

    stateContainer.dispatch(setWebServiceUrl('web1', plain.url));
    await expect.poll(getStates).toEqual(['connected', 'Connected']);
  });

  test('of another site brings the name of that, also for later runs', async () => {
    prepareDevice('iOS');
    const [gate, depot] = [await startGate(), await startGate({ name: 'Depot' })];
    const application = await start({ url: gate.url, name: 'Gate' });
    const getName = () => ServiceStore.getServices()[0]?.name;
    // The new site can't be reached at first, so its name can't be known. The address stands in
    // for it, and the name of the old site must not stay.
    await depot.setOffline(true);
    stateContainer.dispatch(setWebServiceUrl('web1', depot.url));
    await expect.poll(getName).toBe(depot.url);

    await depot.setOffline(false);
    await resume();
    await expect.poll(getName).toBe('Depot');
    await expect.poll(getStates).toEqual(['connected', 'Connected']);
    await application.restart();
    expect(getName()).toBe('Depot');
  });
});

describe('a phone that leaves the Wi-Fi', () => {
  /** Connected at the entered address, which the web service names as its internal one. */
  async function startInside(options: DemoOptions = {}) {
    prepareDevice('iOS');
    const demo = await startGate(options);
    // A second address of the same demo, so one stays usable when the other is closed.
    const outside = await demo.openAddress();
    await demo.setAddresses({ internal: [demo.url], external: outside });
    const application = await start({ url: demo.url });
    await untilFetched();
    // The start has sent passwords and questions of its own; from here on, what the demo records
    // comes from the test.
    await demo.forgetRequests();
    return { demo, outside, application };
  }

  test.each([
    { news: 'a resume', notice: resume, serviceLogin: 'qdm' },
    { news: 'the new network', notice: goOnline, serviceLogin: 'none' },
  ] as const)('logs in at the external address after $news', async ({ notice, serviceLogin }) => {
    const { demo, outside } = await startInside({ serviceLogin });
    const gate = serverNamed('North Gate');
    const { sessionId } = gate;
    // The web service itself runs on; merely the address that was used is gone, as when a phone
    // leaves the network.
    await demo.closeAddress(demo.url);
    await notice();

    expect([gate.service.url(), ...getStates()]).toEqual([outside, 'connected', 'Connected']);
    // A different session shows that a new log-in took place, and the live speed of 1 below that
    // the video isn't left on hold.
    expect(gate.sessionId).not.toBe(sessionId);
    expect(PanelStore.getPlaybackSpeeds().live).toBe(1);
    // A GET to this path asks for the type of log-in, which belongs to the start; a POST would be
    // the log-in itself.
    const typeQuestions = (await demo.requests(urls.auth)).filter(({ method }) => method === 'GET');
    expect(typeQuestions).toEqual([]); // the start isn't repeated
  });

  test('goes on at the external address with its log-in and its video after a session check without an answer', async () => {
    const { demo, outside } = await startInside({ serviceLogin: 'qdm' });
    const onHold = vi.fn();
    // Stays uncalled if the application changes the address without putting the web service on
    // hold.
    onTestFinished(appFlux.listenTo(ServiceActions.setRefreshing, onHold));
    await demo.closeAddress(demo.url);
    await checkSessions();
    await expect.poll(getAddress).toBe(outside);
    await calmDown();
    expect(onHold).not.toHaveBeenCalled();
    // The log was emptied after the start, so an empty list means that the old session is used
    // further.
    expect(await passwordsSentTo(demo)).toEqual([]);
  });

  type Application = Awaited<ReturnType<typeof start>>;

  test.each([
    { news: 'the new network', notice: goOnline },
    { news: 'a restart', notice: ({ restart }: Application) => restart().then(untilStarted) },
  ])('is not held up after $news by a stranger at an internal address', async ({ notice }) => {
    const { demo, outside, application } = await startInside();
    const router = await startDemo();
    // The stranger answers every path with a web page, as a router in another network might at the
    // same address.
    await router.answer('*', { body: '<title>Router</title>' });
    await demo.setAddresses({ internal: [router.url], external: outside });
    // Has the application learn the stranger's address while it is still connected; after the
    // address is closed it could no longer ask.
    ServiceActions.fetchAddresses(serverNamed('North Gate').service);
    await calmDown();
    await demo.closeAddress(demo.url);

    // Forces the order: the right web service may answer only after the stranger was asked. An
    // application that took the first answer it got would settle on the stranger.
    await demo.hold(urls.version);
    const refreshed = notice(application);
    await expect.poll(() => router.requests(urls.version)).toHaveLength(1);
    await demo.release(urls.version);
    await refreshed;
    expect([getAddress(), ...getStates()]).toEqual([outside, 'connected', 'Connected']);
    expect(await passwordsSentTo(router)).toEqual([]);
  });

  test.each([
    { news: 'the new network', notice: goOnline, serviceLogin: 'none' },
    { news: 'a session check', notice: checkSessions, serviceLogin: 'qdm' },
  ] as const)(
    'counts nothing as connected where no address answers, until $news finds one',
    async ({ notice, serviceLogin }) => {
      const { demo, outside } = await startInside({ serviceLogin });
      await demo.closeAddress(demo.url);
      // Closing the one address leaves the external one, so the demo has to go offline as well
      // before nothing answers.
      await demo.setOffline(true);
      await resume();
      expect(getStates()).toEqual(['error', 'Connection Failed']);
      expect([getConnectedServers(), getAlerts()]).toEqual([
        [],
        [expect.stringContaining('Unable to connect to the web service.')],
      ]);

      // Checks that fail again tell nothing new, so playback must not be put on hold for them.
      const onChange = vi.fn();
      onTestFinished(appFlux.listenTo(PanelActions.holdPlayback, onChange));
      await checkSessions();
      expect(onChange).not.toHaveBeenCalled(); // the video of other web services plays on

      await demo.setOffline(false);
      await notice();
      // The request may go out after notice has returned. Waiting for the password first keeps
      // calmDown from finding nothing to wait for.
      await expect.poll(() => passwordsSentTo(demo)).not.toEqual([]);
      await calmDown();
      expect([getAddress(), ...getStates()]).toEqual([outside, 'connected', 'Connected']);
      expect(getAlerts()).toEqual([]);
    },
  );

  test('still knows the entered address after it was brought up anew at an internal one', async () => {
    prepareDevice('iOS');
    const demo = await startGate();
    const inside = await demo.openAddress();
    await demo.setAddresses({ internal: [inside] });
    await start({ url: demo.url });
    await untilFetched();
    const { service } = serverNamed('North Gate');
    // These two actions are dispatched by hand to bring about the state that is needed: an
    // internal address is in use, and fetching the recorders has failed. The resume then brings
    // the web service up anew from there.
    ServiceActions.performAddressSelectionSuccess(service, { address: inside, type: 'internal' });
    ServiceActions.fetchServersError(service);
    await resume();

    // The internal address is closed, so the entered one is the sole address left, and it must not
    // have been forgotten.
    await demo.closeAddress(inside);
    await goOnline();
    await expect.poll(() => [getAddress(), ...getStates()]).toEqual([demo.url, 'connected', 'Connected']);
  });
});

describe('a phone that comes home', () => {
  /** Connected through the relay, where the web service also names another address. */
  async function startOutside(inside?: string) {
    stopPolls();
    // The fake phone is given this very object, so changing its type later changes the network
    // that the phone reports.
    const network = { type: 'cellular' };
    startFakePhone({ connection: network });
    const demo = await startGate();
    const internal = inside ?? (await demo.openAddress());
    // The entered address is named as the relay, which is why its type is 'relay' further down
    // although the user typed it.
    await demo.setAddresses({ relay: demo.url });
    await start({ url: demo.url });
    await untilFetched();
    const { service, sessionId } = serverNamed('North Gate');
    // Only now, or the start would lead there: this phone can reach it all the time.
    await demo.setAddresses({ internal: [internal], relay: demo.url });
    ServiceActions.fetchAddresses(service);
    await calmDown();
    expect([getAddress(), ServiceStore.getAddressType(service)]).toEqual([demo.url, 'relay']);
    const joinWifi = async () => {
      network.type = 'wifi';
      // No online event is sent here: the change from one network to the other has to be noticed
      // in the course of a session check.
      await checkSessions(); // an iPhone looks at its network with whatever it asks
      await calmDown();
    };
    return { demo, internal, service, sessionId, joinWifi };
  }

  test.each([
    { news: 'a resume', notice: resume },
    { news: 'the new network', notice: goOnline },
    {
      news: 'a network that follows without a gap',
      notice: ({ joinWifi }: Awaited<ReturnType<typeof startOutside>>) => joinWifi(),
    },
  ])('leaves the relay after $news', async ({ notice }) => {
    const site = await startOutside();
    // Each notice gets the whole site but takes from it what it needs; resume and goOnline ignore
    // it.
    await notice(site);
    await expect.poll(getAddress).toBe(site.internal);
    await calmDown();
    expect([ServiceStore.getAddressType(site.service), ...getStates()]).toEqual([
      'internal',
      'connected',
      'Connected',
    ]);
  });

  test('stays on the relay, with its video, where another web service has the internal address', async () => {
    const stranger = await startDemo();
    // The internal address that the web service names leads to another demo, as when two networks
    // use the same address range.
    const { demo, sessionId, joinWifi } = await startOutside(stranger.url);
    const onHold = vi.fn();
    onTestFinished(appFlux.listenTo(ServiceActions.setRefreshing, onHold));
    await joinWifi();
    // The stranger must have been asked before the rest means anything; otherwise an application
    // that didn't look would pass as well.
    await expect.poll(() => stranger.requests(urls.addresses)).toHaveLength(1);
    await calmDown();
    // Both the address and the session are the old ones, so the detour was without consequence for
    // the connection.
    expect([getAddress(), serverNamed('North Gate').sessionId]).toEqual([demo.url, sessionId]);
    expect(onHold).not.toHaveBeenCalled();
    expect(await passwordsSentTo(stranger)).toEqual([]);
  });
});

/**
 * The username is right and just the password is wrong, as after a change of password.
 */
const WRONG = { username: operator.username, password: 'last year' };

// The same cases run for two log-ins: that of a recorder and that of the web service in front of
// it. They differ in the path, in how a refusal looks (status 403, or a success false in the body)
// and in the states: without the second log-in no recorder is known, so its list has one entry.
// The entries of before are answered first, because the second path is also asked for its type of
// log-in.
describe.each([
  {
    login: 'of a recorder',
    options: {},
    wrong: { serverDefaults: { ...serverDefaults, ...WRONG } },
    action: ServerActions.performLogin,
    path: urls.login,
    refusal: { status: 403 },
    before: [],
    states: ['connected', 'Login Failed (Invalid Credentials)'],
    told: 'The login was refused. Check the username and the password.',
    save(password: string) {
      const server = serverNamed('North Gate');
      ServerActions.updateServerSettings({
        server,
        ...operator,
        password,
        loginType: ServerLoginTypes.explicit,
      });
    },
  },
  {
    login: 'of Tessaly',
    options: { serviceLogin: 'qdm' } as const,
    wrong: { auth: { ...auth, ...WRONG } },
    action: ServiceActions.performExternalAuthLogin,
    path: urls.auth,
    refusal: { body: { success: false, errorText: 'Invalid user name or password' } },
    before: [{ body: { success: true, type: 'qdm' } }],
    states: ['error'],
    told: 'The Tessaly login was refused. Check the username and the password.',
    save: (password: string) =>
      stateContainer.dispatch(setWebServiceAuth('web1', true, operator.username, password)),
  },
])('a wrong password $login', ({ options, wrong, action, path, refusal, before, states, told, save }) => {
  // Counts requests to the path in question that carry a password. So the question for the type of
  // log-in isn't a try, and neither is a log-in at the other level.
  const countTries = async (demo: Demo) =>
    (await passwordsSentTo(demo)).filter((sent) => sent.path === path).length;

  // Three occasions on which a connection is normally tried again: a resume, a new network and the
  // next session check.
  async function comeAndGo() {
    await resume();
    await goOnline();
    vi.advanceTimersByTime(UxConstants.interval.keepAlive);
    await calmDown();
  }

  test('is told, and sent once until the user saves a log-in', async () => {
    prepareDevice('iOS');
    const demo = await startGate(options);
    await start({ url: demo.url, ...wrong });
    expect(ApplicationStore.getActiveSnackbar()?.message).toBe('Encountered errors on startup');
    await comeAndGo();
    // One try in spite of the three occasions: the refusal of the start is remembered.
    expect([getStates(), getAlerts(), await countTries(demo)]).toEqual([states, [told], 1]);

    // The same wrong password is saved again. It is the saving that allows another try, not a
    // difference in the password, so the count goes from 1 to 2.
    save(WRONG.password);
    await calmDown();
    await comeAndGo();
    expect(await countTries(demo)).toBe(2);

    save(operator.password);
    await calmDown();
    await resume();
    await expect.poll(getStates).toEqual(['connected', 'Connected']);
  });

  test('is not sent again by a start that begins anew', async () => {
    prepareDevice('iOS');
    const [demo, slow] = [await startGate(options), await startDemo()];
    // The second web service keeps the start from finishing, so the pause falls into a start in
    // which the first one has already been refused.
    await slow.hold(urls.getServerList);
    await startApplication(
      withServices({ url: demo.url, auth, serverDefaults, ...wrong }, { url: slow.url }),
    );
    await expect.poll(() => slow.requests(urls.getServerList)).toHaveLength(1);
    document.dispatchEvent(new Event('pause'));
    await slow.release(urls.getServerList);
    document.dispatchEvent(new Event('resume'));
    await untilStarted();
    // The start ran through the first web service a second time, yet the demo has seen the
    // password once.
    expect([getAlerts(), await countTries(demo)]).toEqual([[told], 1]);
  });

  test('is told when it was changed meanwhile, and gets another try when the user asks to connect', async () => {
    prepareDevice('iOS');
    const demo = await startGate(options);
    await start({ url: demo.url });
    await untilFetched();
    await demo.forgetRequests();
    // The password was right at the start and is refused from now on, as if it had been changed at
    // the other end.
    await demo.answer(path, refusal);
    await comeAndGo();
    await comeAndGo();
    expect([getAlerts(), await countTries(demo)]).toEqual([[told], 1]);
    // Only the state of the web service is compared with the table, as the recorder was known
    // before and may be listed. That nothing counts as connected is checked on its own.
    expect([getStates()[0], getConnectedServers()]).toEqual([states[0], []]);

    await demo.release(path);
    // Turning the web service off and on is how the user asks to connect. The password isn't saved
    // anew, and still it may be tried again.
    ServiceActions.disableService(serverNamed('North Gate').service);
    await calmDown();
    stateContainer.dispatch(enableService('web1'));
    await expect.poll(getStates).toEqual(['connected', 'Connected']);
  });

  test('is put into words at once, on the screen and among the alerts', async () => {
    prepareDevice('iOS');
    const demo = await startGate(options);
    await start({ url: demo.url });
    await untilFetched();
    const announce = vi.spyOn(ApplicationActions, 'setSnackbar');
    onTestFinished(() => announce.mockRestore());
    await demo.answer(path, refusal);
    await resume();
    await expect.poll(() => announce.mock.calls).toHaveLength(1);
    // The second resume meets the same refusal and must not announce it again; the comparison
    // below demands exactly one message.
    await resume();

    const snackbars = announce.mock.calls.map(([snackbar]) => snackbar);
    expect(snackbars).toMatchObject([{ message: told }]);
    // Presses the button of the message, which has to lead to a page whose main part has the same
    // words.
    snackbars[0]?.button?.callback();
    await expect.element(page.getByRole('main').getByText(told)).toBeVisible();
  });

  /** Lets the start begin anew while its log-in gets no answer, and come as far as that log-in again. */
  async function interruptLogin(service: Partial<MigratedService> = {}) {
    prepareDevice('iOS');
    const demo = await startGate(options);
    // Holds just the POST. A GET to the same path has to go through, or the start wouldn't get as
    // far as the log-in.
    await demo.hold({ path, method: 'POST' });
    await startApplication(withServices({ url: demo.url, auth, serverDefaults, ...service }));
    await expect.poll(() => countTries(demo)).toBe(1);
    // Set up before the events, since the new start could reach its log-in before anyone listened.
    // On return, the first log-in is still held and the second start has come to the same point.
    const begunAnew = nextAction(action);
    document.dispatchEvent(new Event('pause'));
    document.dispatchEvent(new Event('resume'));
    await begunAnew;
    return demo;
  }

  test('is not sent again while its refusal is under way', async () => {
    const demo = await interruptLogin(wrong);
    await demo.release(path);
    await untilStarted();
    // The new start has waited for the held answer and taken the refusal from it, so the count
    // stays at 1.
    expect([getAlerts(), await countTries(demo)]).toEqual([[told], 1]);
  });

  test.each([
    { fate: 'is answered late', befall: (demo: Demo) => demo.release(path) },
    { fate: 'is cut', befall: (demo: Demo) => demo.cutConnections().then(() => demo.release(path)) },
    {
      fate: 'stays without an answer',
      async befall(demo: Demo) {
        vi.advanceTimersByTime(10_000); // else the first one would count as just sent
        // The first log-in is still held when the second one is sent: after a wait without an
        // answer, another try is due. Both are then released.
        await expect.poll(() => countTries(demo)).toBe(2);
        await demo.release(path);
      },
    },
  ])('is waited for, yet a right one that $fate still logs in', async ({ befall }) => {
    await befall(await interruptLogin());
    await untilStarted();
    // Whatever became of the first request, a right password must end in a connection and leave no
    // alert behind.
    expect([getStates(), getAlerts()]).toEqual([['connected', 'Connected'], []]);
  });

  test.each([
    { failure: 'an error of the web service', answer: { status: 500 } },
    { failure: 'a stray page', answer: { body: '<html><body>Service restarting</body></html>' } },
  ])('is not what $failure is taken for', async ({ answer }) => {
    prepareDevice('iOS');
    const demo = await startGate(options);
    // The answers are given out in this order: where the type of log-in is asked first, that
    // question is answered properly, and the failure meets the log-in itself.
    await demo.answer(path, ...before, answer);
    await start({ url: demo.url });
    expect(getAlerts()).toEqual([expect.stringContaining('An error occurred')]);
    // The states are joined into one text, so the words are looked for in both the web service and
    // the recorder.
    expect(getStates().join()).not.toContain('Invalid Credentials');
    await demo.release(path);
    // Unlike after a refusal, a resume is enough here: the password was not judged, so it may be
    // sent again without the user.
    await resume();
    await expect.poll(getStates).toEqual(['connected', 'Connected']);
    expect(getAlerts()).toEqual([]);
  });

  test('is not what a redirect from HTTPS is taken for, which no password follows', async () => {
    prepareDevice('iOS');
    await acceptAnyCertificate();
    const [secure, plain] = [
      await startGate({ ...options, protocol: 'https' }),
      await startGate({ ...options, anyOrigin: true }),
    ];
    // Status 307 would carry the form along to the plain address, so the log-in has to fail rather
    // than follow it.
    await secure.answer(path, ...before, { status: 307, headers: { Location: plain.url + path } });
    await start({ url: secure.url });
    expect([getAlerts(), await plain.requests()]).toEqual([
      [expect.stringContaining('An error occurred')],
      [],
    ]);
  });
});

test('after a backup without passwords, the alerts say of a recorder what its page does, until it has its log-in', async () => {
  prepareDevice('iOS');
  const demo = await startGate();
  await start({ url: demo.url });
  // The site is exported and imported into the same application, which leaves the recorder in
  // place without its log-in.
  await importBackup(await generateExportData());
  await untilStarted();
  // The recorder's state and the alert use the same words, and no general failure is reported
  // beside them.
  expect([getStates(), getAlerts()]).toEqual([['connected', 'Login Required'], ['Login Required']]);

  const server = serverNamed('North Gate');
  ServerActions.updateServerSettings({ server, ...operator, loginType: ServerLoginTypes.explicit });
  ServerActions.enableServer(server);
  await expect.poll(getStates).toEqual(['connected', 'Connected']);
  expect(getAlerts()).toEqual([]);
});

test.each<{ recorder: string; options: DemoOptions; logins?: Partial<MigratedService> }>([
  {
    recorder: 'a recorder that is open to all',
    options: { recorders: ['testRoom'] },
    logins: { auth: undefined, serverDefaults: undefined },
  },
  { recorder: 'one behind two log-ins', options: { recorders: ['northGate'], serviceLogin: 'qdm' } },
])(
  'on $recorder, a dead spot ends no search, and the search leaves nothing open',
  async ({ options, logins }) => {
    prepareDevice('iOS');
    const demo = await startDemo(options);
    await start({ url: demo.url, ...logins });
    await untilFetched();
    // Asks the demo and not the application, since a search that was forgotten here would still be
    // open there.
    const countOpen = async () => {
      const { search, metadata } = await demo.openSearches();
      return [search, metadata];
    };
    searchLast(60, CameraStore.getCameras().slice(0, 1));
    await expect.poll(SearchStore.getNvrSearchId).not.toBe(null);
    await demo.setOffline(true);
    // The online event comes while the demo is still offline, so the attempt to reconnect fails;
    // the session check after it finds the web service again.
    await goOnline();
    await demo.setOffline(false);
    await checkSessions();
    // The search and its metadata are both still open once, so the dead spot has neither ended
    // them nor started them twice.
    await expect.poll(countOpen).toEqual([1, 1]);
    SearchActions.clearSearch();
    await expect.poll(countOpen).toEqual([0, 0]);
  },
);

test('a recorder that reports no permissions offers live and search after its log-in, and nothing before', async () => {
  prepareDevice('iOS');
  const demo = await startDemo({ recorders: ['boathouse'] });
  // With the log-in on hold, the recorder is known but nobody is logged in to it, and the
  // permissions can be read at just that point.
  await demo.hold(urls.login);
  await startApplication(withServices({ url: demo.url, serverDefaults }));
  await expect.poll(() => demo.requests(urls.login)).toHaveLength(1);
  expect(ServerPermissions.fromServer(serverNamed('Boathouse')).getPermissions()).toEqual([]);

  await demo.release(urls.login);
  await untilStarted();
  // The list holds the flags for live and search and no others, although the recorder itself has
  // named none.
  expect(PermissionsStore.getAppPermissions().getPermissions()).toEqual([
    ...flagsOf('live'),
    ...flagsOf('search'),
  ]);
  expect(ApplicationStore.getCurrentPageInfo().pageId).toBe('live');
  // The views are asked for once, which shows that the permissions assumed here are also put to
  // use.
  await expect.poll(() => demo.requests(urls.getViewList)).toHaveLength(1);
});
