/*
 * Plays the part of a receiving device against a demo site, and checks both ends: what the
 * recorders list of the device, and what the stores show of the things sent to it. `startDisplay`
 * connects, sets the name and renders the two monitors, after which each test changes state
 * through actions or has the demo push, hold or forget something. The clock is moved on by hand,
 * while `expect.poll` waits for answers that take real requests. The first group covers how the
 * device is registered and withdrawn, the second what becomes of the messages it fetches.
 */
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import type { PushedEvent, RecorderName } from '../../../../../demo/steering';
import { addService } from '../../../../../test/browser/addService';
import { calmDown, connectSite } from '../../../../../test/browser/connectedSite';
import { fakeScreen } from '../../../../../test/browser/fakePhone';
import { finger } from '../../../../../test/browser/finger';
import { serverNamed } from '../../../../../test/browser/knownRecorders';
import { nextAction } from '../../../../../test/browser/nextAction';
import { serverDefaults } from '../../../../../test/browser/operator';
import { passUntilBelieved } from '../../../../../test/browser/passUntilBelieved';
import { render } from '../../../../../test/browser/render';
import { setHidden } from '../../../../../test/browser/setHidden';
import * as KZWEB2 from '../../../api-v2';
import { urls } from '../../../api-v2/head/urls';
import ApplicationActions from '../../actions/ApplicationActions';
import { whenRegistered } from '../../actions/displayRegistrations';
import PanelActions from '../../actions/PanelActions';
import ServerActions from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
import StartupActions from '../../actions/StartupActions';
import UiStateActions from '../../actions/UiStateActions';
import VideoPushActions from '../../actions/VideoPushActions';
import ViewActions from '../../actions/ViewActions';
import { PageTypes } from '../../libs/PageTypes';
import { UxConstants } from '../../libs/UxConstants';
import ApplicationStore from '../../stores/ApplicationStore';
import PanelStore from '../../stores/PanelStore';
import ServerStore from '../../stores/ServerStore';
import StartupStore from '../../stores/StartupStore';
import TourStore from '../../stores/TourStore';
import UiStateStore from '../../stores/UiStateStore';
import VideoPushStore from '../../stores/VideoPushStore';
import ViewStore from '../../stores/ViewStore';
import { FormTypes } from '../../types/FormTypes';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import { askForNeeds } from '../../utils/askForNeeds';
import { TourManager } from '../../utils/managers/TourManager';
import { showPageLists } from '../../utils/showPageLists';
import { VideoPushMessageMonitor } from '../VideoPushMessageMonitor';
import { VideoPushRegistrationMonitor } from '../VideoPushRegistrationMonitor';

/**
 * The step by which the tests move the clock. `tellAnew` in registrations.ts waits just as long
 * before it repeats a registration, so one step makes its timer due.
 */
const { medium: INTERVAL } = UxConstants.interval;
const getPage = () => ApplicationStore.getCurrentPageInfo().pageId;
/**
 * The panel group in which pushed views and tours appear. Its cameras, layout, focus and active
 * tour are read under this key, apart from those of the group `live`.
 */
const id = 'videoPush';
/**
 * The depot's number in the demo site. The same number stands as `server` in the pushed views, and
 * as the key of the depot's entry in `names`.
 */
const DEPOT = 2;

