/*
 * Plays whole situations of event monitoring against the stores, with a running EventDisplay and
 * TourManager, and looks at what the live page then shows, plays and counts as read. A test
 * connects recorders, starts a profile with run, raises events by the guid of their link, and lets
 * fake time go by with pass. Actions change the stores, EventDisplay and TourManager follow them,
 * and the tests read the outcome back through getLiveCameras, getReceived and the stores. Since
 * nothing follows an action before timers and promises have had their turn, a pass belongs between
 * an act and most looks at its result. The stores are shared by the whole run, so beforeEach
 * forgets the run before and starts on the live page with the EULA accepted.
 */
import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { addService } from '../../../../../test/browser/addService';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { forgetRun } from '../../../../../test/browser/forgetRun';
import { connectRecorder, listRecorder } from '../../../../../test/browser/knownRecorders';
import { playLive } from '../../../../../test/browser/playLive';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import HostDeviceActions from '../../actions/HostDeviceActions';
import PanelActions from '../../actions/PanelActions';
import ServerActions from '../../actions/ServerActions';
import StartupActions from '../../actions/StartupActions';
import TourActions from '../../actions/TourActions';
import ViewActions from '../../actions/ViewActions';
import { PageTypes } from '../../libs/PageTypes';
import { LayoutTypes, ScrollViewLayoutType } from '../../libs/video/LayoutTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import CameraStore from '../../stores/CameraStore';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import HistoryStore from '../../stores/HistoryStore';
import PanelStore from '../../stores/PanelStore';
import ServerStore from '../../stores/ServerStore';
import TourStore from '../../stores/TourStore';
import ViewStore from '../../stores/ViewStore';
import type { PermissionFlag } from '../../types/Permission';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import { getServerKey } from '../../types/StoreUtils';
import { TourManager } from '../managers/TourManager';
import { restoreOwnView } from '../restoreOwnView';
import { showCameraOnLive, showGroupOnLive, showOnLive, showViewOnLive } from '../showOnLive';
import { EventDisplay } from './EventDisplay';

const { VideoMotion, Default } = KZWEB2.EventMonitorLinkSourceTypes;
/**
 * The permission for cameras goes by the name watch here. What a neighbour is granted decides what
 * can still be expected of it: one with eventMonitor that has listed no profiles keeps an event
 * with an unknown target unread, and one with views keeps a missing view from counting as gone.
 */
const { base, cameras: watch, eventMonitor, views } = KZWEB2.userPermissions.livePermissions;
const { None, Video, View, Tour, Audio, Sound, Log } = KZWEB2.EventMonitorLinkTargetTypes;

beforeEach(() => {
  forgetRun();
  HostDeviceActions.audioPlaybackSupported(true);
  ApplicationActions.setAcceptedEula(true);
  ApplicationActions.changePage(PageTypes.live);
  // The fake clock has to be in place before EventDisplay and TourManager are created, so that
  // their timers run on it. Promises are not faked, which is why pass gives them turns of their
  // own.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance', 'Date'] });
  // As on a device, no two looks at the clock tell the same time.
  const stopped = performance.now.bind(performance);
  // Each look adds a millionth of a millisecond, so even a thousand looks move the clock by no
  // more than 0.001 ms and upset no timeout. The bound function is taken before the spy is set, as
  // the mock would otherwise call itself without end.
  let looks = 0;
  vi.spyOn(performance, 'now').mockImplementation(() => stopped() + ++looks / 1e6);
  const [display, tours] = [new EventDisplay(), new TourManager()];
  // Both are stopped before the timers are counted, so a timer that either leaves behind fails
  // whichever test has just run. Real timers come back last, since counting needs the fake ones.
  onTestFinished(() => {
    display.stop();
    tours.cleanup();
    expect(vi.getTimerCount()).toBe(0);
    vi.useRealTimers();
  });
});

/** Lets everything follow what has just happened, for so many milliseconds. Whatever camera comes has its picture at once. */
async function pass(milliseconds = 600, hasPictures = true) {
  // The two rounds of 0 settle what has just happened before time moves, and the last one runs
  // what came due at the end. The clock moves by exactly the given time. Pictures come after a
  // round, not within it: an event that takes the page in the middle of a long part has its
  // picture only at the end of that part. Tests therefore often split a wait in two where an event
  // has to be seen.
  for (const part of [0, 0, milliseconds, 0]) {
    vi.advanceTimersByTime(part);
    // Each await lets one link of a promise chain run, so a chain of up to ten is finished within
    // a round.
    for (let turn = 0; turn < 10; turn++) await Promise.resolve();
    if (hasPictures) playLive();
  }
}

/**
 * The timeout is in seconds, and without one an event has no end of its own. A lower priority
 * number is more important: 1 goes before 5. Without a source, the link is one for video motion.
 */
type Link = { target: number; value?: string; source?: number; priority?: number; timeout?: number };

/** Gives a recorder the views "A" and "B", which has sound, and the tour "Round". The returned function lists them. */
function createArrangements(server: KZWEB2.Server): () => void {
  const root = new KZWEB2.ViewFolder(0, '', 0);
  // Slots count from the index of the view, so "A" has the cameras 0 and 1, and "B" has 1 and 2.
  // Camera 1 is in both, which is why expectations name both cameras of a view.
  const views = ['A', 'B'].map((name, index) => {
    const items = [0, 1].map((slot) => new KZWEB2.ViewSlotItem(index + slot, server, KZWEB2.Camera, slot));
    const sound = new KZWEB2.ViewSlotItem('1', server, KZWEB2.AudioDevice);
    return new KZWEB2.View(name, root, name === 'B' ? [...items, sound] : items, 2);
  });
  // The tour names its steps by view, 10 seconds each. "A" comes first and is silent, so a test
  // that wants the sound of the tour has to move on to "B".
  const steps = ['A', 'B'].map((view, index) => new KZWEB2.TourItem(index, 10, view));
  const tourRoot = new KZWEB2.TourFolder('0', '', '0');
  // Views and tour are built once and listed anew at every call, so a recorder that comes back
  // lists what it had before.
  return () => {
    ViewActions.fetchViewsSuccess(server, views, [root]);
    TourActions.fetchToursSuccess(server, [new KZWEB2.Tour('Round', tourRoot, steps)], [tourRoot]);
  };
}

/** A recorder with the cameras 0 to 5, the views "A" and "B", which has sound, the tour "Round" and some profiles. */
function connect(profiles: Readonly<Record<string, Readonly<Record<string, Link>>>>, keepsList = true) {
  const recorder = connectRecorder();
  const { server } = recorder;
  const listArrangements = createArrangements(server);
  // The cameras are taken from the store while the recorder is connected, so that listAll can list
  // them again after a log-out.
  const cameras = CameraStore.getSourceCameras(server);
  const listAll = () => {
    ServerActions.fetchCamerasSuccess(server, cameras);
    ServerActions.fetchAudioDevicesSuccess(server, [recorder.audioDevice]);
    listArrangements();
    // The profiles in listed are declared further down. This works because listAll is first called
    // after they have been assigned; an earlier call would throw.
    EventMonitoringActions.fetchProfilesSuccess(server, listed);
  };
  const listed = Object.entries(profiles).map(([name, links]) => {
    const profile = new KZWEB2.EventMonitorProfile(server.service, name, 0, '', keepsList, true);
    // The keys of the given object become the guids of the links, and these are the names that
    // raise and open take.
    profile.events = Object.entries(links).map(
      ([guid, { target, value = '', source, priority, timeout }]) => {
        const from = new KZWEB2.EventMonitorLinkSource(server.sessionId, '5', source ?? VideoMotion);
        const to = new KZWEB2.EventMonitorLinkTarget(server.sessionId, value, target);
        return new KZWEB2.EventMonitorLink(server.service, profile, guid, from, to, priority, false, timeout);
      },
    );
    return profile;
  });
  listAll();
  StartupActions.completeStartup();
  const run = (name: string) => {
    const profile = EventMonitoringStore.getProfile(name);
    // A name that no profile has changes nothing and raises no error, so a misspelt one shows up
    // only in what the test expects later.
    if (profile) EventMonitoringActions.setActiveProfile(profile);
  };
  return { ...recorder, listAll, run };
}

/** Another recorder of the same web service, which has yet to list what it allows to see. */
function connectNeighbour(
  { service }: Pick<KZWEB2.Server, 'service'>,
  flags: readonly PermissionFlag[],
  id = '2',
): KZWEB2.Server {
  const { server } = listRecorder(service, id);
  // The permissions are set before the log-in, so they hold from the moment the recorder counts as
  // logged in. It lists neither views nor profiles here: until a test does that, what it has is
  // unknown rather than missing.
  server.setUserGroup(new KZWEB2.UserGroup('', 0, new KZWEB2.UserGroupPermissions([...flags])));
  ServerActions.enableServer(server);
  ServerActions.performLoginSuccess(server, ServerLoginTypes.none);
  return server;
}

/** Has a recorder list the view "Yard", which shows a camera of some recorder. */
function listYard(lister: KZWEB2.Server, owner: KZWEB2.Server, camera: number): void {
  const root = new KZWEB2.ViewFolder(0, '', 0);
  // The view belongs to the one recorder and its camera to another, so the view can come and go
  // while the camera stays within reach.
  const items = [new KZWEB2.ViewSlotItem(camera, owner, KZWEB2.Camera, 0)];
  ViewActions.fetchViewsSuccess(lister, [new KZWEB2.View('Yard', root, items, 1)], [root]);
}

const raise = (...guids: readonly string[]) => receive(guids);

/** @param from when they can have happened at the earliest */
function receive(guids: readonly string[], from = new Date()) {
  // Links are looked up in the active profile alone. Without one, or with a guid that it lacks,
  // nothing is received, which lets the last test raise "camera" and "camera2" together whichever
  // profile runs.
  const { events = [] } = EventMonitoringStore.getActiveProfile() ?? {};
  // The order of the guids is kept, and one that is named twice gives two events, as for two
  // sirens at once.
  const raised = guids.flatMap((guid) => events.filter((link) => link.guid === guid));
  // The earliest possible time goes along with the time of receipt. With a from in the past, the
  // event may have happened before something the user has opened since, and then it has to wait
  // behind that.
  EventMonitoringActions.addReceivedEvents({
    events: raised.map((link) => new KZWEB2.EventMonitorLinkEvent(link, '5')),
    from,
    time: new Date(),
  });
}

