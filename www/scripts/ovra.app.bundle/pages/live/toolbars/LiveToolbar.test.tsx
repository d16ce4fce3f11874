/*
 * Draws the live tool bar beside the container for modals, and works it as a user would, with keys
 * and clicks. The outcome is read in two places: buttons and menu rows from the page, by role and
 * exact name, and the effect of a command from the stores. Both tests start from reset data, so
 * each one allows for itself what it needs.
 */
import { beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { allow } from '../../../../../../test/browser/knownRecorders';
import { render } from '../../../../../../test/browser/render';
import ApplicationActions from '../../../actions/ApplicationActions';
import PanelActions from '../../../actions/PanelActions';
import { PageTypes } from '../../../libs/PageTypes';
import { ScrollViewLayoutType } from '../../../libs/video/LayoutTypes';
import { ModalContainer } from '../../../modals/ModalContainer';
import ApplicationStore from '../../../stores/ApplicationStore';
import PanelStore from '../../../stores/PanelStore';
import UiStateStore from '../../../stores/UiStateStore';
import { Permission } from '../../../types/Permission';
import { LiveToolbar } from './LiveToolbar';

const item = (name: string) => page.getByRole('button', { name, exact: true });
const row = (name: string) => page.getByRole('menuitem', { name, exact: true });
/**
 * A row ends with its text, after the icon. The list is empty while no menu is open.
 */
const getRows = () =>
  page
    .getByRole('menuitem')
    .elements()
    .map((element) => element.lastChild?.textContent);
const getPage = () => ApplicationStore.getCurrentPageInfo().pageId;

beforeEach(() => {
  ApplicationActions.resetAllData();
  render(
    <>
      <LiveToolbar />
      <ModalContainer />
    </>,
  );
});

test('the bar and its menu offer what the user may do, as soon as a recorder allows it', async () => {
  // Without the search button, View More is the third stop of the Tab key, after the menu button
  // and Change Layout.
  await userEvent.keyboard('{Tab}{Tab}{Tab}{Enter}');
  await expect.poll(getRows).toEqual(['Fullscreen', 'Edit Panels']);
  expect(item('Search').query()).toBe(null);

  allow(Permission.live.videoPush, Permission.search.base);
  await expect.poll(getRows).toEqual(['Video Push', 'Fullscreen', 'Edit Panels']);
  expect(document.querySelector('[aria-label="Search"]')).toBeVisible();

  // The menu is still open here: it has to drop the row by itself when the layout changes.
  PanelActions.setLayout({ id: 'live', layout: ScrollViewLayoutType });
  await expect.poll(getRows).toEqual(['Video Push', 'Fullscreen']);
  await userEvent.keyboard('{Escape}');
  await expect.poll(getRows).toEqual([]);
  await expect.element(item('View More')).toHaveFocus();
});

test('each command does what it says', async () => {
  allow(Permission.live.videoPush);
  await item('Change Layout').click();
  expect(getPage()).toBe(PageTypes.layouts);

  // Opened once for all three rows: no page is drawn around the tool bar here that a command could
  // replace, so the menu stays.
  await item('View More').click();
  await row('Video Push').click();
  expect(getPage()).toBe(PageTypes.videoPushTargetList);
  await row('Fullscreen').click();
  expect(UiStateStore.getFullScreen()).toBe(true);
  await row('Edit Panels').click();
  expect(PanelStore.enableDnD()).toBe(true);
});
