/*
 * Starts the whole application against one or more demo web services and checks which page opens,
 * when it does, and what start-up leaves behind in alerts, log-ins and steps. Many tests use
 * startSlowDemo, which holds back the list of recorders, so that the test decides when start-up
 * gets any further. They await untilWaitedFor before they act where the action has to fall into
 * that wait. Services, recorders, permissions and panels are handed to startApplication as stored
 * data, and the stores are then polled for the outcome.
 */
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { cameraIds } from '../../../../../demo/site/depot/cameras';
import type { DemoOptions, RecorderName } from '../../../../../demo/steering';
import { type Demo, startDemo } from '../../../../../test/browser/demo';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { auth, serverDefaults } from '../../../../../test/browser/operator';
import { startApplication, withServices } from '../../../../../test/browser/startApplication';
import ApplicationActions from '../../actions/ApplicationActions';
import { OemContent } from '../../libs/OemContent';
import ApplicationStore from '../../stores/ApplicationStore';
import { getServiceStatus } from '../../stores/aggregators/Service';
import { stateContainer } from '../../stores/container';
import { addWebService } from '../../stores/container/service';
import PanelStore from '../../stores/PanelStore';
import ServiceStore from '../../stores/ServiceStore';
import StartupStore from '../../stores/StartupStore';
import SystemAlertsStore from '../../stores/SystemAlertsStore';
import type { MigratedService } from '../../types/MigratedService';
import { Permission } from '../../types/Permission';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import { importStorageData } from '../../utils/storage/importStorageData';
import { PAGE_PATIENCE, STARTUP_PATIENCE } from './runStartup';

const getPage = () => ApplicationStore.getCurrentPageInfo().pageId;
const getStates = () =>
  ServiceStore.getServices().map((service) => [service.name, getServiceStatus(service)]);
/**
 * Start-up can be complete while recorders are still awaited, for example after the splash screen
 * was dismissed. Tests that need the recorders use untilReady.
 */
const untilComplete = () => expect.poll(StartupStore.isComplete).toBe(true);
const untilReady = (count = 1) => expect.poll(StartupStore.getCompletedServers).toHaveLength(count);
/**
 * The number has to match exactly, so a request that is sent twice fails the test, too.
 */
const untilAsked = (demo: Demo, path: string, times = 1) =>
  expect.poll(() => demo.requests(path)).toHaveLength(times);

/** One without moving pictures, since to draw them keeps a busy machine from all else. */
async function startStillDemo() {
  const demo = await startDemo();
  // Has to come before the application starts, which would begin to draw at once.
  await demo.pauseStreams();
  return demo;
}

/** A web service that keeps start-up waiting for its recorders until it is released. */
async function startSlowDemo() {
  const demo = await startStillDemo();
  await demo.hold('serverlist.web');
  return {
    url: demo.url,
    // A request that is held is already counted, so this resolves while its answer is still
    // outstanding.
    untilWaitedFor: () => untilAsked(demo, 'serverlist.web'),
    release: () => demo.release('serverlist.web'),
  };
}

/** A web service whose one recorder allows only this. */
async function startDemoAllowing(user_permissions: { live: boolean; search: boolean }) {
  const demo = await startDemo();
  // The recorder needs no log-in of its own, so the two permissions alone decide which page comes
  // first.
  const list = [{ id: '2', name: 'Lodge', login: false, user_permissions }];
  await demo.answer('serverlist.web', { body: { success: true, list } });
  return demo;
}

