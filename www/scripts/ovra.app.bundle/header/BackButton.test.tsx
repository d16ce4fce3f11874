/*
 * Goes through a history of pages, taps the back button and reads from the store where it led.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { allow } from '../../../../test/browser/knownRecorders';
import { render } from '../../../../test/browser/render';
import ApplicationActions from '../actions/ApplicationActions';
import { type PageType, PageTypes } from '../libs/PageTypes';
import ApplicationStore from '../stores/ApplicationStore';
import { Permission, type PermissionFlag } from '../types/Permission';
import { BackButton } from './BackButton';

const { live, searchSelection, servers, serverAdd, serverStartPage, serverDetails, configuration } =
  PageTypes;

// Without a history the permission decides on the start page: live, or the selection for a search.
// With one, back leads to the page before the last, as from the details to the servers. If that
// page is `serverAdd` or `serverStartPage`, it is passed over and `configuration` comes instead.
test.each<{ history: PageType[]; flag?: PermissionFlag; target: PageType }>([
  { history: [], target: live },
  { history: [], flag: Permission.search.base, target: searchSelection },
  { history: [live, servers, serverDetails], target: servers },
  { history: [live, serverAdd, serverDetails], target: configuration },
  { history: [live, serverStartPage, serverDetails], target: configuration },
])('back leads from $history to $target', async ({ history, flag = Permission.live.base, target }) => {
  ApplicationActions.resetAllData();
  allow(flag);
  for (const pageId of history) ApplicationActions.changePage(pageId);
  const onTap = vi.fn();
  render(<BackButton onTap={onTap} />);
  await userEvent.click(page.getByRole('button', { name: 'Back' }));
  expect(ApplicationStore.getCurrentPageInfo().pageId).toBe(target);
  // One call with no arguments: the owner's handler doesn't get the event of the tap.
  expect(onTap.mock.calls).toEqual([[]]);
});