const getLiveCameras = () => PanelStore.getCameras('live').map(({ camera }) => camera.name);
/**
 * Gives the list in order of receipt, by guid, with "(new)" behind what still counts as unread.
 */
const getReceived = () =>
  EventMonitoringStore.getReceivedEvents().map(
    ({ event, acknowledged }) => `${event.eventLink?.guid}${acknowledged ? '' : ' (new)'}`,
  );

test('the most important event takes the page for its time, and then the one that has waited', async () => {
  const { camera, run } = connect({
    Night: {
      low: { target: Video, value: '1', priority: 5, timeout: 30 },
      high: { target: Video, value: '2', priority: 1, timeout: 10 },
      view: { target: View, value: 'B', priority: 5 },
      gone: { target: Video, value: '99' },
    },
  });
  // Camera 4 is the user's own view here and in many tests below. Seeing it again means that the
  // event has left the page and the own view is back.
  PanelActions.setCamera({ id: 'live', camera: camera(4), slot: 0 });
  // Reads the history of used cameras, views and tours. It is compared at the end, because what an
  // event shows must not count as something the user has chosen.
  const getUses = () => ['camera', 'view', 'tour'].map((kind) => HistoryStore.toStorageData()[kind]);
  const uses = getUses();
  run('Night');
  await pass();
  expect(getLiveCameras()).toEqual(['Camera 4']);

  raise('low', 'high');
  await pass();
  expect([getLiveCameras(), getReceived()]).toEqual([['Camera 2'], ['low (new)', 'high (new)']]);
  // At 600 ms the picture was there and the event still unread; after 2.1 seconds in all it counts
  // as read. The less important one, which nobody has seen, stays new.
  await pass(1500);
  expect(getReceived()).toEqual(['low (new)', 'high']);
  // Camera 99 does not exist. Such an event says so in a message, stays unread and takes the page
  // from nobody.
  raise('gone');
  await pass();
  expect([getLiveCameras(), getReceived()]).toEqual([['Camera 2'], ['low (new)', 'high', 'gone (new)']]);
  expect(ApplicationStore.getActiveSnackbar()?.message).toMatch(/does not exist/);

  // By now 11.7 seconds have gone by, so the 10 of "high" are up. As a read event it leaves the
  // list, and "low" has the page. The second pass gives it the time to be read.
  await pass(9000);
  await pass(1500);
  expect([getLiveCameras(), getReceived()]).toEqual([['Camera 1'], ['low', 'gone (new)']]);
  // That makes 33.2 seconds since "low" was received, beyond its 30. Its time has run since it
  // came, also while it waited behind "high"; counted from its first picture it would still be on.
  await pass(20_000);
  expect(getLiveCameras()).toEqual(['Camera 4']);
  raise('view');
  await pass();
  expect(getLiveCameras()).toEqual(['Camera 1', 'Camera 2']);
  // An event for a view without a timeout would stay, so its removal from the list is what ends it
  // here.
  EventMonitoringActions.deleteReceivedEvents(
    EventMonitoringStore.getReceivedEvents().map(({ event }) => event),
  );
  await pass();
  expect(getLiveCameras()).toEqual(['Camera 4']);
  expect(getUses()).toEqual(uses);
});

describe('nothing changes the live page while nobody sees it, and nothing counts as read', () => {
  const hide = (isHidden: boolean) => {
    // The property on the document itself hides the one it inherits. It has to be configurable, or
    // afterEach could not delete it and the following tests would go on in a hidden page.
    Object.defineProperty(document, 'hidden', { configurable: true, value: isHidden });
    document.dispatchEvent(new Event('visibilitychange'));
  };
  afterEach(() => void Reflect.deleteProperty(document, 'hidden'));

  test.each([
    {
      where: 'on another page',
      leave: () => ApplicationActions.changePage(PageTypes.liveFocusPtzPresets),
      comeBack: () => ApplicationActions.changePage(PageTypes.live),
    },
    { where: 'in another tab', leave: () => hide(true), comeBack: () => hide(false) },
    {
      where: 'after video has stopped for inactivity',
      leave: () => PanelActions.holdPlayback(true),
      comeBack: () => PanelActions.holdPlayback(false),
    },
  ])('$where', async ({ leave, comeBack }) => {
    const { camera, run } = connect({
      Night: {
        low: { target: Video, value: '1', priority: 5 },
        high: { target: Video, value: '2', priority: 1, timeout: 10 },
        short: { target: Video, value: '3', priority: 1, timeout: 2 },
        siren: { target: Sound },
      },
    });
    PanelActions.setCamera({ id: 'live', camera: camera(4), slot: 0 });
    run('Night');
    await pass();
    leave();
    for (const guid of ['low', 'high', 'short', 'siren']) {
      raise(guid);
      await pass();
    }
    // "short" came 4.2 seconds ago and had 2, yet it is still listed: time that runs out unseen
    // takes no event of a picture off the list.
    await pass(3000);
    expect([getLiveCameras(), getReceived()]).toEqual([
      ['Camera 4'],
      ['low (new)', 'high (new)', 'short (new)', 'siren (new)'],
    ]);
    comeBack();
    // One second in sight brings up the most important event whose time is still running, but is
    // too short to count as read. "short" is as important and stays away, as its time was up
    // before anybody looked.
    await pass(1000);
    leave();
    await pass(1000);
    expect([getLiveCameras(), getReceived()[1]]).toEqual([['Camera 2'], 'high (new)']);
    comeBack();
    await pass(1600);
    expect(getReceived()).toEqual(['low (new)', 'high', 'short (new)', 'siren (new)']);
    leave();
    // The time of "high" runs out while nobody looks. It leaves the list, as it has been read, but
    // its picture stays on the page until somebody is back to see the change.
    await pass(8000);
    expect([getLiveCameras(), getReceived()]).toEqual([
      ['Camera 2'],
      ['low (new)', 'short (new)', 'siren (new)'],
    ]);
    comeBack();
    await pass();
    expect(getLiveCameras()).toEqual(['Camera 1']);
  });
});

test.each([
  { hasPicture: true, isOpened: false },
  { hasPicture: false, isOpened: false },
  { hasPicture: true, isOpened: true },
])(
  'the end of an event waits for whoever zooms or steers there, and the next event doesn’t (with a picture: $hasPicture, opened: $isOpened)',
  async ({ hasPicture, isOpened }) => {
    const { camera, run } = connect({
      Night: {
        first: { target: Video, value: '1', timeout: 5 },
        next: { target: Video, value: '2', timeout: 5 },
      },
    });
    PanelActions.setCamera({ id: 'live', camera: camera(4), slot: 0 });
    run('Night');
    raise('first');
    await pass(600, hasPicture);
    // In the third case the user opens the received event from the list as well, and the zoom has
    // to hold it just the same.
    for (const { event } of isOpened ? EventMonitoringStore.getReceivedEvents() : [])
      EventMonitoringActions.setActiveProfileEvent(event);
    const focus = () => PanelActions.setFocusCamera({ groupId: 'live', camera: camera(1), slot: 0 });
    focus();
    // The event had 5 seconds and is still there after two minutes, because its camera is in
    // focus.
    await pass(120_000, hasPicture);
    expect(getLiveCameras()).toEqual(['Camera 1']);
    // A focus without a camera is none. With it goes what held the event, whose time has long been
    // up, so the own view is back at the next pass.
    PanelActions.setFocusCamera({ groupId: 'live' });
    await pass();
    expect(getLiveCameras()).toEqual(['Camera 4']);

    raise('first');
    await pass();
    focus();
    await pass(6000);
    // The time of "first" is up and the focus alone holds it. That keeps its end off, but not the
    // next event, which also takes the focus away.
    raise('next');
    await pass();
    expect([getLiveCameras(), PanelStore.getFocusCamera('live')]).toEqual([['Camera 2'], undefined]);
  },
);

/** An important event shows camera 1, and another one camera 2. */
function runHighAndLow(): void {
  // Neither link has a timeout, so what ends or replaces one of the events in these tests is never
  // its time.
  const high = { target: Video, value: '1', priority: 1 };
  connect({ Night: { high, low: { target: Video, value: '2', priority: 5 } } }).run('Night');
}

test('what an earlier run has left unread waits for the user, and takes the place of nothing that happens now', async () => {
  const { camera, server, listAll, run, audioDevice } = connect({
    Night: {
      fire: { target: Video, value: '1', priority: 1 },
      rings: { target: Audio, value: '1', priority: 1 },
      gate: { target: Video, value: '2', priority: 5, timeout: 10 },
    },
  });
  PanelActions.setCamera({ id: 'live', camera: camera(4), slot: 0 });
  run('Night');
  // On the settings page nothing is seen, so both events are still unread when they are stored.
  ApplicationActions.changePage(PageTypes.settings);
  raise('fire', 'rings');
  // Through JSON the events lose their objects, as when the application is closed. The profiles
  // are then emptied and listed again later, so the stored events have to find their links anew.
  const stored = JSON.parse(JSON.stringify(EventMonitoringStore.toStorageData()));
  EventMonitoringActions.fetchProfilesSuccess(server, []);
  EventMonitoringActions.loadStorageData(stored);
  ApplicationActions.changePage(PageTypes.live);
  listAll();
  await pass(3000);
  const look = () => [getLiveCameras(), PanelStore.getAudioInput('live'), getReceived()];
  const left = ['fire (new)', 'rings (new)'];
  expect(look()).toEqual([['Camera 4'], undefined, left]);

  // "gate" has priority 5 and the two that are left have 1. It takes the page all the same,
  // because those from an earlier run don't compete with what happens now.
  raise('gate');
  await pass(3000);
  expect(look()).toEqual([['Camera 2'], undefined, [...left, 'gate']]);
  await pass(8000);
  expect(look()).toEqual([['Camera 4'], undefined, left]);

  // Opened one after the other, both end up in effect: the first has the picture and the second
  // the sound, so neither replaces the other.
  for (const { event } of EventMonitoringStore.getReceivedEvents())
    EventMonitoringActions.setActiveProfileEvent(event);
  await pass();
  await pass(3000);
  expect(look()).toEqual([['Camera 1'], audioDevice, ['fire', 'rings']]);
});

