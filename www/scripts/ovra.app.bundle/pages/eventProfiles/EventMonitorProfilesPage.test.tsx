/*
 * Follows one profile of a connected test site through the filter, a tap, the selection menu and a
 * pause. The steps build on each other: the tap makes the profile active, which the later
 * selections and the restart need.
 */
import { beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { connectSite } from '../../../../../test/browser/connectedSite';
import { render } from '../../../../../test/browser/render';
import ApplicationActions from '../../actions/ApplicationActions';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import PanelActions from '../../actions/PanelActions';
import UiStateActions from '../../actions/UiStateActions';
import { ListTypes } from '../../libs/ListTypes';
import { PageTypes } from '../../libs/PageTypes';
import { ScrollViewLayoutType } from '../../libs/video/LayoutTypes';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import { stateContainer } from '../../stores/container';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import PanelStore from '../../stores/PanelStore';
import { resetAllData } from '../../utils/storage/container';
import { EventMonitorProfilesPage } from './EventMonitorProfilesPage';

const { live: id } = PanelGroupTypes;

// The stores outlive a test, so what one leaves behind would reach the next.
beforeEach(() => {
  ApplicationActions.resetAllData();
  stateContainer.dispatch(resetAllData()); // the filter text
});

const getRows = () => [...document.querySelectorAll('[data-row-name]')].map(({ textContent }) => textContent);

test('a profile is found by its name and description, runs on the live page, also after a pause, and is marked from then on', async () => {
  await connectSite({ recorders: ['depot'] }, { useCredentials: false });
  await page.viewport(390, 844);
  const { container } = render(<EventMonitorProfilesPage />);
  container.style.cssText = 'position: fixed; inset: 0';
  // Chosen beforehand to show that running a profile leaves the layout of the live page alone.
  PanelActions.setLayout({ id, layout: ScrollViewLayoutType });
  const filter = page.getByLabelText('Filter', { exact: true });
  // The name has no "shows", so that word has to come from the description. The capitals must not
  // matter.
  await userEvent.fill(filter, 'NIGHT watch shows');
  await expect.poll(getRows).toEqual(['Night Watch']);

  const night = page.getByRole('button', { name: 'Night Watch' });
  await night.click();
  expect(EventMonitoringStore.getActiveProfile()?.name).toBe('Night Watch');
  expect(EventMonitoringStore.isPlaying()).toBe(true);
  expect(PanelStore.getLayout(id)).toBe(ScrollViewLayoutType);
  expect(ApplicationStore.getCurrentPageInfo().pageId).toBe(PageTypes.live);
  // The page is rendered by itself here, so its row stays on screen although the store already
  // names the live page.
  await expect.element(night).toHaveAttribute('aria-current', 'true');

  await userEvent.fill(filter, '');
  // Having been run once, the profile is expected in each of these three selections.
  for (const selected of [ListTypes.live, ListTypes.recent, ListTypes.frequent]) {
    UiStateActions.setListSelection({ id: 'event-monitor-profiles-list', selected });
    await expect.poll(getRows).toEqual(['Night Watch']);
  }

  // The profile is active already, so this tap makes a difference only through setPlaying(true) in
  // runProfile.
  EventMonitoringActions.setPlaying(false);
  await night.click();
  expect(EventMonitoringStore.isPlaying()).toBe(true);
});