/** A device that is connected to the depot, and is a display there under the name "Wall" unless told otherwise. */
async function startDisplay({
  isReceiving = true,
  useCredentials = false,
  serviceLogin = 'none' as 'none' | 'qdm',
  recorders = [useCredentials ? 'northGate' : 'depot'] as readonly RecorderName[],
} = {}) {
  const site = await connectSite({ recorders, serviceLogin }, { useCredentials });
  onTestFinished(askForNeeds());
  // Name and receiving are set before the monitors are there, so that the first wish built from
  // the store already says "Wall". Startup has to be complete as well: until then `checkMessages`
  // returns at once.
  VideoPushActions.setName('Wall');
  VideoPushActions.setReceivingEnabled(isReceiving);
  StartupActions.completeStartup();
  render(
    <>
      <VideoPushRegistrationMonitor />
      <VideoPushMessageMonitor />
    </>,
  );
  /** The name under which each recorder lists this device. */
  const getNames = async () =>
    (await site.demo.displays())
      .filter(({ guid }) => guid === VideoPushStore.getGuid())
      .flatMap(({ names }) => Object.values(names));
  // Tests start from a device that is already listed, or a late first registration could pass for
  // the effect of what they do. With two recorders this waits for two names, "Wall" and "Wall". A
  // device that doesn't receive is not registered at this point, so there is nothing to wait for.
  if (isReceiving) await expect.poll(getNames).toEqual(recorders.map(() => 'Wall'));
  return { ...site, getNames };
}