test('an event whose time is up before anybody has seen it waits in the list, and then has its full time', async () => {
  const { camera, run } = connect({
    Night: {
      gate: { target: Video, value: '1', timeout: 10 },
      blink: { target: Video, value: '2', timeout: 1 },
    },
  });
  const look = () => [getLiveCameras(), getReceived()];
  PanelActions.setCamera({ id: 'live', camera: camera(4), slot: 0 });
  run('Night');
  ApplicationActions.changePage(PageTypes.settings);
  raise('gate');
  // The 10 seconds of "gate" run out on the settings page. Back on the live page it is not brought
  // up by itself, and waits in the list as unread.
  await pass(60_000);
  ApplicationActions.changePage(PageTypes.live);
  await pass(3000);
  expect(look()).toEqual([['Camera 4'], ['gate (new)']]);

  raise('blink');
  // "blink" has a single second, less than it otherwise takes to be read. It came and went in
  // front of the user, so it is dropped and not kept as unread.
  await pass(2000);
  expect(look()).toEqual([['Camera 4'], ['gate (new)']]); // whoever watches has seen it

  for (const { event } of EventMonitoringStore.getReceivedEvents()) {
    // Opening it a second time starts its time afresh: 16 seconds after the first opening camera 1
    // is still shown, and only 11 after the second is the own view back.
    EventMonitoringActions.setActiveProfileEvent(event);
    await pass(8000);
    EventMonitoringActions.setActiveProfileEvent(event);
  }
  await pass(8000);
  expect(look()).toEqual([['Camera 1'], ['gate']]);
  await pass(3000);
  expect(look()).toEqual([['Camera 4'], ['gate']]); // they may want to see its recordings next
});

test('an event that the user replays in its time is still in the list afterwards', async () => {
  connect({ Night: { gate: { target: Video, value: '1', timeout: 10 } } }).run('Night');
  ApplicationActions.changePage(PageTypes.eventMonitoringEvents);
  raise('gate');
  await pass();
  // A read event usually leaves the list when its time is up. One that the user has acknowledged
  // for a replay stays after its 10 seconds, so they can still find it.
  for (const { event } of EventMonitoringStore.getReceivedEvents())
    EventMonitoringActions.acknowledgeReceivedEvent(event);
  await pass(20_000);
  expect(getReceived()).toEqual(['gate']);
});

test.each<{ when: string; play: (site: ReturnType<typeof connect>) => Promise<void>; left: string[] }>([
  {
    when: 'no picture has come, also once the user had asked for it',
    // Even an event that the user has opened is not read without a picture. It does take the page
    // meanwhile, as the camera shows, and is left unread after its time.
    async play() {
      raise('gate');
      await pass(20_000, false);
      for (const { event } of EventMonitoringStore.getReceivedEvents())
        EventMonitoringActions.setActiveProfileEvent(event);
      await pass(8000, false);
      expect(getLiveCameras()).toEqual(['Camera 1']);
      await pass(20_000, false);
    },
    left: ['gate (new)'],
  },
  {
    when: 'the phone was aside while it waited for the end of another one',
    async play() {
      open('door');
      await pass();
      // "gate" may have happened 3 seconds ago, before "door" was opened, so it waits behind it.
      // Then the application is put aside for ten minutes, beyond the time of both.
      receive(['gate'], new Date(Date.now() - 3000));
      await pass(3000);
      ApplicationActions.setRunState(true);
      await pass(600_000);
      ApplicationActions.setRunState(false);
      await pass();
    },
    left: ['door', 'gate (new)'],
  },
  {
    when: 'a recorder has yet to tell what it shows',
    async play({ server }) {
      // The neighbour may list profiles and has not done so. As it could still name a target for
      // "unknown", the event is not taken for one that shows nothing.
      connectNeighbour(server, [eventMonitor]);
      raise('unknown');
      await pass(20_000);
    },
    left: ['unknown (new)'],
  },
  {
    when: 'the client has been closed meanwhile, unlike sounds and log entries',
    async play({ server, listAll }) {
      ApplicationActions.changePage(PageTypes.settings);
      raise('gate', 'siren', 'log');
      const stored = JSON.parse(JSON.stringify(EventMonitoringStore.toStorageData()));
      EventMonitoringActions.fetchProfilesSuccess(server, []);
      EventMonitoringActions.loadStorageData(stored);
      // Loaded from storage, the picture event waits as unread, whereas the sound and the log
      // entry are no longer in the list once their links are known again.
      listAll();
      await pass(20_000);
    },
    left: ['gate (new)'],
  },
])(
  'an event that nobody has seen is left in the list after its time, also where $when',
  async ({ play, left }) => {
    const timeout = 10;
    const site = connect({
      Night: {
        gate: { target: Video, value: '1', timeout },
        door: { target: Video, value: '2', timeout },
        unknown: { target: None, timeout },
        siren: { target: Sound, timeout },
        log: { target: Log, timeout },
      },
    });
    PanelActions.setCamera({ id: 'live', camera: site.camera(4), slot: 0 });
    site.run('Night');
    await pass();
    await play(site);
    // Some cases have left the live page. All are looked at there, where the own camera must be
    // back and the events stand in the list alone.
    ApplicationActions.changePage(PageTypes.live);
    await pass();
    expect([getLiveCameras(), getReceived()]).toEqual([['Camera 4'], left]);
  },
);

test('an event whose time was up before the user replayed it doesn’t come back to the live page by itself', async () => {
  const { camera, run } = connect({
    Night: {
      replayed: { target: Video, value: '1', timeout: 10 },
      next: { target: Video, value: '2', timeout: 10 },
    },
  });
  PanelActions.setCamera({ id: 'live', camera: camera(4), slot: 0 });
  run('Night');
  raise('replayed');
  await pass();
  ApplicationActions.changePage(PageTypes.eventMonitoringEvents);
  await pass(11_000);
  // The time of "replayed" was up before it was marked as read. "next" then runs out unseen on the
  // same page, so on return neither is brought up.
  EventMonitoringActions.readEvents(EventMonitoringStore.getReceivedEvents().map(({ event }) => event));
  raise('next');
  await pass(11_000);
  ApplicationActions.changePage(PageTypes.live);
  await pass();
  expect([getLiveCameras(), getReceived()]).toEqual([['Camera 4'], ['replayed', 'next (new)']]);
});

test('an event that the user has replayed doesn’t come back by itself with the recorder that has its view', async () => {
  const { server, camera, run } = connect({ Night: { gate: { target: View, value: 'Yard', timeout: 10 } } });
  const other = connectNeighbour(server, [views]);
  listYard(other, server, 3);
  PanelActions.setCamera({ id: 'live', camera: camera(4), slot: 0 });
  run('Night');
  raise('gate');
  await pass(3000);
  for (const { event } of EventMonitoringStore.getReceivedEvents())
    EventMonitoringActions.acknowledgeReceivedEvent(event);
  await pass(12_000);
  // The second "gate" comes while the recorder with its view is logged out, and its 10 seconds are
  // over before the view is listed again. The first had been replayed. So the view is back with
  // nothing to claim it.
  ServerActions.performLogout(other, ServerLoginTypes.none);
  raise('gate');
  for (let time = 0; time < 3; time++) await pass(6000);
  ServerActions.performLoginSuccess(other, ServerLoginTypes.none);
  listYard(other, server, 3);
  await pass();
  expect([getLiveCameras(), getReceived()]).toEqual([['Camera 4'], ['gate', 'gate (new)']]);
});

test('an event without an end that the user has opened stays until something else happens, also where no list holds what was before', async () => {
  const { run } = connect(
    { Night: { opened: { target: Video, value: '1' }, other: { target: Video, value: '2' } } },
    false,
  );
  run('Night');
  open('opened');
  await pass();
  // The event was opened 600 ms ago and this one may be 3 seconds old, so it can have happened
  // first. It must not push away what the user has opened, and the one raised below, which is new,
  // does.
  receive(['other'], new Date(Date.now() - 3000));
  await pass();
  await pass(60_000);
  expect(getLiveCameras()).toEqual(['Camera 1']);
  raise('other');
  await pass();
  expect(getLiveCameras()).toEqual(['Camera 2']);
});

test.each([
  { later: 'one before anybody could see that', priority: 5, value: '3', glance: 0, shown: 'Camera 1' },
  { later: 'one once that has been seen', priority: 5, value: '3', glance: 3000, shown: 'Camera 3' },
  { later: 'one that has nothing to show', priority: 1, value: '99', glance: 0, shown: 'Camera 1' },
])(
  'what had happened before the user opened an event is never brought up by a later one: $later',
  async (each) => {
    const { priority, value, glance, shown } = each;
    const { run } = connect({
      Night: {
        opened: { target: Video, value: '1', priority: 3, timeout: 60 },
        before: { target: Video, value: '2', priority: 1, timeout: 10 },
        later: { target: Video, value, priority, timeout: 10 },
      },
    });
    run('Night');
    // The opened event has priority 3. "before" has 1 and would win by that alone, but it came
    // from the time before the opening. Whether "later", with 5, takes over depends on whether the
    // opened one had been seen when it came.
    open('opened');
    await pass();
    receive(['before'], new Date(Date.now() - 9000));
    // With a glance of 0 the opened event has had 600 ms, too short to be read, and it stays. With
    // 3000 it has been read, so the less important one gets camera 3.
    await pass(glance);
    raise('later');
    await pass(3000);
    expect(getLiveCameras()).toEqual([shown]);
  },
);

test.each([true, false])(
  'what the user has opened is shown for its time, and then what had happened before (with a list: %s)',
  async (keepsList) => {
    const { run } = connect(
      {
        Night: {
          before: { target: Video, value: '1', priority: 1, timeout: 10 },
          later: { target: Video, value: '2', timeout: 10 },
        },
        Day: { opened: { target: Video, value: '3', timeout: 10 } },
      },
      keepsList,
    );
    run('Night');
    await pass();
    // The event belongs to "Day" while "Night" runs. Opening it must not switch the profile, which
    // is checked below.
    open('opened');
    await pass();
    receive(['before'], new Date(Date.now() - 3000));
    const seen = [];
    // Looks 9.6, 20.6 and 31.6 seconds after the opening: the opened event is still on, then the
    // earlier one is, and at the third look the page is empty and adds nothing to the list.
    for (let time = 0; time < 3; time++) {
      await pass(9000);
      seen.push(...getLiveCameras());
      await pass(2000);
    }
    expect([seen, EventMonitoringStore.getActiveProfileName()]).toEqual([['Camera 3', 'Camera 1'], 'Night']);

    open('opened');
    await pass();
    // This event came after the opening and neither link names a priority, so it takes the page
    // without waiting.
    raise('later');
    await pass();
    expect(getLiveCameras()).toEqual(['Camera 2']);
  },
);

