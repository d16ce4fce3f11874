import { Clock } from '@brinmoor/recordings';
import { beforeEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { connectRecorder } from '../../../../../test/browser/knownRecorders';
import { render } from '../../../../../test/browser/render';
import { setTimeZone } from '../../../../../test/browser/setTimeZone';
import { showSearch } from '../../../../../test/browser/showSearch';
import ApplicationActions from '../../actions/ApplicationActions';
import SearchActions from '../../actions/SearchActions';
import SearchSelectionActions from '../../actions/SearchSelectionActions';
import { NewSearchButton } from '../../header/NewSearchButton';
import { PageTypes } from '../../libs/PageTypes';
import { openEntry } from '../../navigationdrawer/openEntry';
import ApplicationStore from '../../stores/ApplicationStore';
import SearchSelectionStore from '../../stores/SearchSelectionStore';
import { Camera, recorderCameraOf } from '../../types/Camera';
import { takeOverSearch } from './takeOverSearch';

const [start, end] = [new Date('2026-01-10T05:00Z'), new Date('2026-01-10T13:00Z')];
const time = new Date('2026-01-10T09:10Z');
const getNames = () => SearchSelectionStore.getItems().map(({ name }) => name);

beforeEach(() => ApplicationActions.resetAllData());

test.each([
  { clock: 'the device', gmtOffset: undefined },
  { clock: 'the recorder', gmtOffset: 5.5 },
])(
  'a search by the clock of $clock is set up again from where it stands, however often',
  async ({ clock, gmtOffset }) => {
    await setTimeZone('America/New_York');
    const { server, camera } = connectRecorder();
    server.gmtOffset = 5.5;
    const useServerTime = clock === 'the recorder';
    for (let playFrom = time, run = 0; run < 2; run++, playFrom = SearchSelectionStore.getStart()) {
      showSearch({ items: [camera(1), camera(2)], start, end, playFrom, clock: new Clock(gmtOffset) });
      takeOverSearch();
      expect(SearchSelectionStore.getStart()).toEqual(time);
    }
    const reading = useServerTime ? new Date(2026, 0, 10, 14, 40) : time; // in the zone that is set by now
    expect(SearchSelectionStore.getSearchDate()).toEqual({ start: reading, useServerTime });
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
])('$way leads on from a search, also from one that has failed', async ({ go }) => {
  const { camera } = connectRecorder();
  const view = recorderCameraOf(camera(3))?.cloneCamera();
  if (!view) throw new Error('There is no camera.');
  view.id = 'view';
  SearchSelectionActions.setItems([camera(1)]);
  SearchActions.getSearch({ items: [new Camera(view), camera(3)], start, end });
  ApplicationActions.changePage(PageTypes.search);
  SearchActions.searchFailed('');
  await go();
  expect(ApplicationStore.getCurrentPageInfo().pageId).toBe(PageTypes.searchSelection);
  expect(getNames()).toEqual(['Camera 3']);
  expect(SearchSelectionStore.getStart()).toEqual(start);

  SearchActions.clearSearch();
  SearchSelectionActions.setItems([camera(2)]);
  takeOverSearch();
  expect(getNames()).toEqual(['Camera 2']);
});
