/*
 * Plays idle time on a stopped clock, with `IdleTimeout` and its two dialogs mounted together over
 * the application's stores. The set-up before each test gives live video that plays and a period
 * of one minute; a test then lets seconds pass, sends browser events or changes a store. The
 * result is read from the text of the notice and from the stores, above all from the live playback
 * speed. With one minute the countdown appears after 30 s without activity and the streams stop
 * after 60 s, so the seconds in the tests are distances from these two marks.
 */
import { PlaybackState } from '@brinmoor/renderer';
import { type ReactNode, StrictMode } from 'react';
import { flushSync } from 'react-dom';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { addService } from '../../../test/browser/addService';
import { startFakePhone } from '../../../test/browser/fakePhone';
import { finger } from '../../../test/browser/finger';
import { listRecorder } from '../../../test/browser/knownRecorders';
import { render } from '../../../test/browser/render';
import { passTime, stopClock } from '../../../test/browser/stopClock';
import * as KZWEB2 from '../api-v2';
import ApplicationActions from './actions/ApplicationActions';
import PanelActions from './actions/PanelActions';
import SearchActions from './actions/SearchActions';
import ServiceActions from './actions/ServiceActions';
import SettingsActions from './actions/SettingsActions';
import StartupActions from './actions/StartupActions';
import TourActions from './actions/TourActions';
import { InactivityCountdownDialog } from './dialogs/InactivityCountdownDialog';
import { InactivityTimeoutDialog } from './dialogs/InactivityTimeoutDialog';
import { noteOutsideActivity } from './host/deviceActivity';
import { forgetListenerOptions } from './host/fake/forgetListenerOptions';
import { IdleTimeout } from './IdleTimeout';
import { appFlux } from './libs/appFlux';
import { PageTypes } from './libs/PageTypes';
import { HardwareBackButtonMonitor } from './monitors/HardwareBackButtonMonitor';
import { carryOut } from './monitors/videoPush/carryOut';
import ApplicationStore from './stores/ApplicationStore';
import PanelStore from './stores/PanelStore';
import TourStore from './stores/TourStore';
import { Camera } from './types/Camera';

const DISCONNECTED = 'Live streams have disconnected due to inactivity.';
const LAST_SECOND = 'Live streams will disconnect in 1 second due to inactivity.';
const countdownAt = (seconds: number) =>
  `Live streams will disconnect in ${seconds} seconds due to inactivity`;

/**
 * Both dialogs begin with these words, so one query finds either. It gives undefined when neither
 * is shown, which is what the tests compare with.
 */
const getNotice = () => page.getByText(/^Live streams/).query()?.textContent;
const getLiveSpeed = () => PanelStore.getPlaybackSpeeds().live;
const setPanelState = (state: PlaybackState) => PanelActions.setPanelPlaybackState('live', 0, state);
const setMinutes = (time: number, enabled = true) =>
  flushSync(() => SettingsActions.loadStorageData({ video: { inactivityTimeout: { time, enabled } } }));
/**
 * The flush makes React draw what the event has changed before the next line looks at it.
 */
const fire = (target: EventTarget, event: Event) => flushSync(() => target.dispatchEvent(event));
/**
 * This event doesn't bubble, so a listener above the body hears it only if it listens in the
 * capture phase. The same holds for the mouse moves below.
 */
const pressKey = () => fire(document.body, new KeyboardEvent('keydown'));
const moveMouse = (clientX: number) => fire(document.body, new PointerEvent('pointermove', { clientX }));

/** Second by second, so that a dialog that appears meanwhile counts along. */
function passSeconds(seconds: number) {
  for (let passed = 0; passed < seconds; passed++) passTime(1000);
}

/**
 * Strict mode runs effects, cleans them up and runs them again in development, so a watch that
 * left a timer or listener behind would show up here. `content` stands beside the dialogs, as a
 * page would.
 */
const watchVideo = (content?: ReactNode) =>
  render(
    <StrictMode>
      {content}
      <InactivityCountdownDialog />
      <InactivityTimeoutDialog />
      <IdleTimeout />
    </StrictMode>,
  );

function receiveView() {
  const { server } = listRecorder(addService('http://gate.example'));
  const item = new KZWEB2.ViewSlotItem(1, server, KZWEB2.Camera, 0);
  const view = new KZWEB2.View('', new KZWEB2.ViewFolder(), [item], 1);
  flushSync(() => carryOut([new KZWEB2.VideoPushMessage(null, 'Gate', view)], () => true));
}

function openSearch() {
  SearchActions.getSearch({ items: [new Camera()], start: new Date(), end: new Date() });
  ApplicationActions.changePage(PageTypes.search);
}

// Settings and start-up are not among the recycled stores, so both are set anew here, or a test
// that switches them off would spoil the next one. Together these lines meet every condition for a
// disconnect.
beforeEach(() => {
  appFlux.recycle('ApplicationStore', 'PanelStore', 'SearchStore', 'TourStore');
  stopClock();
  setMinutes(1);
  StartupActions.completeStartup();
  setPanelState(PlaybackState.ok);
});

