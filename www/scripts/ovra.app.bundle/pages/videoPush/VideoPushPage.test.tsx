/*
 * Runs the page in a real browser through PageRouter, with the stores filled by actions as the app
 * would do it. openPage sets up cameras, sound and a tour, watchMotion adds a profile with events
 * to trigger, and getPageAfter moves the stopped clock and reports the current page. leaveDisplay
 * combines them into a display that nobody has touched for longer than the shortest stay of 30
 * seconds. Tests that count time have to stop the clock before they call getPageAfter.
 */
import { RendererContextWrapper } from '@brinmoor/renderer';
import { StrictMode } from 'react';
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { finger, middleOf } from '../../../../../test/browser/finger';
import { connectRecorder } from '../../../../../test/browser/knownRecorders';
import { render } from '../../../../../test/browser/render';
import { passTime, stopClock } from '../../../../../test/browser/stopClock';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import HostDeviceActions from '../../actions/HostDeviceActions';
import PanelActions from '../../actions/PanelActions';
import ServiceActions from '../../actions/ServiceActions';
import StartupActions from '../../actions/StartupActions';
import TourActions from '../../actions/TourActions';
import { noteOutsideActivity } from '../../host/deviceActivity';
import { PageTypes } from '../../libs/PageTypes';
import { LayoutTypes } from '../../libs/video/LayoutTypes';
import { carryOut } from '../../monitors/videoPush/carryOut';
import { PageRouter } from '../../PageRouter';
import ApplicationStore from '../../stores/ApplicationStore';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import PanelStore from '../../stores/PanelStore';
import TourStore from '../../stores/TourStore';
import { clearTheWay } from '../../utils/clearTheWay';
import { EventDisplay } from '../../utils/eventMonitoring/EventDisplay';

const id = 'videoPush';
/**
 * With exact, a name has to match as a whole, so that 'Back' doesn't also find a longer label that
 * contains it.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });
/** By its camera, also once its name tells that no picture has come. */
const panel = (camera: string) => page.getByRole('button', { name: new RegExp(`^${camera}(,|$)`) });

// The stores are shared by all tests here, so what one leaves behind would show up in the next.
beforeEach(() => ApplicationActions.resetAllData());

/** Shows two cameras, with sound and a tour. */
async function openPage() {
  const recorder = connectRecorder();
  const { camera, audioDevice } = recorder;
  HostDeviceActions.audioPlaybackSupported(true);
  noteOutsideActivity();
  PanelActions.setLayout({ id, layout: LayoutTypes[1] });
  PanelActions.setCameras({ id, cameras: [0, 1].map((slot) => ({ slot, camera: camera(slot) })) });
  PanelActions.setAudioInput({ id, audioDevice });
  TourActions.setTour({ id, tour: new KZWEB2.Tour('Round'), itemId: 'Round' });
  ApplicationActions.changePage(PageTypes.videoPush);
  // StrictMode has React run the effects' cleanups once right after mounting in development. The
  // sound set above survives that because leavePage does nothing while the current page is still
  // videoPush.
  render(
    <StrictMode>
      <RendererContextWrapper playbackEngines={[]} onSelectSource={() => null}>
        <div style={{ position: 'fixed', inset: 0 }}>
          <PageRouter />
        </div>
      </RendererContextWrapper>
    </StrictMode>,
  );
  // The router may need a moment to load the page, so nothing is handed back before a panel can be
  // seen.
  await expect.element(panel('Camera 0')).toBeVisible();
  return recorder;
}

test('the sound that was sent plays until the page is left', async () => {
  await openPage();
  expect(PanelStore.getAudioInput(id)).toBeDefined();
  ApplicationActions.changePage(PageTypes.live);
  // Polled, since leavePage defers the removal of the sound. The cameras stay: leaving by another
  // way than the menu doesn't clear them.
  await expect.poll(() => PanelStore.getAudioInput(id)).toBe(undefined);
  expect(PanelStore.getCameras(id)).toHaveLength(2);
});