describe('the first page', () => {
  test('of a first run asks for a web service, and one that is added then gets connected', async () => {
    const { url } = await startDemo();
    const application = await startApplication();
    await untilComplete();
    expect(getPage()).toBe('serverstartpage');

    stateContainer.dispatch(
      addWebService({ url, authType: 'none', passthrough: true, username: '', password: '' }),
    );
    await untilReady();

    // The restart shows that the added web service was stored: the second start gets to live
    // without being told of it again.
    await application.restart();
    await expect.poll(getPage).toBe('live');
  });

  test.each([
    { live: true, search: true, first: 'live' },
    { live: false, search: true, first: 'searchSelection' },
    { live: false, search: false, first: 'configuration' },
  ])('is $first with live $live and search $search', async ({ first, ...allowed }) => {
    const { url } = await startDemoAllowing(allowed);
    await startApplication(withServices({ url }));
    await untilComplete();
    // Live comes before search, and the configuration is what is left when neither is allowed.
    expect(getPage()).toBe(first);
    // To be allowed nothing is no error, so no message may appear.
    expect(ApplicationStore.getActiveSnackbar()).toBeUndefined();
  });

  test('is the configuration where every recorder is switched off, and nothing is asked', async () => {
    const demo = await startDemo();
    // This switches off the one recorder that is known, which leaves the web service without any
    // in use.
    const servers = { servers: [{ serverKey: 'web1/2/', enabled: false }] };
    await startApplication({ ...withServices({ url: demo.url }), servers });
    await untilComplete();
    expect(getPage()).toBe('configuration');
    // The single step shows that none was planned for the web service, as the empty list of
    // requests confirms.
    expect(StartupStore.getTotalSteps()).toBe(1);
    expect(await demo.requests('serverlist.web')).toEqual([]);
  });

  test.each<{ lacking: string; options: DemoOptions; stored?: Partial<MigratedService>; known?: object[] }>([
    {
      lacking: 'a recorder in use',
      options: { recorders: ['northGate'] },
      known: [{ serverKey: 'web1/1/', enabled: true, loginType: ServerLoginTypes.explicit }],
    },
    { lacking: 'a recorder seen for the first time', options: { recorders: ['northGate'] } },
    {
      lacking: 'the web service',
      options: { serviceLogin: 'qdm' },
      stored: { auth: { ...auth, username: '', password: '' } },
    },
  ])(
    'is the list of servers where $lacking lacks its log-in, be there an archive to search',
    async ({ options, stored, known = [] }) => {
      const { url } = await startDemo(options);
      // An archive that may be searched would be enough for a page of its own. The missing log-in
      // has to win over it.
      const permissions = { archives: [{ serverKey: 'web1/1/', permissions: [Permission.search.base] }] };
      await startApplication({
        ...withServices({ url, ...stored }),
        servers: { servers: known },
        permissions,
      });
      await untilComplete();
      expect(getPage()).toBe('servers');
      await expect.element(page.getByRole('button', { name: 'Menu' })).toBeVisible();
    },
  );

  test.each([
    { user: 'stays there', goesTo: 'searchSelection', last: 'live' },
    { user: 'has moved on', goesTo: 'configuration', last: 'configuration' },
  ] as const)('opens after the first web service, and is $last for who $user', async ({ goesTo, last }) => {
    // The first web service allows search alone, while the slow one brings a recorder with live
    // video, the better first page.
    const [first, slow] = await Promise.all([
      startDemoAllowing({ live: false, search: true }),
      startSlowDemo(),
    ]);
    await startApplication(withServices({ url: first.url }, { url: slow.url }));
    await expect.poll(getPage).toBe('searchSelection');

    // For the user who stays, this goes to the page that is already open. It must not count as
    // having moved on.
    ApplicationActions.changePage(goesTo);
    await slow.release();
    await untilReady(2);
    // The page gives way to live only if the user is still on the one that start-up has chosen.
    expect(getPage()).toBe(last);
  });

  test('is live at once, with the cameras it showed last, behind a silent web service and six silent recorders', async () => {
    const [silent, half] = await Promise.all([
      startDemo(),
      startDemo({ recorders: [...Array<RecorderName>(6).fill('northGate'), 'depot'] }),
    ]);
    await silent.hold('*');
    // Holds the log-ins of the six recorders. The depot's recorder is stored with the log-in type
    // none, so it doesn't wait for this.
    await half.hold('login.web');
    // The key points to a recorder of the second web service, so the camera can appear although
    // the first one never answers.
    const camera = { index: 0, serverKey: 'web2/2/', item: cameraIds.mainGate, type: 1 };
    await startApplication({
      ...withServices({ url: silent.url }, { url: half.url, serverDefaults }),
      servers: { servers: [{ serverKey: 'web2/2/', enabled: true, loginType: ServerLoginTypes.none }] },
      panels: { current: { name: '1x1', size: 1, items: [camera] } },
    });
    await expect.poll(() => PanelStore.getCameras('live')).toHaveLength(1);
    expect(getPage()).toBe('live');
  });

  test('waits for the recorders where only an archive may be searched so far', async () => {
    // Set before the application starts, so that it uses the replaced timers. With
    // shouldAdvanceTime they also run on with real time, which keeps short waits working between
    // the jumps.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
    onTestFinished(() => void vi.useRealTimers());
    const slow = await startSlowDemo();
    const permissions = { archives: [{ serverKey: 'web1/2/', permissions: [Permission.search.base] }] };
    await startApplication({ ...withServices({ url: slow.url }), permissions });
    await slow.untilWaitedFor();
    vi.advanceTimersByTime(PAGE_PATIENCE);
    // Read without polling: advanceTimersByTime has already run the timers that were due, and the
    // archive alone must not have opened a page.
    expect(getPage()).toBe('splashScreen');
    await slow.release();
    await expect.poll(getPage).toBe('live');
  });

  test('is the one that there is once a web service has been silent for too long', async () => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
    onTestFinished(() => void vi.useRealTimers());
    const slow = await startSlowDemo();
    await startApplication(withServices({ url: slow.url }));
    await slow.untilWaitedFor();
    expect(getPage()).toBe('splashScreen');
    // When this time is over, start-up no longer waits for the web service. No recorder is known
    // by then, so the configuration is what there is.
    vi.advanceTimersByTime(STARTUP_PATIENCE);
    await expect.poll(getPage).toBe('configuration');
  });
});