test('a countdown warns, then every group stops, and the next activity gives each its speed back', () => {
  // One group gets a speed other than 1, so that giving every group the same speed at the end
  // would fail the comparison with `speeds`.
  PanelActions.setPlaybackSpeed('cameraDetails', 2);
  const speeds = PanelStore.getPlaybackSpeeds();
  watchVideo();
  passSeconds(29);
  expect(getNotice()).toBe(undefined);
  passSeconds(1);
  expect(getNotice()).toBe(countdownAt(30));
  passSeconds(10);
  expect(getNotice()).toBe(countdownAt(20));

  pressKey();
  expect(getNotice()).toBe(undefined);
  passSeconds(30);
  expect(getNotice()).toBe(countdownAt(30));
  passSeconds(29);
  expect([getNotice(), getLiveSpeed()]).toEqual([LAST_SECOND, 1]);
  passSeconds(1);
  expect(getNotice()).toBe(DISCONNECTED);
  // The set folds equal speeds together: it equals {0} only if no group at all still plays.
  expect(new Set(Object.values(PanelStore.getPlaybackSpeeds()))).toEqual(new Set([0]));
  expect(vi.getTimerCount()).toBe(0);

  pressKey();
  expect([getNotice(), PanelStore.getPlaybackSpeeds()]).toEqual([undefined, speeds]);
});

// Each case takes away one condition that the set-up has met. The first three make `isArmed`
// false; the last two leave it true, so the watch runs and has to find out by itself that no live
// video is shown.
test.each([
  { when: 'it is switched off', arrange: () => setMinutes(1, false) },
  { when: 'the time is 0', arrange: () => setMinutes(0) },
  { when: 'the start is not complete', arrange: () => appFlux.recycle('StartupStore') },
  { when: 'no video plays', arrange: () => setPanelState(PlaybackState.noVideo) },
  { when: 'a search is shown', arrange: openSearch },
])('nothing is shown or stopped while $when', ({ arrange }) => {
  arrange();
  watchVideo();
  // The first look comes at 31 s, when a countdown would be up, and the second at 62 s, when the
  // streams would have stopped.
  for (const seconds of [31, 31]) {
    passSeconds(seconds);
    expect([getNotice(), getLiveSpeed()]).toEqual([undefined, 1]);
  }
});

// The search is still open in its store, but the page shown last is one with live video, and that
// decides.
test('live video over a search is disconnected like any other', () => {
  openSearch();
  ApplicationActions.changePage(PageTypes.videoPush);
  watchVideo();
  passSeconds(60);
  expect([getNotice(), getLiveSpeed()]).toEqual([DISCONNECTED, 0]);
});

// The time without video must not count. After 45 s of it, a period that ran on would stop the new
// video 15 s later; here it gets its full 60 s.
test.each([45, 600])(
  'video that begins after %i seconds without any gets a period of its own',
  async (seconds) => {
    setPanelState(PlaybackState.noVideo);
    watchVideo();
    passSeconds(seconds);
    setPanelState(PlaybackState.ok);
    await Promise.resolve();
    passSeconds(59);
    expect([getNotice(), getLiveSpeed()]).toEqual([LAST_SECOND, 1]);
    passSeconds(1);
    expect([getNotice(), getLiveSpeed()]).toEqual([DISCONNECTED, 0]);
  },
);

// Activity after 20 s starts a new period, so 40 s later the countdown has 20 s left. Without it
// the 60 s are full and the streams have stopped.
test.each([
  { what: 'a mouse that moves', happen: () => moveMouse(11), counts: true },
  { what: 'the wheel', happen: () => fire(document.body, new WheelEvent('wheel')), counts: true },
  { what: 'the back button', happen: () => startFakePhone().pressBack(), counts: true },
  { what: 'coming back to the application', happen: () => startFakePhone().resume(), counts: true },
  { what: 'opening a notification of the phone', happen: noteOutsideActivity, counts: true },
  { what: 'a view that somebody sends', happen: receiveView, counts: true },
  { what: 'turning the phone', happen: () => fire(window, new Event('orientationchange')), counts: true },
  { what: 'a mouse that rests', happen: () => moveMouse(10), counts: false },
  { what: 'a video that pauses', happen: () => fire(document.body, new Event('pause')), counts: false },
  { what: 'a video of a new size', happen: () => fire(document.body, new Event('resize')), counts: false },
])('$what is activity: $counts', async ({ happen, counts }) => {
  watchVideo();
  // Gives the mouse a known place: 11 is then a move, while a second event at 10 is a mouse at
  // rest.
  moveMouse(10);
  passSeconds(20);
  happen();
  await vi.advanceTimersByTimeAsync(0); // a view waits for its turn
  passSeconds(40);
  expect(getNotice()).toBe(counts ? countdownAt(20) : DISCONNECTED);
});