test('an event that the user sends away stays away, however soon that is', async () => {
  runHighAndLow();
  raise('high');
  await pass();
  // After 600 ms the event would still be unread. Sending it away marks it as read, and that keeps
  // it from coming back, although it is more important than the next one and has no end.
  restoreOwnView();
  raise('low');
  await pass();
  expect([getLiveCameras(), getReceived()]).toEqual([['Camera 2'], ['high', 'low (new)']]);
});

test('an event whose picture doesn’t come stays unread, and holds up no other one for long', async () => {
  runHighAndLow();
  raise('high');
  // In 9 seconds no picture comes. The event keeps the page as long as nothing else wants it, but
  // gives way to the less important one raised next, and is still unread after that.
  for (let time = 0; time < 3; time++) await pass(3000, false);
  expect([getLiveCameras(), getReceived()]).toEqual([['Camera 1'], ['high (new)']]);
  raise('low');
  await pass(600, false);
  await pass(3000);
  expect([getLiveCameras(), getReceived()]).toEqual([['Camera 2'], ['high (new)', 'low']]);
});

test('where no list tells of them, events that come together are seen one after the other', async () => {
  const links = Object.fromEntries(['1', '2', '3'].map((value) => [value, { target: Video, value }]));
  const { run } = connect({ Night: links }, false);
  run('Night');
  raise('1', '2', '3');
  const seen = [];
  // Looks every 2.2 seconds. Without a list an unseen event would be lost, so each stays until it
  // has been seen before the next follows. The last has no end and is there at both final looks.
  for (let time = 0; time < 4; time++) {
    await pass();
    seen.push(...getLiveCameras());
    await pass(1600);
  }
  expect(seen).toEqual(['Camera 1', 'Camera 2', 'Camera 3', 'Camera 3']);
});

test.each([true, false])(
  'events behind a sent view are seen one after the other, however long somebody zooms at the first (with a list: %s)',
  async (keepsList) => {
    const links = Object.fromEntries(
      ['1', '2', '3'].map((value) => [value, { target: Video, value, timeout: 10 }]),
    );
    const { run, camera } = connect({ Night: links }, keepsList);
    run('Night');
    // On this page, unlike on the settings page, events keep their turn for the live page even
    // when their time runs out meanwhile: 30 seconds go by after each, and each has 10.
    ApplicationActions.changePage(PageTypes.videoPush);
    for (const guid of ['1', '2', '3']) {
      raise(guid);
      await pass(30_000);
    }
    ApplicationActions.changePage(PageTypes.live);
    await pass();
    // The latest event comes up first. Zooming there for 45 seconds holds it and must not use up
    // the turns of the other two.
    PanelActions.setFocusCamera({ groupId: 'live', camera: camera(3), slot: 0 });
    for (let time = 0; time < 5; time++) await pass(9000);
    const seen = getLiveCameras();
    PanelActions.setFocusCamera({ groupId: 'live' });
    // The first two looks find cameras 2 and 1. At the third the page is empty, so each of them
    // was shown for its time and none came twice.
    for (let time = 0; time < 3; time++) {
      await pass(9000);
      seen.push(...getLiveCameras());
      await pass(2000);
    }
    expect(seen).toEqual(['Camera 3', 'Camera 2', 'Camera 1']);
  },
);

test('no event comes beneath a finger, be it on a joystick or in the middle of a swipe', async () => {
  const { run } = connect({ Night: { motion: { target: Video, value: '1' } } });
  const touch = (type: string) =>
    document.body.dispatchEvent(
      new PointerEvent(type, { pointerId: 7, pointerType: 'touch', isPrimary: true, bubbles: true }),
    );
  run('Night');
  await pass();
  touch('pointerdown');
  raise('motion');
  await pass(3000);
  expect(getLiveCameras()).toEqual([]);
  // An event is not put on the page at the very moment the finger leaves; the passes give it 1.6
  // seconds.
  touch('pointerup');
  await pass(1000);
  await pass();
  expect(getLiveCameras()).toEqual(['Camera 1']);
});

test('an event whose camera is out of reach makes way for others, and has its turn once that is back', async () => {
  const { server, camera, run } = connect({
    Night: {
      away: { target: View, value: 'Yard', priority: 1 },
      near: { target: Video, value: '2', priority: 5 },
    },
  });
  const other = connectNeighbour(server, [views]);
  PanelActions.setCamera({ id: 'live', camera: camera(4), slot: 0 });
  run('Night');
  raise('away', 'near');
  await pass();
  expect(getLiveCameras()).toEqual(['Camera 4']);
  // After 600 ms the unreachable event still held up the other one, and after 6.2 seconds that has
  // the page. "away" stays unread and is not dropped.
  await pass(5000);
  await pass();
  expect([getLiveCameras(), getReceived()]).toEqual([['Camera 2'], ['away (new)', 'near (new)']]);

  // Once its view is listed, priority 1 takes the page back from priority 5.
  listYard(other, server, 3);
  await pass();
  expect(getLiveCameras()).toEqual(['Camera 3']);
});

test('the view of an event stays as it is when a neighbour lists one of the same name, but not when it is changed', async () => {
  const { server, run } = connect({ Night: { away: { target: View, value: 'Yard' } } });
  const [first, second] = [connectNeighbour(server, [views]), connectNeighbour(server, [views], '3')];
  listYard(second, server, 3);
  run('Night');
  raise('away');
  await pass();
  // The first neighbour now has a "Yard" too. A view that is already on the page is not looked up
  // again as long as its own recorder leaves it as it is.
  listYard(first, server, 2);
  await pass();
  expect(getLiveCameras()).toEqual(['Camera 3']);
  // The shown view has been replaced, so the name is looked up anew. That finds the one of the
  // first neighbour with camera 2, not the changed one with camera 4.
  listYard(second, server, 4);
  await pass();
  expect(getLiveCameras()).toEqual(['Camera 2']);
  listYard(server, server, 5); // it is the one that the event names
  await pass();
  expect(getLiveCameras()).toEqual(['Camera 5']);
});

test.each([
  { where: 'behind one web service', findService: (first: KZWEB2.Server) => first.service },
  { where: 'behind two web services', findService: () => addService('http://other.example') },
])('of sites that were set up alike, $where, an event shows its own', async ({ findService }) => {
  const { server: first, run } = connect({ Night: { first: { target: View, value: 'B' } } });
  const second = connectNeighbour({ service: findService(first) }, [base, watch, eventMonitor, views]);
  // Both recorders have a profile "Night", so one call of run starts both. The events can be told
  // apart by their guids and by the session that each target names.
  const profile = new KZWEB2.EventMonitorProfile(second.service, 'Night', 0, '', true, true);
  profile.events = Object.entries({ view: [View, 'B'], tour: [Tour, 'Round'] } as const).map(
    ([guid, [type, value]]) => {
      const source = new KZWEB2.EventMonitorLinkSource(second.sessionId, '5', VideoMotion);
      const target = new KZWEB2.EventMonitorLinkTarget(second.sessionId, value, type);
      return new KZWEB2.EventMonitorLink(second.service, profile, guid, source, target);
    },
  );
  EventMonitoringActions.fetchProfilesSuccess(second, [profile]);
  run('Night');
  /** Gives the sites of the cameras that are shown then, and that of the sound. */
  const show = async (act: () => void) => {
    act();
    await pass();
    const sound = PanelStore.getAudioInput('live');
    const keys = PanelStore.getCameras('live').map(({ camera }) => camera.serverKey);
    // Turns each key into the name of its site. A missing sound stays undefined, so the last place
    // in a result tells whether anything is heard.
    return [...keys, sound && getServerKey(sound.server)].map(
      (key) => key && (key === getServerKey(first) ? 'first' : 'second'),
    );
  };
  // The second recorder has listed no views yet. The first has a "B" as well, but the event must
  // wait and not borrow that one: no camera and no sound.
  expect(await show(() => raise('view'))).toEqual([undefined]);
  expect(await show(createArrangements(second))).toEqual(['second', 'second', 'second']);
  expect(await show(() => raise('first'))).toEqual(['first', 'first', 'first']);
  // The tour begins with "A", which is silent, and its next step "B" brings the sound of the same
  // site.
  expect(await show(() => raise('tour'))).toEqual(['second', 'second', undefined]);
  expect(await show(() => TourActions.nextView('live'))).toEqual(['second', 'second', 'second']);
});

describe.each([
  { what: 'view', link: { target: View, value: 'Entrance' } },
  { what: 'tour', link: { target: Tour, value: 'Round' } },
])(
  'the $what of an event keeps the cameras of others, and gets none of another site, when its recorder',
  ({ link }) => {
    test.each<{ how: string; leave: (server: KZWEB2.Server) => void }>([
      {
        how: 'is listed no longer',
        leave: (server) => {
          ServerActions.dropServer(server);
          ServerActions.performLogout(server, ServerLoginTypes.none);
        },
      },
      { how: 'is logged out', leave: (server) => ServerActions.performLogout(server, ServerLoginTypes.none) },
      { how: 'is switched off', leave: (server) => ServerActions.disableServer(server) },
    ])('$how', async ({ leave }) => {
      const { server, camera, run } = connect({ Night: { entrance: { ...link, timeout: 60 } } });
      const neighbours = ['2', '3'].map((id) => connectNeighbour(server, [base, watch, views], id));
      const [yard, shop] = neighbours as [KZWEB2.Server, KZWEB2.Server];
      const list = (lister: KZWEB2.Server, id: number, slot: number) => {
        const items = [new KZWEB2.ViewSlotItem(id, lister, KZWEB2.Camera, slot)];
        ViewActions.fetchViewsSuccess(lister, [new KZWEB2.View('Entrance', null, items, 4)], []);
      };
      PanelActions.setCamera({ id: 'live', camera: camera(4), slot: 0 });
      // Two recorders list "Entrance" with a camera in different slots, and the event shows both
      // together. This is why one camera can remain when the recorder of the event leaves.
      list(server, 1, 0);
      list(yard, 2, 1);
      const round = new KZWEB2.Tour('Round', null, [new KZWEB2.TourItem(0, 10, 'Entrance')]);
      TourActions.fetchToursSuccess(server, [round], []);
      run('Night');
      raise('entrance');
      await pass(3000);
      expect(getLiveCameras()).toEqual(['Camera 1', 'Camera 2']);

      leave(server);
      await pass();
      // A third recorder lists the same name only after the other has left, with camera 3 for the
      // slot that has become free. It must not slip into an event that is already on.
      list(shop, 3, 0);
      TourActions.fetchToursSuccess(shop, [round], []);
      for (let time = 0; time < 4; time++) await pass(5000);
      expect([getLiveCameras(), getReceived()]).toEqual([['Camera 2'], ['entrance']]);
      // That makes 63.6 seconds since the event, which had 60. It was read, so it goes from the
      // page and from the list.
      await pass(40_000);
      expect([PanelStore.isLiveAside(), getReceived()]).toEqual([false, []]);
    });
  },
);

