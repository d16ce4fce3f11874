/*
 * Both ways out of the search menu are followed with two cameras in a panel group: the custom
 * entry, which fills the search selection and leads to its page, and a fixed duration, which
 * starts a search at once. The button is drawn anew for the second way, while the stores keep what
 * the first has left in them.
 */
import { beforeEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { connectRecorder, copyToCloud } from '../../../../test/browser/knownRecorders';
import { nextAction } from '../../../../test/browser/nextAction';
import { render } from '../../../../test/browser/render';
import ApplicationActions from '../actions/ApplicationActions';
import PanelActions from '../actions/PanelActions';
import SearchActions, { type SearchRequest } from '../actions/SearchActions';
import { LayoutTypes } from '../libs/video/LayoutTypes';
import { ModalContainer } from '../modals/ModalContainer';
import ApplicationStore from '../stores/ApplicationStore';
import SearchSelectionStore from '../stores/SearchSelectionStore';
import { PanelGroupSearchButton } from './PanelGroupSearchButton';

const id = 'doorAssociations';
const getPage = () => ApplicationStore.getCurrentPageInfo().pageId;

// The stores outlive a test, so each one starts from empty data and a known page.
beforeEach(() => {
  ApplicationActions.resetAllData();
  ApplicationActions.changePage('live');
});

test('the last minutes of a device are searched at once, or the search is set up with its cameras', async () => {
  const { camera, server } = connectRecorder();
  copyToCloud(server);
  PanelActions.setLayout({ id, layout: LayoutTypes[1] });
  PanelActions.setCameras({ id, cameras: [0, 1].map((slot) => ({ camera: camera(slot), slot })) });
  const draw = () =>
    render(
      <>
        <PanelGroupSearchButton panelGroupId={id} />
        <ModalContainer />
      </>,
    );
  const { unmount } = draw();
  const button = page.getByRole('button', { name: 'Search' });
  await button.click();
  const rows = page.getByRole('menuitem');
  await expect
    .poll(() => rows.elements().map(({ textContent }) => textContent))
    .toEqual(['1 minute', '5 minutes', '15 minutes', '30 minutes', 'Custom']);
  await rows.last().click();
  const names = ['Camera 0', 'Camera 1'];
  expect(getPage()).toBe('searchSelection');
  expect(SearchSelectionStore.getItems().map(({ name }) => name)).toEqual(names);
  const { instant } = SearchSelectionStore.getStart();
  // The proposed start is an hour ago. The ten seconds leave room for the time that has passed
  // since it was set.
  expect(Date.now() - instant.getTime() - 3_600_000).toBeLessThan(10_000);
  await expect.element(rows.first()).not.toBeInTheDocument();
  unmount();

  draw();
  await button.click();
  // The wait has to begin before the click, or the action could pass unseen.
  const searched = nextAction(SearchActions.getSearch);
  await rows.nth(1).click();
  const request = (await searched).payload as SearchRequest;
  expect(request.items.map(({ name }) => name)).toEqual(names);
  expect(request.archiveTarget).toBeDefined();
  // The second row is that of 5 minutes: 5 x 60 x 1000 = 300000.
  expect(request.end.getTime() - request.start.getTime()).toBe(300_000);
  expect(getPage()).toBe('search');
  // A search for the last minutes leaves no entry here, although the custom way was taken before.
  expect(SearchSelectionStore.getHistory()).toEqual([]);
});