// A held pointer sends no further events, so 100 s pass here in silence. The period starts at the
// release, and the countdown comes 30 s after that.
test('who speaks with a button held is there until they let it go', () => {
  watchVideo();
  fire(document.body, new PointerEvent('pointerdown', { bubbles: true, pointerId: 1, isPrimary: true }));
  passSeconds(100);
  expect(getNotice()).toBe(undefined);
  fire(document.body, new PointerEvent('pointerup', { bubbles: true, pointerId: 1, isPrimary: true }));
  passSeconds(29);
  expect(getNotice()).toBe(undefined);
  passSeconds(1);
  expect(getNotice()).toBe(countdownAt(30));
});

test('a moving mouse sets no timer, and a new time applies from the next activity', () => {
  setMinutes(5);
  watchVideo();
  // Spied on after mounting, so that the timer which starts the watch isn't counted, and restored
  // before the clock moves on.
  const setTimer = vi.spyOn(window, 'setTimeout');
  for (let x = 0; x < 100; x++) moveMouse(x);
  expect(setTimer).not.toHaveBeenCalled();
  setTimer.mockRestore();

  setMinutes(1);
  // 90 s would be too long for the new minute, but the period under way still has its five.
  passSeconds(90);
  expect(getNotice()).toBe(undefined);
  pressKey();
  passSeconds(60);
  expect(getNotice()).toBe(DISCONNECTED);
});

// At 35 s the countdown is already up when the video ends. It runs out without a disconnect: no
// second notice follows, and the live speed stays 1.
test('a countdown whose video has ended closes by itself', () => {
  watchVideo();
  passSeconds(35);
  setPanelState(PlaybackState.noVideo);
  passSeconds(25);
  expect(getNotice()).toBe(LAST_SECOND);
  passSeconds(1);
  expect([getNotice(), getLiveSpeed()]).toEqual([undefined, 1]);
});

// A tour that the user had paused must not start when the notice goes, so the state from before
// the disconnect has to be remembered.
test.each([true, false])('a tour stands still meanwhile, and goes on if it was playing: %s', (wasPlaying) => {
  TourActions.setTour({ id: 'live', itemId: 'Gates', tour: {} as KZWEB2.Tour });
  (wasPlaying ? TourActions.resumeTour : TourActions.pauseTour)('live');
  watchVideo();
  passSeconds(60);
  expect(TourStore.getActiveTourPlayState('live')).toBe(false);
  pressKey();
  expect(TourStore.getActiveTourPlayState('live')).toBe(wasPlaying);
});

// Two reasons hold the live group at 0 here. Ending the inactivity first leaves the log-in in
// force, so the speed returns only when the refresh is over as well.
test('video that waits for a new log-in as well comes back when both have ended', () => {
  const { server, camera } = listRecorder(addService('http://gate.example'));
  PanelActions.setCamera({ id: 'live', slot: 0, camera: camera(1) });
  setPanelState(PlaybackState.ok);
  watchVideo();
  passSeconds(60);
  ServiceActions.setRefreshing(server.service, true);
  pressKey();
  expect([getNotice(), getLiveSpeed()]).toEqual([undefined, 0]);
  ServiceActions.setRefreshing(server.service, false);
  expect(getLiveSpeed()).toBe(1);
});

// `isArmed` turns false, so the cleanup of the effect stops the watch, which has to close the
// notice, give the speeds back and leave no timer.
test('switching it off leaves nothing stopped or shown', () => {
  watchVideo();
  passSeconds(60);
  setMinutes(1, false);
  expect([getNotice(), getLiveSpeed(), vi.getTimerCount()]).toEqual([undefined, 1, 0]);
});

// The button has the focus, so Enter would press it if the key that ends the notice went through.
// The single click counted at the end is that of the second Enter, which also shows that the
// button has the focus again.
test.each([
  { by: 'tap', act: (button: Element) => finger.tap(button) },
  { by: 'key', act: () => userEvent.keyboard('{Enter}') },
])('the $by that ends the notice does nothing else; the next one does', async ({ act }) => {
  const onClick = vi.fn();
  watchVideo(<input type="button" value="Open the gate" onClick={onClick} />);
  const button = page.getByRole('button').element();
  button.focus();
  passSeconds(60);
  await act(button);
  await expect.poll(getNotice).toBe(undefined);

  await userEvent.keyboard('{Enter}');
  expect(onClick).toHaveBeenCalledOnce();
});

// After 30 s the countdown is up, after 60 s the notice of the disconnect. The open drawer is what
// the back button would close next, so it tells whether the first press went further than the
// notice.
test.each([30, 60])('after %i s the back button only takes the notice away', (seconds) => {
  const phone = startFakePhone();
  forgetListenerOptions();
  // Removes the document's own `addEventListener`, so that the inherited one applies again in
  // later tests.
  onTestFinished(() => void Reflect.deleteProperty(document, 'addEventListener'));
  watchVideo(<HardwareBackButtonMonitor />);
  ApplicationActions.showNavigationDrawer(true);
  passSeconds(seconds);
  flushSync(() => phone.pressBack());
  expect([getNotice(), ApplicationStore.getNavigationDrawerState()]).toEqual([undefined, true]);
  phone.pressBack();
  expect([ApplicationStore.getNavigationDrawerState(), phone.exits]).toEqual([false, 0]);
});