test.each([
  { target: View, value: 'A' },
  { target: Tour, value: 'Round' },
  { target: Video, value: '1' },
])('an event is not lost with the recorder that had all it shows: $value', async (link) => {
  const { server, run } = connect({ Night: { gone: link } });
  const other = connectNeighbour(server, [base, watch, views]);
  // The neighbour has a view "A" and a tour "Round" of its own, so a lookup by name alone would
  // find these as soon as the first recorder is gone.
  createArrangements(other)(); // another site, set up alike
  run('Night');
  raise('gone');
  await pass(3000);
  ServerActions.dropServer(server);
  await pass();
  ServerActions.performLogout(server, ServerLoginTypes.none);
  for (let time = 0; time < 3; time++) await pass(5000);
  // The page goes back to the user, while the event stays in the list and a message says that its
  // target is out of reach.
  expect([PanelStore.isLiveAside(), getReceived()]).toEqual([false, ['gone']]);
  expect(ApplicationStore.getActiveSnackbar()?.message).toMatch(/out of reach/);
});

test('what an event shows may be known to a recorder alone that has just come back: it is unread until then', async () => {
  const { server, run } = connect({ Night: { link: { target: None } } });
  const other = connectNeighbour(server, [base, watch, eventMonitor]);
  run('Night');
  raise('link');
  await pass();
  expect(getReceived()).toEqual(['link (new)']);

  const profile = new KZWEB2.EventMonitorProfile(server.service, 'Night', 0, '', true, true);
  const target = new KZWEB2.EventMonitorLinkTarget(other.sessionId, '3', Video);
  const source = new KZWEB2.EventMonitorLinkSource();
  // The neighbour lists the same link, by profile name and guid, with a target of its own. That
  // fills in the target the first recorder could not name, and the waiting event is shown at once.
  profile.events = [new KZWEB2.EventMonitorLink(server.service, profile, 'link', source, target)];
  EventMonitoringActions.fetchProfilesSuccess(other, [profile]);
  await pass();
  expect([getLiveCameras(), getReceived()]).toEqual([['Camera 3'], ['link (new)']]);
});

// Here the one recorder has listed its profiles and nobody else is left to ask, so a target of
// None is final. In the test before, the neighbour could still answer.
test('an event that shows nothing is read as soon as all recorders have said so', async () => {
  const { run } = connect({ Night: { link: { target: None } } });
  run('Night');
  raise('link');
  await pass();
  expect(getReceived()).toEqual(['link']);
});

test('what leads nowhere is said once of a link, and again to whoever opens it', async () => {
  const links = { gone: { target: Video, value: '99' }, recorded: { target: Video, value: '3' } };
  const { camera, run } = connect({ Night: links });
  // Camera 3 exists but can only be searched, so its event gives another message than that for a
  // missing camera.
  Object.assign(camera(3).source ?? {}, { isSearchOnly: true });
  run('Night');
  await pass();
  // Takes the message away as well, so a second one can only come from the next act and not be
  // left over from the last.
  const takeMessage = () => {
    const { id = '', message } = ApplicationStore.getActiveSnackbar() ?? {};
    ApplicationActions.deleteSnackbar(id);
    return message;
  };
  const messages = [];
  for (const act of [() => raise('gone'), () => raise('gone'), () => open('gone'), () => raise('recorded')]) {
    act();
    await pass();
    messages.push(takeMessage());
  }
  const nowhere = 'What an event was to show does not exist.';
  // The second "gone" says nothing, as its link has been reported already. Opening it is a
  // question by the user and gets its answer again.
  expect(messages).toEqual([nowhere, undefined, nowhere, 'No permission to watch live.']);
});

function open(guid: string): void {
  // The link is found by its guid without regard to the active profile, unlike in receive, so a
  // test can open an event of "Day" while "Night" runs. The time is that of the opening.
  const event = new KZWEB2.EventMonitorLinkEvent(EventMonitoringStore.getLink(guid) ?? null, '', '');
  EventMonitoringActions.openEvent({ event, time: new Date() });
}

test.each([
  { next: 'one that has gone', flags: [], keepsList: true },
  { next: 'one that a recorder has yet to list', flags: [views], keepsList: true },
  { next: 'such a one, without a list of events', flags: [views], keepsList: false },
])('an event leaves the page at its end, whatever view the next one names: $next', async (each) => {
  const { flags, keepsList } = each;
  const links = {
    motion: { target: Video, value: '1', timeout: 3 },
    view: { target: View, value: 'Yard', timeout: 10 },
  };
  const { server, camera, run } = connect({ Night: links }, keepsList);
  const other = connectNeighbour(server, flags);
  PanelActions.setCamera({ id: 'live', camera: camera(4), slot: 0 });
  run('Night');
  raise('motion');
  await pass();
  raise('view');
  await pass();
  expect(getLiveCameras()).toEqual(['Camera 1']);
  // "motion" had 3 seconds and 4.2 are over. It must not stay just because the next event has
  // nothing to show in its place.
  await pass(3000);
  expect(getLiveCameras()).toEqual(['Camera 4']);

  // The view is listed while its event is 3.6 seconds old and has 10, so it still gets the page,
  // and leaves it once those are up.
  listYard(other, server, 2);
  await pass();
  expect(getLiveCameras()).toEqual(['Camera 2']);
  await pass(10_000);
  expect(getLiveCameras()).toEqual(['Camera 4']);
});

describe('what a recorder has that is away is shown once it is back, however long that takes', () => {
  test('of an event that has been on for long', async () => {
    const { server, camera, run, listAll } = connect({ Night: { view: { target: View, value: 'A' } } });
    PanelActions.setCamera({ id: 'live', camera: camera(4), slot: 0 });
    run('Night');
    raise('view');
    await pass(60_000);
    expect(getLiveCameras()).toEqual(['Camera 0', 'Camera 1']);
    ServerActions.performLogout(server, ServerLoginTypes.none);
    // For a moment without the recorder no message appears. After another 20 seconds the event has
    // given up the page, but it has no end, so it comes back when its view is listed again.
    await pass(3000); // as for another network
    expect(ApplicationStore.getActiveSnackbar()).toBeUndefined();
    await pass(20_000);
    await pass();
    expect(PanelStore.isLiveAside()).toBe(false); // others have their turn
    ServerActions.performLoginSuccess(server, ServerLoginTypes.none);
    listAll();
    await pass();
    expect([getLiveCameras(), PanelStore.isLiveAside()]).toEqual([['Camera 0', 'Camera 1'], true]);
  });

  test('of the next event, where the one before has ended meanwhile', async () => {
    const links = {
      first: { target: Video, value: '1', timeout: 5 },
      next: { target: Video, value: '2', priority: 9 },
    };
    const { server, run, listAll } = connect({ Night: links });
    run('Night');
    raise('first', 'next');
    await pass();
    expect(getLiveCameras()).toEqual(['Camera 1']);
    ServerActions.performLogout(server, ServerLoginTypes.none);
    // The 5 seconds of "first" run out during the log-out. What comes back must therefore be the
    // event behind it and not the one that was on the page.
    await pass(6000);
    await pass();
    ServerActions.performLoginSuccess(server, ServerLoginTypes.none);
    listAll();
    await pass();
    expect(getLiveCameras()).toEqual(['Camera 2']);
  });

  test('of the default link', async () => {
    const { server, camera, run } = connect({
      Night: {
        start: { target: View, value: 'Yard', source: Default },
        motion: { target: Video, value: '1', timeout: 5 },
      },
    });
    const other = connectNeighbour(server, [views]);
    PanelActions.setCamera({ id: 'live', camera: camera(4), slot: 0 });
    run('Night');
    raise('motion');
    // The motion has come and gone, and the default view is still not listed. Its recorder may yet
    // do that, so no message says it is missing.
    for (let turn = 0; turn < 4; turn++) await pass(6000);
    expect([getLiveCameras(), ApplicationStore.getActiveSnackbar()]).toEqual([['Camera 4'], undefined]);

    listYard(other, server, 3);
    await pass();
    expect(getLiveCameras()).toEqual(['Camera 3']);
  });
});

test.each<{ how: string; lose: (recorder: ReturnType<typeof connect>) => void }>([
  { how: 'its view is deleted', lose: ({ server }) => ViewActions.fetchViewsSuccess(server, [], []) },
  { how: 'a profile takes over whose view has gone', lose: ({ run }) => run('Night') },
])('what a profile shows by default makes way for the user’s own view when $how', async ({ lose }) => {
  const recorder = connect({
    Day: { start: { target: View, value: 'A', source: Default } },
    Night: { gone: { target: View, value: 'Yard', source: Default } },
  });
  PanelActions.setCamera({ id: 'live', camera: recorder.camera(4), slot: 0 });
  recorder.run('Day');
  await pass();
  expect(getLiveCameras()).toEqual(['Camera 0', 'Camera 1']);
  lose(recorder);
  await pass();
  expect(getLiveCameras()).toEqual(['Camera 4']);
  expect(ApplicationStore.getActiveSnackbar()?.message).toMatch(/does not exist/);
});

test('what the user has taken back stays, whatever is listed while an event has nothing to show', async () => {
  const { camera, run, listAll } = connect({
    Night: {
      start: { target: Video, value: '2', source: Default },
      gone: { target: Video, value: '99' },
    },
  });
  PanelActions.setCamera({ id: 'live', camera: camera(4), slot: 0 });
  run('Night');
  raise('gone');
  await pass();
  expect(getLiveCameras()).toEqual(['Camera 2']);
  // This sends the default view away as well. The event "gone" is still in the list without a
  // target, and listing everything again must not be taken for a reason to show the default once
  // more.
  restoreOwnView();
  await pass();
  expect(getLiveCameras()).toEqual(['Camera 4']);
  listAll();
  await pass();
  expect(getLiveCameras()).toEqual(['Camera 4']);
});

