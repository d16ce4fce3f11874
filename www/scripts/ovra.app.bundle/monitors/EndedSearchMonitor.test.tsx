/*
 * Checks the message that offers to go on with a search which a pause of the application has
 * ended: when it shows, what its button starts and what makes it go. All tests but the last begin
 * with `loseSearch`, which draws the monitor alone, shows a search on a chosen stack of pages,
 * then pauses and resumes. The last one runs the whole application against a demo recorder, with
 * the log-in held back. The message follows from effects and store changes, so the tests wait
 * before they look for it.
 */
import { Clock } from '@brinmoor/recordings';
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { startDemo } from '../../../../test/browser/demo';
import { startFakePhone } from '../../../../test/browser/fakePhone';
import { forgetRun } from '../../../../test/browser/forgetRun';
import { connectRecorder } from '../../../../test/browser/knownRecorders';
import { nextAction } from '../../../../test/browser/nextAction';
import { serverDefaults } from '../../../../test/browser/operator';
import { render } from '../../../../test/browser/render';
import { showSearch } from '../../../../test/browser/showSearch';
import { startApplication, withServices } from '../../../../test/browser/startApplication';
import { urls } from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import SearchActions, { type SearchRequest } from '../actions/SearchActions';
import ServerActions from '../actions/ServerActions';
import { runLater } from '../libs/flux/runLater';
import { type PageType, PageTypes } from '../libs/PageTypes';
import ApplicationStore from '../stores/ApplicationStore';
import CameraStore from '../stores/CameraStore';
import PanelStore from '../stores/PanelStore';
import SearchStore from '../stores/SearchStore';
import StartupStore from '../stores/StartupStore';
import { SearchManager } from '../utils/managers/SearchManager';
import { goToTime } from '../utils/search/goToTime';
import { startSearch } from '../utils/search/startSearch';
import { EndedSearchMonitor } from './EndedSearchMonitor';

const { live, search, searchSelection, listSearch, cameraDetails } = PageTypes;
const [start, end] = [new Date('2026-01-10T05:00Z'), new Date('2026-01-10T13:00Z')];
/**
 * Neither the start, the end nor the middle of the span, which is 09:00, so that a search going on
 * from one of those would be noticed.
 */
const time = new Date('2026-01-10T09:10Z');
const clock = new Clock(5.5);

const getPage = () => ApplicationStore.getCurrentPageInfo().pageId;
const getOffers = () => ApplicationStore.getState().snackbars.filter(({ id }) => id === 'endedSearch');
/**
 * The second turn comes after what the first has put off in its course.
 */
const nextTurn = () => new Promise<void>((resolve) => runLater(() => runLater(resolve)));

/**
 * Checks on the way that nothing is offered during the pause itself, while `findUser` gives
 * `busy`.
 */
async function pause(): Promise<void> {
  ApplicationActions.setRunState(true);
  await nextTurn();
  expect(getOffers()).toEqual([]);
  ApplicationActions.setRunState(false);
  await nextTurn();
}

/** Comes back from a pause to a search that was begun on the last of some pages, with others above it. */
async function loseSearch(below: readonly PageType[] = [live], above: readonly PageType[] = []) {
  const manager = new SearchManager();
  onTestFinished(() => manager.cleanup());
  // Drawn before the pause, since the monitor notes an ended search only if it hears of the pause
  // while that search is still active.
  render(<EndedSearchMonitor />);
  const recorder = connectRecorder();
  const { server, camera } = recorder;
  server.gmtOffset = 5.5;
  for (const id of [...below, search]) ApplicationActions.changePage(id);
  showSearch({ items: [camera(3), camera(1)], start, end, playFrom: time, clock });
  for (const id of above) ApplicationActions.changePage(id);
  await pause();
  return recorder;
}

beforeEach(forgetRun);

// With `searchSelection` left among the pages, above or below the search, `findUser` gives
// `searching` and the ended search is forgotten. `listSearch` and `cameraDetails` don't stand in
// the way of the offer.
test.each<{ below: PageType[]; above: PageType[]; offers: number }>([
  { below: [live], above: [], offers: 1 },
  { below: [live], above: [listSearch], offers: 1 },
  { below: [live], above: [cameraDetails], offers: 1 },
  { below: [live, searchSelection], above: [], offers: 0 }, // shows what was searched
  { below: [live], above: [searchSelection], offers: 0 },
])('a search above $below and below $above that a pause has ended is offered $offers times', async (row) => {
  await loseSearch(row.below, row.above);
  expect(getOffers()).toHaveLength(row.offers);
});