describe('a display', () => {
  test.each<{ when: string; leave: () => void; comeBack?: () => void }>([
    {
      when: 'while the application is paused',
      // `true` stands for paused. `getWish` then finds the device not awake and leaves `listedOn`
      // empty, though the recorders are still connected and can be told.
      leave: () => ApplicationActions.setRunState(true),
      comeBack: () => ApplicationActions.setRunState(false),
    },
    {
      when: 'once receiving is off',
      // This empties `listedOn` by the other half of the same condition in `getWish`: the device
      // is awake, but doesn't want to receive.
      leave: () => VideoPushActions.setReceivingEnabled(false),
      comeBack: () => VideoPushActions.setReceivingEnabled(true),
    },
    { when: 'once its recorder is off', leave: () => ServerStore.getServers().forEach(switchOff) },
    { when: 'after a reset', leave: () => ApplicationActions.resetAllData() },
  ])('is found by nobody $when', async ({ leave, comeBack }) => {
    const { demo, getNames } = await startDisplay();
    // The GUID is noted before leaving. `getNames` goes by the one that the store holds at the
    // time, and after a reset that need not be the one the recorder knows.
    const [{ guid } = { guid: '' }] = await demo.displays();
    const getLastNames = async () =>
      (await demo.displays()).filter((display) => display.guid === guid).map(({ names }) => names[2]);
    leave();
    // A withdrawn display keeps its entry, but with an empty name. An empty list would be wrong
    // here: it would mean that the recorder had lost the device rather than been told.
    await expect.poll(getLastNames).toEqual(['']);
    comeBack?.();
    if (comeBack) await expect.poll(getNames).toEqual(['Wall']);
  });

  test('is known as a tablet also where the phone says late what it is', async () => {
    fakeScreen(1024, 768);
    const { demo, phone } = await startDisplay();
    const { device } = phone.shell;
    const getPanels = async () => (await demo.displays()).at(-1)?.maxPanels;
    // The order matters: the phone has to be silent about its device before the web service
    // forgets the display and the new name causes another registration. That one then carries the
    // 9 panels of a device not known as a tablet.
    phone.shell.device = undefined;
    await demo.forgetClients();
    VideoPushActions.setName('Desk');
    await expect.poll(getPanels).toBe(9);
    phone.shell.device = device;
    // Nothing in a store changes when `device` comes back, so `followStores` has no reason to run.
    // It takes the next check for messages, which calls `checkRegistrations` first, to build a new
    // wish and find 16 panels instead of 9.
    vi.advanceTimersByTime(INTERVAL);
    await expect.poll(getPanels).toBe(16);
  });

  test('is withdrawn before a pause ends the log-in to the web service', async () => {
    // `getWish` leaves out a web service that lacks its external log-in. Once the log-in was gone,
    // a withdrawal would find no recorder in `connected`, so it has to come first.
    const { getNames } = await startDisplay({ serviceLogin: 'qdm' });
    ApplicationActions.setRunState(true);
    await expect.poll(getNames).toEqual(['']);
  });

  test('is withdrawn before its log-in ends', async () => {
    const { demo } = await startDisplay({ useCredentials: true });
    // Drops the requests of the log-in and the first registration, so that the paths compared
    // below come from switching off.
    await demo.forgetRequests();
    ServerStore.getServers().forEach(switchOff);
    const getPaths = async () => (await demo.requests()).map(({ path }) => path);
    // The log-out is the later of the two requests, so once it is there, the order can be judged.
    // Checking sooner might see the withdrawal alone.
    await expect.poll(getPaths).toContain('logout.web');
    // The pattern ends at `.web`, so registrations count but looks for messages, whose paths go on
    // with a slash, do not. Exactly one withdrawal must be left, followed by the log-out.
    expect((await getPaths()).filter((path) => /(videopush|logout)\.web$/.test(path))).toEqual([
      'videopush.web',
      'logout.web',
    ]);
  });

  test('is still found when one of two entries for its web service is deleted', async () => {
    const { demo, service, getNames } = await startDisplay();
    // A second entry with the same address. Both have one service key and so share one
    // registration, which is why the farewell of one also withdraws the device for the other.
    addService(demo.url, { serverDefaults: { ...serverDefaults, useCredentials: false } });
    await demo.forgetRequests();
    // Waits until the web service has heard of the device again because of the new entry, and then
    // for calm. A registration still under way could otherwise cover up the withdrawal that the
    // deletion causes.
    await expect.poll(() => demo.requests('videopush.web')).not.toHaveLength(0);
    await calmDown();
    ServiceActions.deleteService(service);
    // The empty name must be seen before the clock moves. At this point `isListedTwice` has found
    // the same MAC address behind the other entry and `tellAnew` has set its timer; the next step
    // lets it run out and repeats the registration.
    await expect.poll(getNames).toEqual(['']);
    vi.advanceTimersByTime(INTERVAL);
    await expect.poll(getNames).toEqual(['Wall']);
  });

  test('is told of one thing after the other, and only of the latest', async () => {
    const { demo, getNames } = await startDisplay();
    await demo.forgetRequests();
    // Holds back the answer to the first registration, so that the other names arrive while it is
    // still open.
    await demo.hold({ path: 'videopush.web', method: 'POST' });
    for (const name of ['One', 'Two', 'Three', 'Four']) {
      VideoPushActions.setName(name);
      // Lets a microtask pass after each name, so that the changes are not made in one go and
      // "One" can be sent before "Two" is set.
      await new Promise((resolve) => queueMicrotask(() => resolve(undefined)));
    }
    await expect.poll(() => demo.requests('videopush.web')).toHaveLength(1);
    await demo.release({ path: 'videopush.web', method: 'POST' });
    await expect.poll(getNames).toEqual(['Four']);
    const sent = (await demo.requests('videopush.web')).map(({ form }) => Object.fromEntries(form).name);
    // "Two" and "Three" are skipped: while "One" was unanswered they were replaced, and what is
    // sent next is the state at that time, which is "Four".
    expect(sent).toEqual(['One', 'Four']);
  });

  test('is registered again after a failure, and when the web service has forgotten it', async () => {
    const { demo, getNames } = await startDisplay();
    await demo.answer({ path: 'videopush.web', method: 'POST' }, { status: 500 });
    VideoPushActions.setName('Door');
    // More than one request means that the failed one has been tried again. Only then may the
    // failure end, or the test would pass without a second attempt.
    await expect.poll(async () => (await demo.requests('videopush.web')).length).toBeGreaterThan(1);
    await demo.release({ path: 'videopush.web', method: 'POST' });
    await expect.poll(getNames).toEqual(['Door']);

    await demo.forgetClients();
    // The next look for messages is refused, since the web service no longer knows the device.
    // `checkMessages` answers a refusal with `registerAnew`, which brings the name back; without
    // that the list would stay empty.
    vi.advanceTimersByTime(INTERVAL);
    await expect.poll(getNames).toEqual(['Door']);
  });

  test('is registered again on all recorders after a restart, which shows only where there is a log-in', async () => {
    const { demo, getNames } = await startDisplay({ recorders: ['depot', 'oldMill'] });
    // Both recorders lose the display, but just the mill is logged in to again below. That the
    // depot lists it too shows that one log-in is enough to have it told to both.
    await demo.forgetClients();
    const mill = ServerStore.getServers().find(({ name }) => name === 'Old Mill');
    if (!mill) throw new Error('There is no mill.');
    ServerActions.performLogin(mill, ServerLoginTypes.auto);
    await expect.poll(getNames).toEqual(['Wall', 'Wall']);
  });

  test('is there again after another window of the browser has closed, and has withdrawn it', async () => {
    const { service, getNames } = await startDisplay();
    const { mobile } = KZWEB2.VideoPushApplications;
    // Does what a closing window would do: it sends an empty name, no capabilities and no panels
    // for the same display. As this goes past the registration of this window, that one has no way
    // to notice.
    service.videoPush.updateClient(() => undefined, ServerStore.getServers(), '', [], 0, mobile);
    await expect.poll(getNames).toEqual(['']);
    // A channel doesn't hear its own messages, but another object of the same name does, even
    // within one page. So this one can stand for the other window.
    const otherWindow = new BroadcastChannel('displayWithdrawn');
    onTestFinished(() => otherWindow.close());
    otherWindow.postMessage('');
    // The message arrives some time after it is posted, and `tellAnew` sets its timer only then. A
    // single step of the clock might come too early, so each poll takes another one.
    const passTime = () => {
      vi.advanceTimersByTime(INTERVAL);
      return getNames();
    };
    await expect.poll(passTime).toEqual(['Wall']);
  });

  test('that only sends is known without a name, from its first message on', async () => {
    const { demo, service, getNames } = await startDisplay({ isReceiving: false });
    // Registrations are made by themselves only while receiving is on. For a device that just
    // sends, the checks during these two intervals find none to go through, and nothing is sent.
    vi.advanceTimersByTime(2 * INTERVAL);
    expect(await demo.requests('videopush.web')).toEqual([]);
    // The first round has to register the device; the second finds it known and goes on without
    // another request, hence the single one counted below.
    for (let count = 0; count < 2; count += 1) {
      await new Promise<void>((resolve) => whenRegistered(service, resolve));
      expect(await getNames()).toEqual(['']);
    }
    expect(await demo.requests('videopush.web')).toHaveLength(1);
  });
});

