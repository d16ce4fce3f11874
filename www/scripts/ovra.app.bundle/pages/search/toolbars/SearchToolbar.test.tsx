/*
 * Takes the tool bar through the states of a search in one test: none at all, one without items,
 * one with a camera that is still running, and one that has succeeded. The stores carry over from
 * step to step, so the order matters.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { render } from '../../../../../../test/browser/render';
import { showSearch } from '../../../../../../test/browser/showSearch';
import * as KZWEB2 from '../../../../api-v2';
import ApplicationActions from '../../../actions/ApplicationActions';
import PanelActions from '../../../actions/PanelActions';
import SearchActions from '../../../actions/SearchActions';
import { RequestStatusTypes } from '../../../libs/RequestStatusTypes';
import { PanelGroupTypes } from '../../../libs/video/PanelGroupTypes';
import ApplicationStore from '../../../stores/ApplicationStore';
import PanelStore from '../../../stores/PanelStore';
import SearchStore from '../../../stores/SearchStore';
import { Camera } from '../../../types/Camera';
import { SearchToolbar } from './SearchToolbar';

const { search } = PanelGroupTypes;
const [start, end] = [new Date(0), new Date(3_600_000)];
const camera = new Camera(
  new KZWEB2.Camera(new KZWEB2.Server(new KZWEB2.Service('https://gate.example')), 1),
);

const button = (name: string) => page.getByRole('button', { name });
const getPage = () => ApplicationStore.getCurrentPageInfo().pageId;

test('what needs a result waits for it, and the list pauses playback', async () => {
  ApplicationActions.resetAllData();
  render(<SearchToolbar />);
  expect(button('Toggle Metadata').query()).toBe(null);
  // `force` skips the wait for the button to be enabled, so the test can tap a disabled one and
  // see that nothing happens.
  await button('List Search').click({ force: true });
  expect(getPage()).not.toBe('listSearch');

  // Now there is metadata, if without items: the button is shown, unlike before, but must not
  // react.
  showSearch({ items: [], start, end });
  await button('Toggle Metadata').click({ force: true });
  expect(SearchStore.getMetadataDisplay()).toBe(false);

  showSearch({ items: [camera], start, end });
  // The display starts hidden, so the first tap shows it and the second hides it again.
  for (const isShown of [true, false]) {
    await button('Toggle Metadata').click();
    expect(SearchStore.getMetadataDisplay()).toBe(isShown);
    await expect.element(button('Toggle Metadata')).toHaveAttribute('aria-pressed', `${isShown}`);
  }

  await button('List Search').click({ force: true }); // it may still be widened
  expect(getPage()).not.toBe('listSearch');
  SearchActions.setSearchRequestState(RequestStatusTypes.succeeded);
  // Playback has to run first, or the speed of 0 expected below would hold without the tap.
  PanelActions.setPlaybackSpeed(search, 1);
  await button('List Search').click();
  expect([getPage(), PanelStore.getPlaybackSpeed(search)]).toEqual(['listSearch', 0]);
  await button('New Search').click();
  expect(getPage()).toBe('searchSelection');
  // Going to the selection of a new search leaves the result of the present one in the store.
  expect(SearchStore.getMetadata()).not.toBe(null);
});