test('whoever holds a panel can leave, and takes nothing along', async () => {
  await openPage();
  await finger.hold(panel('Camera 0').element());
  await expect.element(page.getByRole('dialog', { name: 'Camera 0' })).toBeVisible();
  const rows = page.getByRole('dialog').getByRole('button').elements();
  // Compares the order as well as the texts. The menu has an item each for audio input and output,
  // but openPage sets an input alone, and a single 'Clear Audio' is expected.
  expect(rows.map(({ textContent }) => textContent)).toEqual([
    'Leave VideoPush',
    'Camera Details',
    'Full Screen',
    'Clear Panel',
    'Clear Audio',
    'Clear All',
    'Cancel',
  ]);
  await button('Leave VideoPush').click();
  // The three checks after this one cover what the menu's leave handler does besides changing the
  // page: it closes the menu, empties the panels and removes the tour.
  expect(ApplicationStore.getCurrentPageInfo().pageId).toBe(PageTypes.live);
  expect(ApplicationStore.getContextMenuDisplay()).toBe(false);
  expect(PanelStore.getCameras(id)).toEqual([]);
  expect(TourStore.getActiveTourId(id)).toBe(undefined);
});

test('a panel that is being dragged falls on nothing that has come meanwhile', async () => {
  await openPage();
  // The finger must not start before the panel offers to be moved, or the slide would be no drag.
  await expect.element(button('Move Camera 0')).toBeInTheDocument();
  const [from, to] = [middleOf(panel('Camera 0').element()), middleOf(panel('Camera 1').element())];
  // A first short slide of 20 pixels begins the drag, and the move then carries the panel over the
  // other one.
  await finger.slide(from, { x: from.x + 20, y: from.y });
  await finger.move(to);
  // The missing back button proves that the drag is on, as the header then draws its drag bar
  // instead.
  await expect.element(button('Back')).not.toBeInTheDocument();
  // Ends the drag while the finger is still down. The release that follows must not count as a
  // drop, so both cameras keep their places.
  clearTheWay(id);
  await expect.element(button('Back')).toBeVisible();
  await finger.up();
  expect(PanelStore.getCameras(id).map(({ camera }) => camera.name)).toEqual(['Camera 0', 'Camera 1']);
});

/**
 * Runs a profile that shows a camera as soon as something moves before it, and gives the way to have that happen.
 *
 * @param otherwise the id of the camera that it shows by default
 */
function watchMotion(
  { server }: ReturnType<typeof connectRecorder>,
  timeout = 0,
  otherwise?: string,
): (camera?: number) => void {
  const profile = new KZWEB2.EventMonitorProfile(server.service, 'Night', 0, '', true);
  const { EventMonitorLinkSourceTypes: sources, EventMonitorLinkTargetTypes: targets } = KZWEB2;
  const from = new KZWEB2.EventMonitorLinkSource(server.sessionId, '', sources.VideoMotion);
  const to = new KZWEB2.EventMonitorLinkTarget(server.sessionId, '', targets.Video);
  const link = new KZWEB2.EventMonitorLink(server.service, profile, 'motion', from, to, 0, false, timeout);
  const byDefault = new KZWEB2.EventMonitorLink(
    server.service,
    profile,
    'default',
    new KZWEB2.EventMonitorLinkSource(server.sessionId, '', sources.Default),
    new KZWEB2.EventMonitorLinkTarget(server.sessionId, otherwise, targets.Video),
  );
  // The motion link has to stay first, because the returned function takes the first link of the
  // active profile for its events. The default link is added only if a camera for it was given.
  profile.events = otherwise ? [link, byDefault] : [link];
  EventMonitoringActions.fetchProfilesSuccess(server, [profile]);
  EventMonitoringActions.setActiveProfile(profile);
  return (camera = 5) => {
    // Prefers the link that the store holds by now and falls back to the local one if no profile
    // is active or it has no links. The camera number travels with the event, so one link serves
    // for all cameras.
    const [known = link] = EventMonitoringStore.getActiveProfile()?.events ?? [];
    const event = new KZWEB2.EventMonitorLinkEvent(known, camera);
    EventMonitoringActions.addReceivedEvents({ events: [event], time: new Date() });
  };
}