test('whoever puts the application aside has not seen what came a moment before', async () => {
  const { run } = connect({
    Night: { motion: { target: Video, value: '1' }, next: { target: Video, value: '2' } },
  });
  run('Night');
  raise('motion');
  await pass(700);
  ApplicationActions.setRunState(true);
  // In sight it had 700 ms, too short to be read. The minute aside must not be added to that.
  await pass(60_000);
  ApplicationActions.setRunState(false);
  raise('next');
  await pass();
  expect(getReceived()).toEqual(['motion (new)', 'next (new)']);
});

test('an event that lasts for years is shown, and then left in peace', async () => {
  // The timeout comes to 1e12 ms, while setTimeout takes at most 2,147,483,647. Beyond that it
  // fires almost at once, so a timer set for the end as it stands would make the display look
  // again and again.
  const { run } = connect({ Night: { motion: { target: Video, value: '1', timeout: 1e9 } } });
  run('Night');
  raise('motion');
  await pass();
  expect(getLiveCameras()).toEqual(['Camera 1']);
  await pass(2000); // it counts as read meanwhile
  // The spy is set after the event has been read, as that is the last thing due. From then on
  // nothing should ask whose turn it is.
  const look = vi.spyOn(EventMonitoringStore, 'getNextTurn');
  await pass(10_000);
  expect(look).not.toHaveBeenCalled();
});

test('sounds and log entries leave the picture of an event alone', async () => {
  const { run } = connect({
    Night: {
      picture: { target: Video, value: '1' },
      sound: { target: Sound, timeout: 1 },
      log: { target: Log },
    },
  });
  run('Night');
  raise('log', 'picture');
  await pass();
  raise('sound', 'log');
  // The sound had one second and is gone from the list. Log entries stay there unread, as they
  // have no end and nothing on the page shows them.
  await pass(2000);
  expect(getLiveCameras()).toEqual(['Camera 1']);
  expect(getReceived()).toEqual(['log (new)', 'picture', 'log (new)']);
});

test('an alarm that only makes a sound counts as read once that was heard on the live page', async () => {
  const { filePlayers } = startFakePhone();
  const { run } = connect({ Night: { siren: { target: Sound, value: 'Cuckoo.wav' } } });
  run('Night');
  // Two alarms at once are played by a single player, and when it ends both count as read.
  raise('siren', 'siren');
  await pass();
  expect([filePlayers.length, getReceived()]).toEqual([1, ['siren (new)', 'siren (new)']]);
  filePlayers[0]?.end('played');
  expect(getReceived()).toEqual(['siren', 'siren']);

  raise('siren');
  filePlayers[1]?.end('failed'); // as during a call
  expect(getReceived()).toEqual(['siren', 'siren', 'siren (new)']);

  raise('siren');
  // The page changes while the sound still plays. It is played to its end, but not on the live
  // page, so the event stays unread.
  ApplicationActions.changePage(PageTypes.liveFocusPtzPresets);
  filePlayers[2]?.end('played');
  expect(getReceived()).toEqual(['siren', 'siren', 'siren (new)', 'siren (new)']);
});

test.each([
  { delay: 600, times: 1, received: 'siren' },
  { delay: 4 * 3_600_000, times: 0, received: 'siren (new)' },
])('where a recorder names the sound of an alarm after $delay ms, it is heard $times times', async (row) => {
  const { delay, times, received } = row;
  const { filePlayers } = startFakePhone();
  const { server, run } = connect({ Night: { siren: { target: None } } });
  const neighbour = connectNeighbour(server, [base, watch, eventMonitor]);
  run('Night');
  raise('siren');
  await pass(delay);
  expect(filePlayers).toHaveLength(0);
  const list = () => {
    const profile = new KZWEB2.EventMonitorProfile(server.service, 'Night', 0, '', true, true);
    const target = new KZWEB2.EventMonitorLinkTarget(neighbour.sessionId, 'Cuckoo.wav', Sound);
    const source = new KZWEB2.EventMonitorLinkSource();
    profile.events = [new KZWEB2.EventMonitorLink(server.service, profile, 'siren', source, target)];
    EventMonitoringActions.fetchProfilesSuccess(neighbour, [profile]);
  };
  list();
  await pass();
  // The same profile is listed twice, as when a recorder connects again. The sound must not start
  // a second time for that.
  list();
  await pass();
  expect(filePlayers).toHaveLength(times);
  for (const player of filePlayers) player.end('played');
  expect(getReceived()).toEqual([received]);
});

test('an event that only connects a microphone leaves the picture alone, whoever has it', async () => {
  const { camera, run, audioDevice } = connect({
    Night: {
      rings: { target: Audio, value: '1', timeout: 10 },
      moves: { target: Video, value: '1', timeout: 3 },
    },
  });
  const getFocus = () => PanelStore.getFocusCamera('live')?.camera.name;
  const look = () => ({
    cameras: getLiveCameras(),
    focus: getFocus(),
    isHeard: PanelStore.getAudioInput('live') === audioDevice,
    isFramed: EventMonitoringStore.getShownEvent('picture') !== undefined,
  });
  // Focus and picture are looked at together: with the microphone alone, the user's own focus on
  // camera 4 has to stay and no event frames the picture.
  const own = { cameras: ['Camera 4'], focus: 'Camera 4', isHeard: false, isFramed: false };
  const ofEvent = { cameras: ['Camera 1'], focus: undefined, isHeard: true, isFramed: true };
  PanelActions.setCamera({ id: 'live', camera: camera(4), slot: 0 });
  PanelActions.setFocusCamera({ groupId: 'live', camera: camera(4), slot: 0 });
  run('Night');
  raise('rings');
  await pass();
  expect(look()).toEqual({ ...own, isHeard: true });
  // What an event lets the user hear must not be stored as their own choice, or it would be back
  // at the next start.
  expect(PanelStore.toStorageData()).not.toHaveProperty('current.audio.input');

  raise('moves');
  await pass();
  expect(look()).toEqual(ofEvent);
  raise('rings');
  await pass();
  expect(look()).toEqual(ofEvent);
  // The motion had 3 seconds and 3.6 are over, so the own picture is back with its focus. The
  // second ring still has more than 6 seconds, so its sound goes on.
  await pass(3000);
  expect(look()).toEqual({ ...own, isHeard: true });
  await pass(8000);
  expect(look()).toEqual(own);
});

test('the sound that the user chooses takes the place of an event, and the picture stays', async () => {
  const { server, run, audioDevice } = connect({
    Night: { rings: { target: Audio, value: '1' }, moves: { target: Video, value: '1' } },
  });
  const other = new KZWEB2.AudioDevice(server, '2', 'Yard');
  run('Night');
  for (const choose of [
    () => PanelActions.setAudioInput({ id: 'live', audioDevice: other }),
    () => PanelActions.removeAudioInput('live'),
  ]) {
    // Raised again for the second round, because the choice in the first has sent the sound of the
    // event away.
    raise('moves', 'rings');
    await pass();
    expect(PanelStore.getAudioInput('live')).toBe(audioDevice);
    choose();
    const chosen = PanelStore.getAudioInput('live');
    expect(chosen).not.toBe(audioDevice);
    await pass(2000);
    expect([getLiveCameras(), PanelStore.getAudioInput('live')]).toEqual([['Camera 1'], chosen]);
  }
  PanelActions.setAudioInput({ id: 'live', audioDevice: other });
  raise('rings');
  await pass();
  // During an event this takes away the sound of the event and not the one chosen before it, which
  // is heard again.
  PanelActions.removeAudioInput('live');
  await pass();
  expect(PanelStore.getAudioInput('live')).toBe(other); // what the user had chosen themselves goes on
});

test('an event whose view has no sound doesn’t play that of the user’s own view', async () => {
  const { run, server } = connect({ Night: { gate: { target: View, value: 'A', timeout: 10 } } });
  const own = ViewStore.getView('B', getServerKey(server));
  // The sound comes with the own view "B" here and is not chosen by itself. It therefore stays
  // away together with that view, unlike in the next test.
  if (own) showViewOnLive(own);
  run('Night');
  raise('gate');
  await pass();
  expect([getLiveCameras(), PanelStore.getAudioInput('live')]).toEqual([['Camera 0', 'Camera 1'], undefined]);
});

test('what the user has chosen to hear goes on with every event that has no sound, and with the default view after it', async () => {
  const { server, run, audioDevice } = connect({
    Night: {
      default: { target: View, value: 'A', source: Default, timeout: 0 },
      moves: { target: Video, value: '4', timeout: 5 },
      loud: { target: View, value: 'B', timeout: 5 },
    },
  });
  const yard = new KZWEB2.AudioDevice(server, '2', 'Yard');
  ServerActions.fetchAudioDevicesSuccess(server, [audioDevice, yard]);
  const look = () => [getLiveCameras(), PanelStore.getAudioInput('live')];
  run('Night');
  await pass();
  PanelActions.setAudioInput({ id: 'live', audioDevice: yard });
  const byDefault = [['Camera 0', 'Camera 1'], yard];
  expect(look()).toEqual(byDefault);
  // "moves" has no sound, so the chosen one goes on. "loud" brings its own, which takes its place
  // for as long as the view is shown. Both have 5 seconds, and 8.6 are over at the second look.
  for (const [event, shown] of [
    ['moves', [['Camera 4'], yard]],
    ['loud', [['Camera 1', 'Camera 2'], audioDevice]],
  ] as const) {
    raise(event);
    await pass();
    expect(look()).toEqual(shown);
    await pass(8000);
    expect(look()).toEqual(byDefault);
  }
});

