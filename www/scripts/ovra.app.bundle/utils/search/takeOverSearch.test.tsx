/*
 * Checks what a search leaves for the next one to be set up, its cameras and its time, and which
 * pages then lie on the way back. The tests drive the real stores through actions, buttons, the
 * main menu and a fake phone, while a `SearchManager` runs beside them. They then compare the
 * selection, the page history and whether the search is still active.
 */
import { Clock, deviceClock, Moment } from '@brinmoor/recordings';
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { connectRecorder } from '../../../../../test/browser/knownRecorders';
import { nextAction } from '../../../../../test/browser/nextAction';
import { render } from '../../../../../test/browser/render';
import { showSearch } from '../../../../../test/browser/showSearch';
import ApplicationActions from '../../actions/ApplicationActions';
import SearchActions from '../../actions/SearchActions';
import SearchSelectionActions from '../../actions/SearchSelectionActions';
import ServerActions from '../../actions/ServerActions';
import { BackButton } from '../../header/BackButton';
import { NewSearchButton } from '../../header/NewSearchButton';
import { runLater } from '../../libs/flux/runLater';
import { PageTypes } from '../../libs/PageTypes';
import { HardwareBackButtonMonitor } from '../../monitors/HardwareBackButtonMonitor';
import { openEntry } from '../../navigationdrawer/openEntry';
import ApplicationStore from '../../stores/ApplicationStore';
import SearchSelectionStore from '../../stores/SearchSelectionStore';
import SearchStore from '../../stores/SearchStore';
import { Camera, recorderCameraOf } from '../../types/Camera';
import { SearchManager } from '../managers/SearchManager';
import { leaveSearch } from './leaveSearch';
import { openSetUpPage } from './openSetUpPage';
import { takeOverSearch } from './takeOverSearch';

const [start, end] = [new Date('2026-01-10T05:00Z'), new Date('2026-01-10T13:00Z')];
const time = new Date('2026-01-10T09:10Z');
const getNames = () => SearchSelectionStore.getItems().map(({ name }) => name);
/**
 * Two turns, so that work which was put off can itself put off more before the test looks.
 */
const nextTurn = () => new Promise<void>((resolve) => runLater(() => runLater(resolve)));
const getPage = () => ApplicationStore.getCurrentPageInfo().pageId;

/** A phone whose back button works. */
function startPhone() {
  render(<HardwareBackButtonMonitor />);
  return startFakePhone();
}

// The stores are shared by all tests, so they are emptied first. Each manager is cleaned up with
// its test, or it would go on reacting in the next one.
beforeEach(() => {
  ApplicationActions.resetAllData();
  const manager = new SearchManager();
  onTestFinished(() => manager.cleanup());
});

test.each([deviceClock, new Clock(5.5)])(
  'a search by the clock $offset is set up again from where it stands',
  (clock) => {
    const { server, camera } = connectRecorder();
    server.gmtOffset = 5.5;
    // The second run plays from the start that the first has taken over. An offset that was
    // applied twice would show there as a shift of 5.5 hours.
    for (let playFrom = time, run = 0; run < 2; run++, playFrom = SearchSelectionStore.getStart().instant) {
      showSearch({ items: [camera(1), camera(2)], start, end, playFrom, clock });
      takeOverSearch();
      expect(SearchSelectionStore.getStart()).toEqual(new Moment(time, clock));
    }
    expect(getNames()).toEqual(['Camera 1', 'Camera 2']);
  },
);

// Each way ends on the page where a search is set up, with the same selection. The failed search
// has no time at which it stands, so its start is expected instead.
test.each([
  {
    way: '"New Search"',
    go: async () => {
      render(<NewSearchButton />);
      await page.getByRole('button', { name: 'New Search' }).click();
    },
  },
  {
    way: 'the main menu',
    go: () => openEntry({ page: PageTypes.searchSelection, name: 'Search', icon: 'search' }),
  },
  {
    way: '"Live" of the main menu, and later "Search"',
    go: () => {
      openEntry({ page: PageTypes.live, name: 'Live', icon: 'search' });
      openEntry({ page: PageTypes.searchSelection, name: 'Search', icon: 'search' });
    },
  },
  {
    way: 'the back button',
    go: async () => {
      // Waits from before the press, or an action that comes at once would be missed.
      const cleared = nextAction(SearchActions.clearSearch);
      startPhone().pressBack();
      await cleared;
    },
  },
])('$way leads on from a search, also from one that has failed', async ({ go }) => {
  const { camera } = connectRecorder();
  const view = recorderCameraOf(camera(3))?.cloneCamera();
  if (!view) throw new Error('There is no camera.');
  // A second view of the same camera under another id. The selection is expected to list that
  // camera once.
  view.id = 'view';
  // Chosen earlier, and to be replaced by what was searched.
  SearchSelectionActions.setItems([camera(1)]);
  SearchActions.getSearch({ items: [new Camera(view), camera(3)], start, end });
  for (const id of [PageTypes.searchSelection, PageTypes.search]) ApplicationActions.changePage(id);
  SearchActions.searchFailed('');
  await go();
  expect(getPage()).toBe(PageTypes.searchSelection);
  expect(getNames()).toEqual(['Camera 3']);
  expect(SearchSelectionStore.getStart().instant).toEqual(start);

  // Without a search there is nothing to take over, so what was chosen since then stays.
  SearchActions.clearSearch();
  SearchSelectionActions.setItems([camera(2)]);
  takeOverSearch();
  expect(getNames()).toEqual(['Camera 2']);
});

