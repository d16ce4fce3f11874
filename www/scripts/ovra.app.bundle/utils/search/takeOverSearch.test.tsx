import { Clock, deviceClock, Moment } from '@brinmoor/recordings';
import { beforeEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { connectRecorder } from '../../../../../test/browser/knownRecorders';
import { nextAction } from '../../../../../test/browser/nextAction';
import { render } from '../../../../../test/browser/render';
import { showSearch } from '../../../../../test/browser/showSearch';
import ApplicationActions from '../../actions/ApplicationActions';
import SearchActions from '../../actions/SearchActions';
import SearchSelectionActions from '../../actions/SearchSelectionActions';
import { NewSearchButton } from '../../header/NewSearchButton';
import { PageTypes } from '../../libs/PageTypes';
import { HardwareBackButtonMonitor } from '../../monitors/HardwareBackButtonMonitor';
import { openEntry } from '../../navigationdrawer/openEntry';
import ApplicationStore from '../../stores/ApplicationStore';
import SearchSelectionStore from '../../stores/SearchSelectionStore';
import { Camera, recorderCameraOf } from '../../types/Camera';
import { takeOverSearch } from './takeOverSearch';

const [start, end] = [new Date('2026-01-10T05:00Z'), new Date('2026-01-10T13:00Z')];
const time = new Date('2026-01-10T09:10Z');
const getNames = () => SearchSelectionStore.getItems().map(({ name }) => name);

beforeEach(() => ApplicationActions.resetAllData());

test.each([deviceClock, new Clock(5.5)])(
  'a search by the clock $offset is set up again from where it stands',
  (clock) => {
    const { server, camera } = connectRecorder();
    server.gmtOffset = 5.5;
    for (let playFrom = time, run = 0; run < 2; run++, playFrom = SearchSelectionStore.getStart().instant) {
      showSearch({ items: [camera(1), camera(2)], start, end, playFrom, clock });
      takeOverSearch();
      expect(SearchSelectionStore.getStart()).toEqual(new Moment(time, clock));
    }
    expect(getNames()).toEqual(['Camera 1', 'Camera 2']);
  },
);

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
      const phone = startFakePhone();
      render(<HardwareBackButtonMonitor />);
      const cleared = nextAction(SearchActions.clearSearch);
      phone.pressBack();
      await cleared;
    },
  },
])('$way leads on from a search, also from one that has failed', async ({ go }) => {
  const { camera } = connectRecorder();
  const view = recorderCameraOf(camera(3))?.cloneCamera();
  if (!view) throw new Error('There is no camera.');
  view.id = 'view';
  SearchSelectionActions.setItems([camera(1)]);
  SearchActions.getSearch({ items: [new Camera(view), camera(3)], start, end });
  for (const id of [PageTypes.searchSelection, PageTypes.search]) ApplicationActions.changePage(id);
  SearchActions.searchFailed('');
  await go();
  expect(ApplicationStore.getCurrentPageInfo().pageId).toBe(PageTypes.searchSelection);
  expect(getNames()).toEqual(['Camera 3']);
  expect(SearchSelectionStore.getStart().instant).toEqual(start);

  SearchActions.clearSearch();
  SearchSelectionActions.setItems([camera(2)]);
  takeOverSearch();
  expect(getNames()).toEqual(['Camera 2']);
});

test('the back button takes a search over from a page above it as well, yet not from one on which the next is being set up', async () => {
  const phone = startFakePhone();
  const { camera } = connectRecorder();
  render(<HardwareBackButtonMonitor />);
  const pressBack = async () => {
    const cleared = nextAction(SearchActions.clearSearch);
    phone.pressBack();
    await cleared;
  };
  for (const [above, expected] of [
    [PageTypes.cameraDetails, 'Camera 3'],
    [PageTypes.searchSelection, 'Camera 1'],
  ] as const) {
    SearchSelectionActions.setItems([camera(1)]);
    showSearch({ items: [camera(3)], start, end, playFrom: time });
    for (const id of [PageTypes.live, PageTypes.search, above]) ApplicationActions.changePage(id);
    await pressBack();
    expect(getNames()).toEqual([expected]);
  }
});

test('what is being set up stays, also for whoever leaves by the main menu from a page above that', () => {
  const { camera } = connectRecorder();
  const { live, search, searchSelection, cameraDetails } = PageTypes;
  showSearch({ items: [camera(3)], start, end, playFrom: time });
  for (const id of [live, search, searchSelection, cameraDetails]) ApplicationActions.changePage(id);
  SearchSelectionActions.setItems([camera(1)]);
  openEntry({ page: live, name: 'Live', icon: 'search' });
  expect(getNames()).toEqual(['Camera 1']);
});