/** A view of the depot's front door and aisle, in the first and the third of four panels. */
const view = {
  layout: 4,
  items: [
    { slot: 0, id: 257, server: 2, type: 1 },
    { slot: 2, id: 769, server: '2', type: 1 },
  ],
};
/**
 * The content is of unknown type on purpose, so that tests can also send things that are no view.
 * Type 1 is a view here, type 2 a tour, and type 0 a list of orders.
 */
const pushedView = (content: unknown = view, sender = 'Gate'): PushedEvent => ({ type: 1, sender, content });
/**
 * The root comes first, with its empty name, which `lookForPushedTour` filters out. "Night Round"
 * in "Nights" is thus looked up as "Nights", a line break and "Night Round".
 */
const pushedTour = (name: string, ...folders: string[]): PushedEvent => ({
  type: 2,
  sender: '',
  content: { name, folders: ['', ...folders] },
});

describe('what others send', () => {
  /** Has others send all of this at once, and waits until it has been fetched. */
  async function receive(...events: PushedEvent[]) {
    const site = await startDisplay();
    const manager = new TourManager();
    onTestFinished(() => manager.cleanup());
    // Starts on a page other than that for pushed content, so that a change of page, or its
    // absence, can be seen.
    ApplicationActions.changePage(PageTypes.cameras);
    await site.demo.hold('videopush.web/*'); // or an early look would find only some of them
    for (const event of events) await site.demo.pushTo(VideoPushStore.getGuid(), event);
    await site.demo.release('videopush.web/*');
    await waitForNotice();
    return site;
  }
  /** A look for messages that falls into an earlier one is left out. */
  async function waitForNotice() {
    const lookAgain = () => {
      vi.advanceTimersByTime(INTERVAL);
      return getNotices();
    };
    await expect.poll(lookAgain).not.toEqual([]);
  }
  const getNotices = () => ApplicationStore.getState().snackbars.map(({ message }) => message);
  const getShown = () => PanelStore.getCameras(id).map(({ slot, camera }) => `${slot} ${camera.name}`);

  test('a view opens its page, in its panels, and ends what the user was doing there', async () => {
    PanelActions.setEnableDnD(true);
    const { phone } = await receive(pushedView());
    expect(getPage()).toBe(PageTypes.videoPush);
    // In `view` the second camera names its recorder by the text "2" instead of the number, and
    // must be found all the same.
    expect(getShown()).toEqual(['0 Front Door', '2 Aisle 3']);
    // The view has cameras in slots 0 and 2, which alone would need three panels. Its own layout
    // of 4 is larger, and `getPushedLayout` takes the larger number.
    expect(PanelStore.getLayout(id)).toHaveLength(4);
    expect(PanelStore.enableDnD()).toBe(false);
    expect(getNotices()).toEqual(['Received view from Gate.']);
    expect(phone.vibrations).toHaveLength(1);
  });

  test.each<{ whom: string; begin: () => unknown; end: () => unknown }>([
    {
      whom: 'a finger, such as that of somebody who talks',
      begin: () => finger.down({ x: 5, y: 5 }),
      end: () => finger.up(),
    },
    {
      whom: 'a form that the user fills in',
      begin: () =>
        UiStateActions.setForm({ id: FormTypes.serverLoginEdit, data: { password: 'half' }, errors: {} }),
      end: () => UiStateActions.clearForm(FormTypes.serverLoginEdit),
    },
  ])('a view doesn’t take the page from under $whom', async ({ begin, end }) => {
    const { demo } = await startDisplay();
    ApplicationActions.changePage(PageTypes.cameras);
    await begin();
    await demo.pushTo(VideoPushStore.getGuid(), pushedView());
    // From here on just the looks after the push are counted. As each waits for the answer to the
    // one before, a third look proves that the first, which fetched the view, has been answered
    // and the view is being kept back.
    await demo.forgetRequests();
    const countLooks = async () => {
      vi.advanceTimersByTime(INTERVAL);
      return (await demo.requests()).filter(({ path }) => path.startsWith('videopush.web/')).length;
    };
    await expect.poll(countLooks).toBeGreaterThan(2); // each look begins after the answer to the one before
    expect([getPage(), getNotices()]).toEqual([PageTypes.cameras, []]);
    await end();
    await waitForNotice();
    expect(getPage()).toBe(PageTypes.videoPush);
  });

  test('a view stays as it was sent where a recorder has another one of its name', async () => {
    await receive(pushedView({ ...view, name: 'Everything' }));
    for (const server of ServerStore.getServers()) ViewActions.fetchViews(server);
    // Waits until the recorder's own "Everything" is in the store. Before that, nothing could have
    // replaced the pushed view, and the check below would prove nothing.
    await expect.poll(() => ViewStore.getView('Everything')).toBeDefined();
    expect(getShown()).toEqual(['0 Front Door', '2 Aisle 3']);
  });

  test('another view ends the focus on its own page, and leaves that of the live page', async () => {
    const { demo } = await receive(pushedView());
    const [door] = PanelStore.getCameras(id);
    if (!door) throw new Error('The front door is not shown.');
    // The same camera gets the focus in both groups, so that clearing it by camera instead of by
    // group would show. The second view has another sender merely to tell its notice from the
    // first.
    PanelActions.setCamera({ id: 'live', ...door });
    for (const groupId of ['live', id]) PanelActions.setFocusCamera({ groupId, ...door });
    await demo.pushTo(VideoPushStore.getGuid(), pushedView(view, 'Yard'));
    vi.advanceTimersByTime(INTERVAL);
    await expect.poll(getNotices).toContain('Received view from Yard.');
    expect(PanelStore.getFocusCamera(id)).toBe(undefined);
    expect(PanelStore.getFocusCamera('live')?.camera.name).toBe('Front Door');
  });

  test('waits only so long for a recorder that never tells its cameras', async () => {
    const { demo } = await startDisplay();
    await demo.hold({ path: 'cameralist.web' });
    // A camera list that has been asked for and not answered makes `hasAnswered` false, and with
    // it the web service incomplete in `isDue`.
    for (const server of ServerStore.getServers()) ServerActions.fetchCameras(server);
    await demo.pushTo(VideoPushStore.getGuid(), pushedView());
    await demo.forgetRequests();
    const getChecks = async () =>
      (await demo.requests()).filter(({ path }) => path.startsWith('videopush.web/'));
    // Two checks go by with counts of 1 and 2, neither above `PATIENCE`, so no request is sent.
    // The third check counts 3 and asks in spite of the silent recorder.
    vi.advanceTimersByTime(2 * INTERVAL);
    expect(await getChecks()).toEqual([]);
    vi.advanceTimersByTime(INTERVAL);
    await expect.poll(getNotices).toEqual(['Received view from Gate.']);
  });

  test('a view comes also while another recorder hangs, and has the cameras of both', async () => {
    const { demo, getNames } = await startDisplay({ recorders: ['depot', 'warehouse'] });
    // Recorder 12 is the warehouse. Its camera 771 is called "Front door", with a small d, which
    // tells it from the depot's "Front Door" in the results below.
    await demo.hold({ path: '*', recorder: 12 });
    const items = [...view.items, { slot: 1, id: 771, server: 12, type: 1 }];
    await demo.pushTo(VideoPushStore.getGuid(), pushedView({ ...view, items }));
    const lookAgain = () => {
      vi.advanceTimersByTime(INTERVAL);
      return getShown();
    };
    await expect.poll(lookAgain).toEqual(['0 Front Door', '1 Front door', '2 Aisle 3']);
    VideoPushActions.setName('Door');
    // The depot learns the new name although the warehouse hangs, and the warehouse keeps the old
    // one until it answers again. One silent recorder must not hold up the other.
    await expect.poll(getNames).toEqual(['Door', 'Wall']);
    await demo.release({ path: '*', recorder: 12 });
    await expect.poll(getNames).toEqual(['Door', 'Door']);
  });

  test('a view has the cameras of all entries for its web service, whichever of them gets it', async () => {
    const { demo, service } = await startDisplay({ recorders: ['depot', 'warehouse'] });
    addService(demo.url, { serverDefaults: { ...serverDefaults, useCredentials: false } });
    // Two entries with two recorders each make four.
    await expect.poll(StartupStore.getCompletedServers).toHaveLength(4);
    for (const server of ServerStore.getServers()) {
      // Leaves each entry one recorder: the first loses the warehouse and keeps the depot, while
      // for the second it is the other way round. Whichever entry fetches the view,
      // `getKnownRecorders` has to add the recorder that is in use for the other.
      if ((server.service === service) === (server.name === 'Warehouse')) switchOff(server);
    }
    const items = [...view.items, { slot: 1, id: 771, server: 12, type: 1 }];
    await demo.pushTo(VideoPushStore.getGuid(), pushedView({ ...view, items }));
    await waitForNotice();
    expect(getShown()).toEqual(['0 Front Door', '1 Front door', '2 Aisle 3']);
  });

  test('a view keeps the cameras of a recorder whose log-in has failed for now', async () => {
    const { demo } = await startDisplay({ recorders: ['depot', 'warehouse'] });
    // The warehouse is no longer connected but still enabled. `getKnownRecorders` goes by the
    // latter, so the camera keeps its place in the view.
    ServerActions.performLoginError(serverNamed('Warehouse'), ServerLoginTypes.none);
    const items = [{ slot: 1, id: 771, server: 12, type: 1 }];
    await demo.pushTo(VideoPushStore.getGuid(), pushedView({ ...view, items }));
    const lookAgain = () => {
      vi.advanceTimersByTime(INTERVAL);
      return getNotices();
    };
    await expect.poll(lookAgain).toEqual(['Received view from Gate.']);
    expect(getShown()).toEqual(['1 Front door']);
  });

  test('a tab that nobody sees leaves them to the others of its browser, and looks at once when it is seen', async () => {
    const { demo, service } = await startDisplay();
    const looks = vi.spyOn(service.videoPush, 'checkMessages');
    setHidden(true);
    await import('./checkMessages'); // or a look that has begun would wait for it
    await demo.displays();
    // Looks that began before the tab was hidden are forgotten here, after a round trip has given
    // them time to end.
    looks.mockClear();
    await demo.pushTo(VideoPushStore.getGuid(), pushedView());
    // The round trip after each step gives a look the time to begin, so that ten quiet intervals
    // really mean that none was made.
    for (let look = 0; look < 10; look += 1) {
      vi.advanceTimersByTime(INTERVAL);
      await demo.displays();
    }
    expect(looks).not.toHaveBeenCalled();
    setHidden(false);
    await expect.poll(getNotices).toEqual(['Received view from Gate.']);
  });

  test('of many messages the last that can be shown stays, and three make themselves felt', async () => {
    // These range from no object at all to well-formed views whose camera or recorder doesn't
    // exist here. None may throw, or the messages around it would be lost.
    const strange = [
      null,
      'text',
      { layout: 1e9, items: null },
      { layout: -1, items: [{ slot: 1e12, id: {}, server: '__proto__', type: 'x' }] },
      { ...view, items: [{ slot: 0, id: 4711, server: 2, type: 1 }] },
      { ...view, items: [{ slot: 0, id: 257, server: 99, type: 1 }] },
    ];
    const { phone } = await receive(
      pushedTour('Quick Look'),
      pushedView(),
      { type: 99, sender: 'Gate', content: view },
      ...strange.map((content) => pushedView(content, '<b>Gate</b>')),
    );
    // The view came after the tour and before everything that can't be shown, so it is the last
    // that counts: the tour has ended, and the failures behind it leave the page as it is.
    expect(getShown()).toEqual(['0 Front Door', '2 Aisle 3']);
    expect(TourStore.getActiveTourId(id)).toBe(undefined);
    // Six views fail but three notices remain, and the sender's name appears in them as plain
    // text, angle brackets included.
    expect(getNotices()).toEqual(Array(3).fill('The view from <b>Gate</b> could not be shown.'));
    expect(phone.vibrations).toHaveLength(3);
  });

  // `plays` is the path under which the tour runs here, or undefined if it must not. A tour sent
  // with folders has to match all of them, so "Site" before "Nights" finds nothing. One sent
  // without folders is searched for by name, and taken if a single tour has it.
  test.each([
    { of: 'this device', sent: pushedTour('Night Round', 'Nights'), plays: 'Nights\nNight Round' },
    {
      of: 'another folder of that name',
      sent: pushedTour('Night Round', 'Site', 'Nights'),
      plays: undefined,
    },
    {
      of: 'a sender that has it in no folder',
      sent: pushedTour('Night Round'),
      plays: 'Nights\nNight Round',
    },
    { of: 'nobody', sent: pushedTour('Day Round', 'Nights'), plays: undefined },
  ])('a tour of $of', async ({ sent, plays }) => {
    await receive(sent);
    expect(TourStore.getActiveTourId(id)).toBe(plays);
    expect(getPage()).toBe(plays ? PageTypes.videoPush : PageTypes.cameras);
    expect(getNotices()).toEqual([plays ? 'Received tour.' : 'A received tour could not be shown.']);
    if (plays) await expect.poll(getShown).not.toEqual([]);
  });

  test('a tour shows the views that have been renamed since it was listed', async () => {
    const { demo } = await startDisplay();
    const manager = new TourManager();
    onTestFinished(() => manager.cleanup());
    onTestFinished(showPageLists());
    await demo.changeItem(DEPOT, 'views', 'Hall', { name: 'Great Hall' });
    for (const name of ['Gates and Yard', 'Office']) await demo.deleteItem(DEPOT, 'views', name);
    // After this the tour has one step, which names the view as it is called now. With two other
    // views deleted as well, the list of views differs in more than the name.
    const steps = [{ view: 'Inside\nGreat Hall', seconds: 60 }];
    await demo.changeItem(DEPOT, 'tours', 'Night Round', { steps });
    const [server] = ServerStore.getServers();
    await passUntilBelieved(async () => {
      // The wait for the action is set up before the fetch, so that its success can't go by
      // unnoticed.
      const listed = nextAction(ViewActions.fetchViewsSuccess);
      if (server) ViewActions.fetchViews(server);
      await listed;
    });
    expect(ViewStore.getView('Inside\nHall')).toBe(undefined);
    await demo.pushTo(VideoPushStore.getGuid(), pushedTour('Night Round', 'Nights'));
    await demo.forgetRequests();
    await waitForNotice();
    const getShownView = () => PanelStore.getState().groups[id]?.view?.view.name;
    await expect.poll(getShownView).toBe('Great Hall');
    // The tour in the store is from before the change, so its list has to be fetched anew, and
    // once is enough.
    expect(await demo.requests(urls.tours)).toHaveLength(1);
  });

  test('a tour that was made since is looked for, and what comes after it waits for its turn', async () => {
    const { demo } = await startDisplay();
    // This tour is made after the lists were fetched, so the store doesn't have it.
    // `lookForPushedTour` then has to ask for the tours again before it can tell whether there is
    // one.
    await demo.addItem(DEPOT, 'tours', 'Yesterday');
    vi.advanceTimersByTime(INTERVAL);
    await demo.hold(urls.tours);
    const isAsked = async () => {
      vi.advanceTimersByTime(INTERVAL);
      return (await demo.requests(urls.tours)).length > 0;
    };
    await demo.forgetRequests();
    await demo.pushTo(VideoPushStore.getGuid(), pushedTour('Yesterday', 'Nights'));
    await expect.poll(isAsked).toBe(true);
    await demo.pushTo(VideoPushStore.getGuid(), pushedView());
    vi.advanceTimersByTime(INTERVAL);
    // The view could be shown at once, but the tour before it is still being looked for.
    // Overtaking it would leave the tour on the page in the end, although the view was sent last.
    expect(getNotices()).toEqual([]);
    await demo.release(urls.tours);
    const getLater = () => {
      vi.advanceTimersByTime(INTERVAL);
      return getNotices();
    };
    await expect.poll(getLater).toEqual(['Received tour.', 'Received view from Gate.']);
    expect(getShown()).toEqual(['0 Front Door', '2 Aisle 3']);
  });

  test.each([
    { orders: [2], isFull: false },
    { orders: [0, 1, 2], isFull: true },
  ])('the orders $orders change no page', async ({ orders, isFull }) => {
    // `receive` returns only after a notice. The empty view behind the orders brings one, since it
    // can't be shown, and for that same reason doesn't change the page.
    await receive({ type: 0, sender: 'Gate', content: orders }, pushedView({}));
    expect(UiStateStore.getFullScreen()).toBe(isFull);
    expect(getPage()).toBe(PageTypes.cameras);
  });
});

/**
 * Passes on the server alone; `forEach` would also hand over the index and the list. It may stand
 * below the tests because they call it later, when the module has been read to its end.
 */
const switchOff = (server: KZWEB2.Server) => ServerActions.disableServer(server);