describe('whoever hears an event answers it, and talks to whom they have chosen once it is over', () => {
  const speaker = (server: KZWEB2.Server, id: KZWEB2.AudioDevice['id'], name: string, canTalk = true) =>
    new KZWEB2.AudioDevice(server, id, name, true, true, canTalk, 0, 8000);
  const talksTo = () => PanelStore.getAudioOutput('live')?.name;
  const choose = (audioDevice: KZWEB2.AudioDevice) =>
    PanelActions.setAudioOutput({ id: 'live', audioDevice });

  test.each([
    { by: 'a microphone', link: { target: Audio, value: '1' }, canTalk: true },
    { by: 'a microphone without a speaker', link: { target: Audio, value: '1' }, canTalk: false },
    { by: 'a view', link: { target: View, value: 'B' }, canTalk: true },
    { by: 'a tour', link: { target: Tour, value: 'Round' }, canTalk: true },
  ])('heard by $by', async ({ link, canTalk }) => {
    HostDeviceActions.audioCaptureSupported(true);
    const { server, audioDevice, run } = connect({ Night: { rings: { ...link, timeout: 20 } } });
    const [door, yard] = [speaker(server, '2', 'Door'), speaker(server, '3', 'Yard')];
    // The device has the id that the links and view "B" name, so this is what the event plays.
    // Without the right to talk, the user can answer nobody, and must not talk to the door by
    // mistake.
    const gate = speaker(server, audioDevice.id, 'Gate', canTalk);
    ServerActions.fetchAudioDevicesSuccess(server, [gate, door, yard]);
    choose(door);
    run('Night');
    const ring = async () => {
      raise('rings');
      await pass();
      // The first view of the tour has no sound, so the ringing is heard from the second step on.
      if (link.target === Tour) TourActions.nextView('live');
      await pass();
    };

    await ring();
    expect(PanelStore.getAudioInput('live')?.name).toBe('Gate');
    expect(talksTo()).toBe(canTalk ? 'Gate' : undefined);
    // Choosing the very device of the event doesn't make it the user's own: after the event they
    // talk to the door again. Another device, as chosen below, does become theirs and stays.
    choose(gate);
    await pass(25_000);
    expect(talksTo()).toBe('Door');

    await ring();
    choose(yard);
    expect(talksTo()).toBe('Yard');
    await pass(25_000);
    expect(talksTo()).toBe('Yard');

    await ring();
    expect(talksTo()).toBe(canTalk ? 'Gate' : undefined);
  });

  describe.each([
    { by: 'a microphone', gate: { target: Audio, value: '1' }, rings: { target: Audio, value: '3' } },
    { by: 'a view', gate: { target: View, value: 'B' }, rings: { target: Audio, value: '3' } },
    { by: 'a tour', gate: { target: Tour, value: 'Round' }, rings: { target: Audio, value: '3' } },
    {
      by: 'a microphone, and then a view',
      gate: { target: Audio, value: '3' },
      rings: { target: View, value: 'B' },
    },
    {
      by: 'a view, and then a camera',
      gate: { target: View, value: 'B' },
      rings: { target: Video, value: '3' },
    },
  ])('a conversation by $by', ({ gate, rings }) => {
    const start = async () => {
      HostDeviceActions.audioCaptureSupported(true);
      const { server, run } = connect({
        Night: { gate: { ...gate, timeout: 15 }, rings: { ...rings, timeout: 600 } },
      });
      const devices = ['Gate', 'Door', 'Yard'].map((name, index) => speaker(server, `${index + 1}`, name));
      ServerActions.fetchAudioDevicesSuccess(server, devices);
      // The door is what the user has chosen to talk to, so finding it again shows that a
      // conversation is over.
      if (devices[1]) choose(devices[1]);
      run('Night');
      raise('gate');
      await pass();
      if (gate.target === Tour) TourActions.nextView('live');
      await pass();
      return talksTo();
    };
    const say = () => {
      const device = PanelStore.getAudioOutput('live');
      if (!device) return;
      // One sentence: the microphone goes on and off again at once. The pause that may end the
      // conversation counts from there.
      HostDeviceActions.audioCaptureActive({ device, isActive: true });
      HostDeviceActions.audioCaptureActive({ device, isActive: false });
    };

    test('outlives its event, until nobody has said anything for long', async () => {
      const partner = await start();
      expect(partner).not.toBe('Door');
      // The event had 15 seconds, but each sentence keeps the conversation going and after 20
      // seconds of silence it still holds. With 11 more, which makes 31, it is over.
      for (let sentence = 0; sentence < 3; sentence++) {
        say();
        await pass(20_000);
        expect([talksTo(), PanelStore.getAudioInput('live')?.name]).toEqual([partner, partner]);
      }
      await pass(11_000);
      expect([talksTo(), PanelStore.getAudioInput('live')]).toEqual(['Door', undefined]);
    });

    test('isn’t interrupted by whoever rings meanwhile: they have their turn after it', async () => {
      const partner = await start();
      say();
      raise('rings');
      await pass(20_000);
      expect([talksTo(), PanelStore.getAudioInput('live')?.name]).toEqual([partner, partner]);
      // The conversation has been silent for 31 seconds, so whoever rang, with 600 seconds to go,
      // has taken over.
      await pass(11_000);
      expect(talksTo()).not.toBe(partner);
    });

    test('ends with what the user chooses', async () => {
      await start();
      say();
      PanelActions.removeAudioInput('live');
      // The sound is sent away, so nothing holds the conversation. With the 15 seconds of the
      // event over, the user talks to the door and hears nothing.
      await pass(16_000);
      expect([talksTo(), PanelStore.getAudioInput('live')]).toEqual(['Door', undefined]);
    });
  });

  test('who rings during a conversation waits unread, and then has their full time, but after a pause only in the list', async () => {
    HostDeviceActions.audioCaptureSupported(true);
    const rings = { target: Audio, timeout: 15 };
    const { server, run } = connect({
      Night: {
        gate: { target: Audio, value: '1' },
        door: { ...rings, value: '2' },
        yard: { ...rings, value: '3' },
      },
    });
    const device = speaker(server, '1', 'Gate');
    const others = [speaker(server, '2', 'Door'), speaker(server, '3', 'Yard')];
    ServerActions.fetchAudioDevicesSuccess(server, [device, ...others]);
    run('Night');
    raise('gate');
    await pass(2000);
    // A microphone that goes off counts as something said, so the conversation starts here and
    // holds for the next 20 seconds and more.
    HostDeviceActions.audioCaptureActive({ device, isActive: false });
    raise('door');
    await pass();
    raise('yard');
    await pass(20_000);
    expect(getReceived()).toEqual(['gate', 'door (new)', 'yard (new)']);
    // 30.6 seconds after the last word the latest of those who ring has its turn, with its full 15
    // seconds, though more than that went by while it waited. The door follows once those are
    // over.
    await pass(10_000);
    await pass(2000);
    expect(getReceived()).toEqual(['gate', 'door (new)', 'yard']);
    await pass(10_000);
    expect(PanelStore.getAudioInput('live')?.name).toBe('Yard');
    await pass(4000);
    await pass(10_000);
    expect([PanelStore.getAudioInput('live')?.name, getReceived()]).toEqual(['Door', ['gate', 'door']]);
    await pass(6000);
    expect(getReceived()).toEqual(['gate']);

    choose(device);
    HostDeviceActions.audioCaptureActive({ device, isActive: false });
    raise('yard');
    await pass(1000);
    // This time the application is put aside during the conversation. Afterwards whoever rang is
    // not brought up any more, and stays in the list as unread.
    ApplicationActions.setRunState(true);
    await pass(60_000);
    ApplicationActions.setRunState(false);
    await pass();
    expect([PanelStore.getAudioInput('live')?.name, getReceived()]).toEqual([
      undefined,
      ['gate', 'yard (new)'],
    ]);
  });
});

test.each([
  { by: 'a view', link: { target: View, value: 'B' }, own: false },
  { by: 'a view, and then the user’s own sound is back', link: { target: View, value: 'B' }, own: true },
  { by: 'a tour', link: { target: Tour, value: 'Round' }, own: false },
])('what an event lets the user hear by $by is heard only as long as it is seen', async ({ link, own }) => {
  const { server, run, audioDevice } = connect({
    Night: { sounds: { ...link, priority: 5 }, camera: { target: Video, value: '3', priority: 1 } },
  });
  const chosen = own ? new KZWEB2.AudioDevice(server, '2', 'Yard') : undefined;
  if (chosen) PanelActions.setAudioInput({ id: 'live', audioDevice: chosen });
  run('Night');
  raise('sounds');
  await pass();
  // Brings the tour to the step with sound; where the event shows a view, no tour is there to
  // move.
  TourActions.nextView('live');
  await pass();
  expect(PanelStore.getAudioInput('live')).toBe(audioDevice);
  raise('camera');
  await pass();
  // The view or tour has no end and is merely pushed aside by a more important event. Its sound
  // goes with its picture, and what the user chose before, or silence, takes its place.
  expect([getLiveCameras(), PanelStore.getAudioInput('live')]).toEqual([['Camera 3'], chosen]);
});

describe('what the user chooses during an event goes into their own view, which is back with it', () => {
  type Site = ReturnType<typeof connect>;
  const startTour = () => TourActions.setTour({ id: 'live', tour: TourStore.getTour('Round') });

  test.each<{ what: string; choose: (site: Site) => void; shown: string[]; layout?: KZWEB2.Layout }>([
    {
      what: 'a camera',
      // The camera joins 4 and 5 of the own view, not the camera of the event, which the user was
      // looking at.
      choose: ({ camera }) => showCameraOnLive(camera(3)),
      shown: ['Camera 4', 'Camera 5', 'Camera 3'],
    },
    {
      what: 'a layout',
      choose: () => showOnLive(() => PanelActions.setLayout({ id: 'live', layout: LayoutTypes[1] })),
      shown: ['Camera 4', 'Camera 5'],
      layout: LayoutTypes[1],
    },
    {
      what: 'a group',
      choose: ({ camera }) => showGroupOnLive([camera(0), camera(2)]),
      shown: ['Camera 0', 'Camera 2'],
    },
    {
      what: 'a view',
      choose: () => {
        const view = ViewStore.getView('A');
        if (view) showViewOnLive(view);
      },
      shown: ['Camera 0', 'Camera 1'],
      layout: LayoutTypes[1],
    },
    {
      what: 'a tour',
      choose: () => showOnLive(startTour),
      shown: ['Camera 0', 'Camera 1'],
      layout: LayoutTypes[1],
    },
    {
      what: 'to see nothing of the event',
      // Cleared during an event, the page loses what the event shows, while the own cameras stay
      // untouched.
      choose: () => PanelActions.clearPanelGroup('live'),
      shown: ['Camera 4', 'Camera 5'],
    },
  ])('$what', async ({ choose, shown, layout = LayoutTypes[3] }) => {
    // Where a case names no layout, the one set before the event has to be there still.
    const site = connect({
      Night: {
        motion: { target: Video, value: '1', timeout: 5 },
        microphone: { target: Audio, value: '1', timeout: 5 },
      },
    });
    const { camera } = site;
    PanelActions.setLayout({ id: 'live', layout: LayoutTypes[3] });
    PanelActions.setCameras({
      id: 'live',
      cameras: [4, 5].map((id, slot) => ({ camera: camera(id), slot })),
    });
    site.run('Night');
    raise('motion', 'microphone');
    await pass();
    expect([getLiveCameras(), PanelStore.getAudioInput('live')]).toEqual([['Camera 1'], site.audioDevice]);
    choose(site);
    await pass();
    const getOwn = () => [getLiveCameras(), PanelStore.getLayout('live'), PanelStore.isLiveAside()];
    expect(getOwn()).toEqual([shown, layout, false]);
    // Compared again while the next event is on: what is stored has to be the own view with the
    // choice in it, and nothing of the event.
    const stored = PanelStore.toStorageData();

    raise('motion');
    await pass();
    expect([getLiveCameras(), PanelStore.toStorageData()]).toEqual([['Camera 1'], stored]);
    await pass(6000);
    expect(getOwn()).toEqual([shown, layout, false]);
    expect(PanelStore.getAudioInput('live')).toBeUndefined();
  });
});