test('one tap plays on at the same moment, with the same cameras and by the same clock', async () => {
  await loseSearch();
  // Waits for the action before the tap, which may send it at once.
  const searched = nextAction(SearchActions.getSearch);
  getOffers()[0]?.button?.callback();
  const { items, ...request } = (await searched).payload as SearchRequest;
  expect(request).toMatchObject({ playFrom: time, clock });
  // Compared in order: camera 3 was first and has to stay so.
  expect(items.map(({ name }) => name)).toEqual(['Camera 3', 'Camera 1']);
  await nextTurn();
  expect([getPage(), getOffers()]).toEqual([search, []]);
});

test('the offer outlasts a second pause and a question, until its time is up', async () => {
  await loseSearch();
  await pause();
  expect(getOffers()).toHaveLength(1);
  // A question makes the user `busy`, which takes the message away but keeps in mind that the
  // search has ended. Hence the offer is back once the question is gone.
  ApplicationActions.showMessageDialog({ message: 'Delete?' });
  await nextTurn();
  expect(getOffers()).toEqual([]);
  ApplicationActions.hideMessageDialog();
  await nextTurn();
  // Does what the message does when its time is up. That forgets the ended search, so the next
  // pause, with no search active, brings no offer.
  getOffers()[0]?.timeoutCallback?.();
  await pause();
  expect(getOffers()).toEqual([]);
});

test('whoever sets up another search is offered the last one no more', async () => {
  await loseSearch();
  // Back on the live page the offer must stay away: setting up a search has forgotten the last
  // one, not just hidden its message.
  for (const id of [searchSelection, live]) {
    ApplicationActions.changePage(id);
    await nextTurn();
    expect(getOffers()).toEqual([]);
  }
});

test('nobody is offered what they may not search any more', async () => {
  const { server } = await loseSearch();
  // The only server with searched cameras is gone, so `may` allows none of the items and the
  // message is withdrawn.
  ServerActions.disableServer(server);
  await nextTurn();
  expect(getOffers()).toEqual([]);
});

test('whoever comes back from a call plays on before their recorder has its new log-in', async () => {
  const phone = startFakePhone();
  const demo = await startDemo({ recorders: ['northGate'] });
  await startApplication(withServices({ url: demo.url, serverDefaults }));
  await expect.poll(StartupStore.isComplete).toBe(true);
  await page.getByRole('button', { name: 'Menu' }).click();
  await expect.element(page.getByRole('dialog', { name: 'Main menu' })).toBeVisible(); // what comes late is there

  await expect.poll(() => CameraStore.getCameras().length).toBeGreaterThan(0);
  const now = Date.now();
  // From two hours ago to one hour ago, with the moment in the middle, 30 minutes after the start.
  const [start, moment, end] = [120, 90, 60].map((minutes) => new Date(now - minutes * 60_000));
  // To the type checker, items taken from an array may be undefined; this narrows them to dates.
  if (!start || !moment || !end) throw new Error('There is no time.');
  const isPlaying = () => SearchStore.isReady() && PanelStore.getPlaybackSpeed('search') === 1;
  startSearch({ items: CameraStore.getCameras().slice(0, 1), start, end });
  await expect.poll(isPlaying).toBe(true);
  goToTime(moment, 0);

  phone.pause();
  await expect.poll(SearchStore.isActive).toBe(false);
  // Held before the phone resumes, so that the whole way back to the search surely happens without
  // the new log-in.
  await demo.hold(urls.login);
  phone.resume();
  await expect.element(page.getByText('The search has ended.')).toBeVisible();
  expect(getPage()).toBe(live);
  await page.getByRole('button', { name: 'Continue' }).click();
  // The search has to be ready while the log-in is still held; playing is awaited only after its
  // release.
  await expect.poll(SearchStore.isReady).toBe(true);
  await demo.release(urls.login);
  await expect.poll(isPlaying).toBe(true);
  expect(Number(SearchStore.getTime()) - Number(moment)).toBeLessThan(10_000);
});
