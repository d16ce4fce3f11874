import { beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { connectSite } from '../../../../../test/browser/connectedSite';
import { render } from '../../../../../test/browser/render';
import ApplicationActions from '../../actions/ApplicationActions';
import UiStateActions from '../../actions/UiStateActions';
import { ListTypes } from '../../libs/ListTypes';
import { PageTypes } from '../../libs/PageTypes';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import { stateContainer } from '../../stores/container';
import TourStore from '../../stores/TourStore';
import { resetAllData } from '../../utils/storage/container';
import { ToursPage } from './ToursPage';

const { live: id } = PanelGroupTypes;

beforeEach(() => {
  ApplicationActions.resetAllData();
  stateContainer.dispatch(resetAllData()); // the filter text and the open folders
});

const getRows = () => [...document.querySelectorAll('[data-row-name]')].map(({ textContent }) => textContent);

test('a tour is found in its folder, leads the live page, and is at hand from then on', async () => {
  await connectSite({ recorders: ['depot'] }, { useCredentials: false });
  await page.viewport(390, 844);
  const { container } = render(<ToursPage />);
  container.style.cssText = 'position: fixed; inset: 0';
  const filter = page.getByLabelText('Filter', { exact: true });
  await userEvent.fill(filter, 'round');
  await expect.poll(getRows).toEqual(['Nights', 'Night Round']);

  await page.getByRole('button', { name: 'Night Round' }).click();
  expect(TourStore.getActiveTourId(id)).toBe('Nights\nNight Round');
  expect(ApplicationStore.getCurrentPageInfo().pageId).toBe(PageTypes.live);

  await userEvent.fill(filter, '');
  UiStateActions.setListSelection({ id: 'tours-page-list', selected: ListTypes.recent });
  await expect.poll(getRows).toEqual(['Night Round']);
});