test('whoever draws the page hears of every event that takes it', async () => {
  const { run } = connect({
    Night: {
      one: { target: Video, value: '1' },
      two: { target: Video, value: '2' },
      round: { target: Tour, value: 'Round' },
    },
  });
  let drawn: string[] = [];
  onTestFinished(
    PanelStore.listen(() => {
      // Taken only when the store reports a change, so a page that changed without a word to its
      // listeners would leave the cameras of the event before.
      drawn = getLiveCameras();
    }),
  );
  run('Night');
  for (const [guid, cameras] of [
    ['one', ['Camera 1']],
    ['two', ['Camera 2']],
    ['round', ['Camera 0', 'Camera 1']],
  ] as const) {
    raise(guid);
    await pass();
    expect(drawn).toEqual(cameras);
  }
});

test('a tour that the user has ended comes back with the next event', async () => {
  const { run } = connect({ Night: { round: { target: Tour, value: 'Round' }, log: { target: Log } } });
  const getTour = () => TourStore.getActiveTour('live')?.name;
  run('Night');
  raise('round');
  await pass();
  TourActions.removeTour('live');
  // Another event that shows nothing must not start the ended tour again, though its event has no
  // end and is still listed.
  raise('log');
  await pass();
  expect(getTour()).toBeUndefined();
  raise('round');
  await pass();
  expect(getTour()).toBe('Round');
});

test('a tour goes on where it was, with the zoom of its step', async () => {
  const { run } = connect({ Night: { motion: { target: Video, value: '5', timeout: 4 } } });
  TourActions.setTour({ id: 'live', tour: TourStore.getTour('Round') });
  // The tour stands at its second step, the view "B", for 3 of 10 seconds when the event comes.
  // The zoom set there belongs to that step.
  TourActions.nextView('live');
  await pass(3000);
  const roi = { top: 0, left: 0, width: 5000, height: 5000 };
  PanelActions.setPanelRoi({ id: 'live', slot: 0, roi });
  run('Night');
  raise('motion');
  await pass(3000);
  expect([getLiveCameras(), TourStore.getActiveTourId('live')]).toEqual([['Camera 5'], undefined]);
  await pass(3000);
  expect(getLiveCameras()).toEqual(['Camera 1', 'Camera 2']);
  expect(PanelStore.getRoiForSlot('live', 0)).toEqual(roi);
  // The progress was kept during the event and not started anew. With 10 more seconds the step is
  // over and the tour begins again with "A".
  const progress = TourStore.getActiveTourProgress('live');
  expect(progress).toBeGreaterThanOrEqual(3);
  await pass(10_000);
  expect(getLiveCameras()).toEqual(['Camera 0', 'Camera 1']);
});

/** All that makes up the user's own live view, in texts. */
function describeLive() {
  // Takes the state of the group itself, besides what the store reports as heard. As texts, two
  // descriptions are equal even when the cameras were listed anew in between, and the names of the
  // groups reveal one that an event left behind.
  const { groups } = PanelStore.getState();
  const { layout, cameras, audioInput, focus, waiting, selectedSlot, display } = groups.live ?? {};
  const { id, index, isPlaying } = TourStore.getState().active.live ?? {};
  return {
    layout: layout?.name,
    cameras: cameras?.map(({ camera, slot, roi }) => `${slot} ${camera.key} ${JSON.stringify(roi)}`),
    audio: audioInput?.name,
    heard: PanelStore.getAudioInput('live')?.name,
    focus: focus && `${focus.slot} ${focus.camera.key}`,
    waiting: [waiting?.items ?? [], waiting?.audio],
    selectedSlot,
    pad: display?.ptz,
    tour: { id, index, isPlaying },
    stored: PanelStore.toStorageData(),
    storedTour: TourStore.toStorageData(),
    groups: Object.keys(groups),
  };
}

/** The same numbers at every run. */
function createDice(seed: number) {
  let state = seed;
  return (sides: number) => {
    // A multiplicative generator: the product stays far below 2^53, so the arithmetic is exact.
    // For seed 1 it starts at 7919, the first state is 382,258,049, and a roll of six sides gives
    // 5. Results go from 0 to sides - 1.
    state = (state * 48_271) % 2_147_483_647;
    return state % sides;
  };
}

test('the own view comes back exactly, whatever has overlapped', async () => {
  const { camera, server, audioDevice, run, listAll } = connect({
    Night: {
      camera: { target: Video, value: '1', timeout: 4 },
      view: { target: View, value: 'B', timeout: 2, priority: 3 },
      tour: { target: Tour, value: 'Round', priority: 2 },
      sound: { target: Audio, value: '1', timeout: 3 },
      log: { target: Log },
    },
    Day: { start: { target: Video, value: '2', source: Default }, camera2: { target: Video, value: '3' } },
  });
  const cameras = server.service && [0, 1, 2, 3, 4, 5].map((index) => camera(index));

  let interruptions = 0;
  for (let seed = 1; seed <= 150; seed++) {
    const roll = createDice(seed * 7919);
    const layout = roll(6) === 0 ? ScrollViewLayoutType : (LayoutTypes[roll(5)] ?? LayoutTypes[0]);
    PanelActions.setLayout({ id: 'live', layout });
    // One to four cameras from the first slot on, about half of them zoomed.
    const shown = cameras.slice(0, 1 + roll(4)).map((shownCamera, slot) => ({
      camera: shownCamera,
      slot,
      roi: roll(2) ? { top: 100 * roll(9), left: 0, width: 5000, height: 5000 } : undefined,
    }));
    PanelActions.setCameras({ id: 'live', cameras: shown });
    if (roll(2)) PanelActions.setAudioInput({ id: 'live', audioDevice });
    if (roll(3) === 0) TourActions.setTour({ id: 'live', tour: TourStore.getTour('Round') });
    await pass();
    if (roll(3) === 0) TourActions.pauseTour('live');
    if (roll(4) === 0)
      PanelActions.setFocusCamera({
        groupId: 'live',
        camera: PanelStore.getCameras('live')[0]?.camera,
        slot: 0,
      });
    // A tour that plays goes on until an event takes the page.
    if (TourStore.getActiveTourPlayState('live')) TourActions.pauseTour('live');
    await pass();
    // Described only once all has settled and no tour plays, since a step that changes by itself
    // would make the two descriptions differ without an event.
    const before = describeLive();
    const log: string[] = [];

    run(roll(2) ? 'Night' : 'Day');
    await pass();
    for (let step = 0; step < 8; step++) {
      const steps: Record<string, () => void> = {
        // Each profile has just one of the two links, so this raises a picture whichever of them
        // runs.
        camera: () => raise('camera', 'camera2'),
        view: () => raise('view'),
        tour: () => raise('tour', 'log'),
        sound: () => raise('sound'),
        'other profile': () => run(roll(2) ? 'Night' : 'Day'),
        pause: () => EventMonitoringActions.setPlaying(false),
        play: () => EventMonitoringActions.setPlaying(true),
        idle: () => PanelActions.holdPlayback(roll(2) === 0),
        aside: () => ApplicationActions.setRunState(true),
        back: () => ApplicationActions.setRunState(false),
        'log-out': () => {
          ServerActions.performLogout(server, ServerLoginTypes.none);
          ServerActions.performLoginSuccess(server, ServerLoginTypes.none);
        },
        'clear one': () => {
          const [held] = EventMonitoringStore.getReceivedEvents();
          if (held) EventMonitoringActions.deleteReceivedEvent(held.event);
        },
      };
      const names = Object.keys(steps);
      const rolled = names[roll(names.length)] ?? 'camera';
      // By itself, a log-out takes the focus from the live page, which fills the scroll view again.
      const isLost = !PanelStore.isLiveAside() || layout === ScrollViewLayoutType;
      const name = rolled === 'log-out' && isLost ? 'camera' : rolled;
      log.push(name);
      steps[name]?.();
      if (name === 'log-out') {
        // The log-out and log-in take effect before the recorder lists its things again, as it
        // would do later in reality.
        await pass(0);
        listAll();
      }
      // Some waits are shorter than an event needs to be read, and some longer than the 4 seconds
      // of the longest timeout, so steps meet events at different stages.
      await pass([0, 300, 1500, 5000][roll(4)]);
    }
    // Counted before the clean-up, while it is still known whether an event had the page at the
    // end.
    if (PanelStore.isLiveAside()) interruptions++;
    ApplicationActions.setRunState(false);
    PanelActions.holdPlayback(false);
    // Without a profile nothing is left for the page to show, so the own view has to return.
    // Before that the application is brought back and playback released, as the page doesn't
    // change while nobody sees it.
    EventMonitoringActions.deleteActiveProfile();
    await pass(1100);
    // The message names the seed and the steps, which is enough to play a failing round again.
    expect(describeLive(), `seed ${seed}: ${log}`).toEqual(before);
    expect(ServerStore.getServers()).toContain(server);
    // Layout and cameras are set anew for each seed. Tour, sound and focus are set only by chance,
    // so they have to be removed here or they would leak into the next round.
    TourActions.removeTour('live');
    PanelActions.removeAudioInput('live');
    PanelActions.setFocusCamera({ groupId: 'live' });
  }
  // Were no event on the page at the end of the rounds, the own view would trivially be the same.
  // More than 50 of the 150 have to end in the middle of one.
  expect(interruptions).toBeGreaterThan(50);
});