const { live, searchSelection, search, listSearch, cameraDetails, searchFocusPtzPresets } = PageTypes;

// Pages above the search must leave it running. The set-up page is opened by its own function,
// since that also removes an earlier one from the history.
test.each([
  ...[listSearch, cameraDetails, searchFocusPtzPresets].map((above) => ({
    above,
    open: () => ApplicationActions.changePage(above),
  })),
  { above: searchSelection, open: openSetUpPage },
])(
  'the phone\'s "Back" and the arrow lead from $above to the search, which ends with its own page',
  async ({ open }) => {
    const phone = startPhone();
    const { camera } = connectRecorder();
    for (const id of [live, search]) ApplicationActions.changePage(id);
    showSearch({ items: [camera(3)], start, end, playFrom: time });
    render(<BackButton />);
    // Each way back closes the page, so it is opened anew for the second.
    for (const goBack of [phone.pressBack, () => page.getByRole('button', { name: 'Back' }).click()]) {
      open();
      await goBack();
      await nextTurn();
      expect([getPage(), SearchStore.getTime()]).toEqual([search, time]);
      expect(SearchStore.isActive()).toBe(true);
    }
    // Now the page of the search itself is left: this ends the search, and its camera is kept for
    // the next one.
    phone.pressBack();
    await nextTurn();
    expect([getPage(), SearchStore.isActive()]).toEqual([live, false]);
    expect(getNames()).toEqual(['Camera 3']);
  },
);

test('a search that has ended meanwhile, or has given way to another, is not on the way back', async () => {
  const { server, camera } = connectRecorder();
  const begin = () => showSearch({ items: [camera(3)], start, end, playFrom: time });
  // The `end` of this loop is a function that ends the search. `begin` was made outside and still
  // uses the date of that name.
  for (const end of [() => ApplicationActions.setRunState(true), () => ServerActions.disableServer(server)]) {
    for (const id of [live, search]) ApplicationActions.changePage(id);
    begin();
    ApplicationActions.changePage(cameraDetails);
    end();
    // Undoes the first way of ending for the next round. After the second it changes nothing that
    // is checked.
    ApplicationActions.setRunState(false);
    await nextTurn();
    // The page of the search is gone from between the two others.
    expect(ApplicationStore.getState().pageHistory).toEqual([live, cameraDetails]);
  }
  for (const id of [live, search, searchSelection]) ApplicationActions.changePage(id);
  begin();
  ApplicationActions.changePage(search);
  // The earlier entry of the search page has gone, and the new search lies above the page where it
  // was set up.
  expect(ApplicationStore.getState().pageHistory).toEqual([live, searchSelection, search]);
});

// The search shows camera 3, but camera 1 was chosen after the set-up page had opened. Leaving
// from the page above must not take over camera 3 again.
test('what is being set up stays, also for whoever leaves by the main menu from a page above that', () => {
  const { camera } = connectRecorder();
  const { live, search, searchSelection, cameraDetails } = PageTypes;
  showSearch({ items: [camera(3)], start, end, playFrom: time });
  for (const id of [live, search, searchSelection, cameraDetails]) ApplicationActions.changePage(id);
  SearchSelectionActions.setItems([camera(1)]);
  openEntry({ page: live, name: 'Live', icon: 'search' });
  expect(getNames()).toEqual(['Camera 1']);
});

// Cameras and start are treated apart: a selection changed by hand is kept for as long as the same
// search goes on, while the start follows its time.
test('cameras that were ticked for the next search outlast another look at this one, and it begins where this one stands by then', async () => {
  const phone = startPhone();
  const { camera } = connectRecorder();
  for (const id of [live, search]) ApplicationActions.changePage(id);
  showSearch({ items: [camera(3)], start, end, playFrom: time });
  render(<NewSearchButton />);
  const openNext = () => page.getByRole('button', { name: 'New Search' }).click();
  await openNext();
  SearchSelectionActions.setItems([camera(1), camera(2)]);
  phone.pressBack();
  // One minute on, so the start moves from 09:10 to 09:11 UTC.
  const later = new Date(time.getTime() + 60_000);
  SearchActions.setTime(later);
  await openNext();
  expect(getNames()).toEqual(['Camera 1', 'Camera 2']);
  expect(SearchSelectionStore.getStart().instant).toEqual(later);
  // What the page was first offered is still the camera of the search, beside the two that were
  // ticked.
  expect(SearchSelectionStore.getInitialSearch().items.map(({ name }) => name)).toEqual(['Camera 3']);

  // Another search makes the ticked cameras obsolete, and its own camera takes their place.
  showSearch({ items: [camera(2)], start, end, playFrom: time });
  ApplicationActions.changePage(search);
  await openNext();
  expect(getNames()).toEqual(['Camera 2']);
});

test('a search of which nothing can be played leaves none of its pages on the way back', () => {
  const { camera } = connectRecorder();
  for (const id of [live, search, listSearch]) ApplicationActions.changePage(id);
  // No answer follows, so there is nothing to play.
  SearchActions.getSearch({ items: [camera(3)], start, end });
  leaveSearch();
  // Both the search page and the list above it are gone, so "Back" leads from the set-up page to
  // the live view.
  expect(ApplicationStore.getState().pageHistory).toEqual([live, searchSelection]);
  expect(getNames()).toEqual(['Camera 3']);
});