test('the splash screen tells how far start-up is, which goes on when it is dismissed', async () => {
  const slow = await startSlowDemo();
  await startApplication(withServices({ url: slow.url, name: 'Depot' }));
  await expect.element(page.getByText('Depot - Retrieving Servers')).toBeVisible();
  // Five of seven, one of which was left out.
  await expect.element(page.getByRole('progressbar')).toHaveAttribute('aria-valuenow', '71');

  await page.getByRole('button', { name: 'Dismiss' }).click();
  expect(getPage()).toBe('configuration');
  await slow.release();
  await untilReady();
  // The recorders that arrive after the dismissal must not take the user away from the page they
  // are on.
  expect(getPage()).toBe('configuration');
});

test('nobody hears of the successor of this application whose recorders, as they tell in the end, are too old for it', async () => {
  startFakePhone();
  const slow = await startSlowDemo();
  await startApplication(withServices({ url: slow.url }));
  await slow.untilWaitedFor();
  await page.getByRole('button', { name: 'Dismiss' }).click();
  // The dismissal completes start-up while the list is still held. It is over only later, when the
  // recorders have answered, and the message must not appear even then.
  await untilComplete();
  await slow.release();
  await expect.poll(StartupStore.isOver).toBe(true);
  expect(ApplicationStore.getMessageDialogData()).toBe(null);
});

test('a web service that is unreachable is reported, and keeps nobody from the other one', async () => {
  const [gone, fine] = await Promise.all([startDemo(), startDemo()]);
  // Cut off before the application starts, so that its very first request fails.
  await gone.setOffline(true);
  await startApplication(withServices({ url: gone.url, name: 'Gone' }, { url: fine.url, name: 'Fine' }));
  await untilComplete();
  expect(getPage()).toBe('live');

  const getSnackbars = () => ApplicationStore.getState().snackbars;
  await expect
    .poll(getSnackbars)
    .toMatchObject([{ message: 'Encountered errors on startup', button: { text: 'MORE INFO' } }]);
  // Calls what the button would call, to see that it leads to the alerts.
  getSnackbars()[0]?.button?.callback();
  expect(getPage()).toBe('systemAlerts');
});

test('the log-ins of start-up are kept when it is over', async () => {
  startFakePhone();
  const demo = await startDemo({ recorders: ['northGate'], serviceLogin: 'qdm' });
  await startApplication(withServices({ url: demo.url, auth, serverDefaults }));
  await untilReady();
  const requests = await demo.requests();
  const posted = requests.filter(({ method }) => method === 'POST').map(({ path }) => path);
  // Each log-in is made once, the web service's before the recorder's. A second one would mean
  // that the first was not kept.
  expect(posted).toEqual(['auth.web', 'login.web']);
  expect(requests.filter(({ path }) => path.includes('logout'))).toEqual([]);
});

test.each(['auth.web', 'serverlist.web', 'login.web'])(
  'a pause while start-up waits for %s is no error, and leaves nobody logged out',
  async (path) => {
    startFakePhone();
    const demo = await startDemo({ recorders: ['northGate'], serviceLogin: 'qdm' });
    await demo.hold(path);
    await startApplication(withServices({ url: demo.url, auth, serverDefaults }));
    await expect.poll(() => demo.requests(path)).not.toEqual([]);

    document.dispatchEvent(new Event('pause'));
    // The held request fails while the application is paused. The path is released before the
    // resume, so that the repeated request gets a real answer.
    await demo.cutConnections();
    await demo.release(path);
    document.dispatchEvent(new Event('resume'));

    await untilReady();
    await expect.poll(getPage).toBe('live');
    expect(SystemAlertsStore.getConfigAlerts()).toEqual([]);
    // Polled, since the page may open before the web service's log-in is restored.
    await expect.poll(() => ServiceStore.getServices()[0]?.auth.isAuthenticated()).toBe(true);
  },
);

