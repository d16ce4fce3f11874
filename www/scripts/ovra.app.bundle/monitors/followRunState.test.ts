/*
 * Drives followRunState with a fake phone and window events, and checks whether the application
 * counts as paused and whether the tour plays. Each test begins with startTour, which starts the
 * following and sets up the tour that getState reads. Sharing, idling and a pause by the user are
 * mixed in to show what holds the tour and what ends when the phone resumes.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { startFakePhone } from '../../../../test/browser/fakePhone';
import { forgetRun } from '../../../../test/browser/forgetRun';
import { passTime, stopClock } from '../../../../test/browser/stopClock';
import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import TourActions from '../actions/TourActions';
import { appFlux } from '../libs/appFlux';
import { type PageType, PageTypes } from '../libs/PageTypes';
import ApplicationStore from '../stores/ApplicationStore';
import TourStore from '../stores/TourStore';
import { tourSuspension } from '../utils/managers/suspensions';
import { followRunState } from './followRunState';

/** A phone whose live page runs a tour, with further pages opened from there. */
function startTour(...pages: readonly PageType[]) {
  const phone = startFakePhone();
  onTestFinished(forgetRun);
  // followRunState starts at once; only the function it returns waits for the end of the test.
  onTestFinished(followRunState());
  ApplicationActions.setAcceptedEula(true);
  for (const page of [PageTypes.live, ...pages]) ApplicationActions.changePage(page);
  TourActions.setTour({ id: 'live', tour: new KZWEB2.Tour('Round'), itemId: 'Round' });
  return phone;
}

/**
 * The id 'live' has to match the one that startTour gives to setTour.
 */
const getState = () => ({
  isPaused: ApplicationStore.isAppPaused(),
  isTouring: TourStore.getActiveTourPlayState('live'),
});

// Here isTouring is the state during the pause. After resuming, the tour must play in all three
// cases.
test.each([
  { where: 'the live page', pages: [], isTouring: false },
  { where: 'a search, which it leaves for the live page,', pages: [PageTypes.search], isTouring: false },
  { where: 'another page', pages: [PageTypes.configuration], isTouring: true },
])('a pause on $where leaves the tour running: $isTouring', ({ pages, isTouring }) => {
  const phone = startTour(...pages);
  phone.pause();
  // A repeated pause must not count twice, as a single resume has to undo both.
  phone.pause();
  expect(getState()).toEqual({ isPaused: true, isTouring });
  phone.resume();
  expect(getState()).toEqual({ isPaused: false, isTouring: true });
});

test('a tour that the user has paused stays paused', () => {
  const phone = startTour();
  TourActions.pauseTour('live');
  phone.pause();
  phone.resume();
  expect(getState()).toEqual({ isPaused: false, isTouring: false });
});

// Each reason holds the tour by itself, so releasing 'idle' during the pause changes nothing yet.
test('a tour that stands still for two reasons goes on when both have ended', () => {
  const phone = startTour();
  tourSuspension.suspend('idle');
  phone.pause();
  tourSuspension.release('idle');
  expect(getState().isTouring).toBe(false);
  phone.resume();
  expect(getState().isTouring).toBe(true);
});

test('the share sheet is no pause, but the end of the page is', () => {
  const phone = startTour();
  ApplicationActions.setSharingState(true);
  phone.pause();
  expect(getState()).toEqual({ isPaused: false, isTouring: true });
  window.dispatchEvent(new Event('beforeunload')); // which may be broken off
  expect(getState()).toEqual({ isPaused: false, isTouring: true });
  // Unlike beforeunload, pagehide counts as a pause even while sharing, yet the tour is still
  // reported as playing.
  window.dispatchEvent(new Event('pagehide'));
  expect(getState()).toEqual({ isPaused: true, isTouring: true });
});

test.each([
  { minutes: 1, pauses: 0 },
  { minutes: 60, pauses: 1 },
])('who comes back from sharing after $minutes min has paused $pauses times', ({ minutes, pauses }) => {
  stopClock();
  const phone = startTour();
  const runStates: boolean[] = [];
  // Listening begins after startTour, so run states set while starting are not recorded.
  onTestFinished(
    appFlux.listenTo(ApplicationActions.setRunState, (isPaused) => void runStates.push(isPaused)),
  );
  ApplicationActions.setSharingState(true);
  phone.pause();
  passTime(minutes * 60_000);
  phone.resume();
  // One pause gives [true, false] and none gives []. After 60 minutes of sharing, a pause and its
  // end must both have been reported by the time the user is back; after 1 minute, neither.
  expect(runStates).toEqual(Array(pauses).fill([true, false]).flat());
  expect(getState()).toEqual({ isPaused: false, isTouring: true });
});

// The order matters: sharing that begins during a pause does not lift it, whereas sharing that
// begins before keeps the pause from counting.
test('whoever comes back to a share sheet that has opened behind their back finds the application running', () => {
  const phone = startTour();
  phone.pause();
  ApplicationActions.setSharingState(true);
  expect(getState()).toEqual({ isPaused: true, isTouring: false });
  phone.resume();
  expect(getState()).toEqual({ isPaused: false, isTouring: true });
});

// The first word happens while the share sheet is open, the others after it has closed. The const
// assertion keeps the words literal, so that they can pick methods of the phone.
test.each([
  { what: 'closes the share sheet', words: ['pause', 'resume'], isPaused: false },
  { what: 'leaves it for another application', words: ['pause'], isPaused: true },
] as const)('whoever $what has paused: $isPaused', ({ words: [first, ...others], isPaused }) => {
  stopClock();
  const phone = startTour();
  ApplicationActions.setSharingState(true);
  phone[first]();
  ApplicationActions.setSharingState(false);
  expect(getState().isPaused).toBe(false); // the phone may be about to say that the user is back
  for (const word of others) phone[word]();
  // A pause held back by sharing takes effect only some time after sharing ends. With 'pause'
  // alone the application is paused within these 1000 ms; a 'resume' before that leaves it
  // running.
  vi.advanceTimersByTime(1000);
  expect(getState()).toEqual({ isPaused, isTouring: !isPaused });
});

test('a page that the browser brings back from its cache runs again', () => {
  startTour();
  window.dispatchEvent(new Event('pagehide'));
  // persisted marks a page restored from the cache, where scripts go on with their old state, so
  // the pause set by pagehide would otherwise remain.
  window.dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true }));
  expect(getState().isPaused).toBe(false);
});