/** Lets so many milliseconds pass, a second at a time, and tells where the user is then. */
async function getPageAfter(milliseconds: number): Promise<string> {
  // Runs once more at a rest of 0, so that getPageAfter(0) still lets due timers and promises have
  // their turn. For 20000 that makes twenty steps of 1000 and one of 0.
  for (let rest = milliseconds; rest >= 0; rest -= 1000) {
    passTime(Math.min(rest, 1000));
    // Promises don't settle by moving the clock. Ten turns after each step let short chains of
    // them finish before the next second passes.
    for (let turn = 0; turn < 10; turn++) await Promise.resolve();
  }
  return ApplicationStore.getCurrentPageInfo().pageId;
}

test('an event that nobody would see here leads to the live page, but not from under whoever looks at what was sent', async () => {
  stopClock();
  const move = watchMotion(await openPage());
  move();
  // The stay of 30 seconds counts from the last touch. The event waits at 20 seconds, the tap
  // starts the count anew, 20 seconds after it the page is still there, and at 31 it has given
  // way.
  expect(await getPageAfter(20_000)).toBe(PageTypes.videoPush);
  await finger.tap(panel('Camera 0').element());
  expect(await getPageAfter(20_000)).toBe(PageTypes.videoPush);
  expect(await getPageAfter(11_000)).toBe(PageTypes.live);

  // What they have seen there keeps nobody from looking at the next view.
  EventMonitoringActions.readEvents(EventMonitoringStore.getReceivedEvents().map(({ event }) => event));
  ApplicationActions.changePage(PageTypes.videoPush);
  await expect.element(panel('Camera 0')).toBeVisible();
  // A whole hour passes without a change, as the event was marked as read and a read one isn't
  // awaited.
  expect(await getPageAfter(3_600_000)).toBe(PageTypes.videoPush);
  move();
  // No new stay of 30 seconds is needed here: nobody has touched the display since, so the
  // handover still follows the stores and reacts at once.
  expect(await getPageAfter(0)).toBe(PageTypes.live);
});

/** Shows what was sent while a profile runs, with nobody at the display. */
async function leaveDisplay(otherwise?: string) {
  // Stopped before the page opens, so that its idle timer runs on the stopped clock from the
  // start.
  stopClock();
  const recorder = await openPage();
  const move = watchMotion(recorder, 10, otherwise);
  StartupActions.completeStartup();
  const display = new EventDisplay();
  // The display goes on following events until it is stopped, and would otherwise reach into later
  // tests.
  onTestFinished(() => display.stop());
  // One second more than the shortest stay, so events may take the display from here on.
  await getPageAfter(31_000);
  return { ...recorder, move };
}

const getShown = (groupId: string) => PanelStore.getCameras(groupId).map(({ camera }) => camera.name);

test('what happens behind a sent view has its full time on the live page, and what can show nothing leads nowhere', async () => {
  const { move } = await leaveDisplay();
  move(99);
  // Camera 99 can't be shown, so the page stays although nobody is there, and the event remains
  // unacknowledged.
  expect(await getPageAfter(20_000)).toBe(PageTypes.videoPush);
  expect(EventMonitoringStore.getReceivedEvents()).toMatchObject([{ acknowledged: false }]);

  await finger.tap(panel('Camera 0').element());
  move();
  move(99);
  // After the tap the events wait again: 25 seconds are too few, 31 are enough.
  expect(await getPageAfter(25_000)).toBe(PageTypes.videoPush);
  expect(await getPageAfter(6000)).toBe(PageTypes.live);
  // The profile's timeout of 10 counts from the switch at about 30 seconds, not from the event at
  // 0. At 38 seconds the camera is still shown, at 43 it is gone.
  await getPageAfter(7000);
  expect(getShown('live')).toEqual(['Camera 5']);
  await getPageAfter(5000);
  expect(getShown('live')).toEqual([]);
});