test.each([
  { back: 'the network returns', events: ['offline', 'online'] },
  { back: 'the application is resumed', events: ['pause', 'resume'] },
])('what has failed in a start-up is tried again, and forgotten, when $back', async ({ events }) => {
  startFakePhone();
  const [cut, slow] = await Promise.all([startDemo(), startSlowDemo()]);
  await cut.answer('serverlist.web', { status: 500 });
  await startApplication(withServices({ url: cut.url, name: 'Cut' }, { url: slow.url, name: 'Slow' }));
  // Start-up is still under way here because of the slow web service, so the events below fall
  // into it.
  await slow.untilWaitedFor();
  await cut.release('serverlist.web');

  // The events are dispatched on the document and have to bubble to reach listeners on the window,
  // such as the one for 'online' in reconnectWhenNeeded.
  for (const type of events) document.dispatchEvent(new Event(type, { bubbles: true }));
  await slow.release();
  await untilReady(2);
  // The failure was recorded in the same start-up and has to be gone after the second try
  // succeeds.
  expect(SystemAlertsStore.getConfigAlerts()).toEqual([]);
});

test('a backup that is restored in the background, or without a network, ends neither', async () => {
  const phone = startFakePhone();
  const demo = await startStillDemo();
  await startApplication();
  await untilComplete();
  phone.pause();
  ApplicationActions.setOfflineState(true);

  stateContainer.dispatch(importStorageData(withServices({ url: demo.url })));
  // Both describe the device at this moment, so the restored data must not reset them.
  expect(ApplicationStore.getState()).toMatchObject({ paused: true, isOffline: true });
  phone.resume();
  await untilReady();
});

test.each([
  { moment: 'during start-up', isStarting: true, more: { application: {} } },
  { moment: 'during start-up, with nothing about the application', isStarting: true, more: {} },
  { moment: 'later, with nothing about the application', isStarting: false, more: {} },
])('a backup that is restored $moment gets a start-up of its own', async ({ isStarting, more }) => {
  const [before, after] = await Promise.all([startSlowDemo(), startSlowDemo()]);
  await startApplication(withServices({ url: before.url, name: 'Before' }));
  await before.untilWaitedFor();
  // During start-up there is nothing to wait for, and the first web service stays held. Otherwise
  // it is released and its recorder completed before the backup is restored.
  await (isStarting || before.release().then(() => untilReady()));

  stateContainer.dispatch(importStorageData({ ...withServices({ url: after.url, name: 'After' }), ...more }));
  // Lets the answer for the replaced web service arrive late. It must neither move the new
  // start-up on nor bring that web service back, which the states at the end show.
  await before.release();
  await after.untilWaitedFor();
  expect(getPage()).toBe('splashScreen');
  // The steps are those of a start-up with one web service, 5 of 7, so nothing was carried over
  // from the one before.
  expect(StartupStore.getState()).toMatchObject({ stage: 'splashScreen', currentStep: 5, totalSteps: 7 });

  await after.release();
  await untilReady();
  expect(getPage()).toBe('live');
  expect(getStates()).toEqual([['After', 'connected']]);
});

test('on a phone nothing is asked before the agreement is accepted', async () => {
  startFakePhone();
  vi.spyOn(OemContent, 'eula', 'get').mockReturnValue('Terms');
  onTestFinished(() => void vi.restoreAllMocks());
  const demo = await startDemo();
  const { container } = await startApplication(withServices({ url: demo.url }));
  // Waits until something is drawn. Before that, an empty list of requests would prove nothing.
  await expect.poll(() => container.childElementCount).toBeGreaterThan(0);
  expect(await demo.requests('version.web')).toEqual([]);
  // The steps for the web service are not counted until the agreement is accepted.
  expect(StartupStore.getTotalSteps()).toBe(1);
  expect(getPage()).toBe('eula');

  await page.getByRole('button', { name: 'Accept and Continue' }).click();
  await expect.poll(getPage).toBe('live');
});