test.each([{ otherwise: undefined }, { otherwise: '2' }])(
  'what was sent is back with its sound and tour once all events are over (by default: camera $otherwise)',
  async ({ otherwise }) => {
    const { move } = await leaveDisplay(otherwise);
    // Kept to compare the whole content of the group after the return, not just its cameras.
    const before = PanelStore.getContent(id);
    move();
    expect(await getPageAfter(8000)).toBe(PageTypes.live);
    move(4);
    expect(await getPageAfter(9000)).toBe(PageTypes.live);
    await getPageAfter(3000);
    move(3); // somebody walks on: nobody wants the display to go back and forth with them
    // The third event comes at 20 seconds and ends at about 30, and the lull of 5 seconds lasts
    // until about 35. So the page is still live at 29 and back at 36.
    expect(await getPageAfter(9000)).toBe(PageTypes.live);
    expect(await getPageAfter(7000)).toBe(PageTypes.videoPush);
    await expect.element(panel('Camera 0')).toBeVisible();
    expect(PanelStore.getContent(id)).toEqual(before);
    expect(TourStore.getActiveTourId(id)).toBe('Round');

    move();
    expect(await getPageAfter(0)).toBe(PageTypes.live);
    // The way back works more than once: 10 seconds of event and 5 of lull are over by 16.
    expect(await getPageAfter(16_000)).toBe(PageTypes.videoPush);
  },
);

// The two ways in which a return is called off. A touch on the live page ends the handover, and
// without the web service there is nothing left to come back to.
test.each([
  { after: 'somebody has touched the display', change: () => finger.tap(document.body) },
  {
    after: 'its web service was given up',
    change: ({ server }: ReturnType<typeof connectRecorder>) => ServiceActions.deleteService(server.service),
  },
])('nothing that was sent comes back once $after', async ({ change }) => {
  const recorder = await leaveDisplay();
  recorder.move();
  expect(await getPageAfter(5000)).toBe(PageTypes.live);
  await change(recorder);
  // Without the change, the page would have been back after about 15 seconds, so a minute leaves
  // ample room.
  expect(await getPageAfter(60_000)).toBe(PageTypes.live);
});

test('a view that is sent during an event is shown at once, with its own sound, and comes back in place of the one before', async () => {
  const { server, audioDevice, move } = await leaveDisplay();
  move();
  expect(await getPageAfter(5000)).toBe(PageTypes.live);
  const camera = new KZWEB2.ViewSlotItem(3, server, KZWEB2.Camera);
  const sound = new KZWEB2.ViewSlotItem(audioDevice.id, server, KZWEB2.AudioDevice);
  const view = new KZWEB2.View('Gate', new KZWEB2.ViewFolder(0, '', 0), [camera, sound], 1);
  carryOut([new KZWEB2.VideoPushMessage(null, 'Gate', view)], () => true);
  // The new view doesn't wait for the end of the event that is running.
  expect(await getPageAfter(5000)).toBe(PageTypes.videoPush);
  expect([getShown(id), PanelStore.getAudioInput(id)?.name]).toEqual([['Camera 3'], 'Intercom']);

  move(4);
  // A new view gets its own shortest stay: 25 seconds after it came it still holds out against the
  // event, at 31 it gives way. Event and lull then end at about 45, before the last look at 47.
  expect(await getPageAfter(20_000)).toBe(PageTypes.videoPush);
  expect(await getPageAfter(6000)).toBe(PageTypes.live);
  expect(await getPageAfter(16_000)).toBe(PageTypes.videoPush);
  expect([getShown(id), PanelStore.getAudioInput(id)?.name]).toEqual([['Camera 3'], 'Intercom']);
});

test('an alarm that comes while streams are stopped waits for somebody, and so does what was sent', async () => {
  const { move } = await leaveDisplay();
  PanelActions.holdPlayback(true);
  move();
  // An event would normally be over and the page back after some 15 seconds. With playback held,
  // the event keeps its turn, so no lull begins.
  expect(await getPageAfter(60_000)).toBe(PageTypes.live);
  // The touch on the live page ends the handover. The camera then appears once playback is
  // released, and the sent view doesn't return over it.
  await finger.tap(document.body);
  PanelActions.holdPlayback(false);
  await getPageAfter(5000);
  expect(getShown('live')).toEqual(['Camera 5']);
});
