import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from '../../../../test/browser/render';
import ApplicationActions from '../actions/ApplicationActions';
import { PageTypes } from '../libs/PageTypes';
import ApplicationStore from '../stores/ApplicationStore';
import { BackButton } from './BackButton';

const { live, servers, serverAdd, serverStartPage, serverDetails, configuration } = PageTypes;

test.each([
  { history: [], target: live },
  { history: [live, servers, serverDetails], target: servers },
  { history: [live, serverAdd, serverDetails], target: configuration },
  { history: [live, serverStartPage, serverDetails], target: configuration },
])('back leads from $history to $target', async ({ history, target }) => {
  ApplicationActions.resetAllData();
  for (const pageId of history) ApplicationActions.changePage(pageId);
  const onTap = vi.fn();
  render(<BackButton onTap={onTap} />);
  await userEvent.click(page.getByRole('button', { name: 'Back' }));
  expect(ApplicationStore.getCurrentPageInfo().pageId).toBe(target);
  expect(onTap.mock.calls).toEqual([[]]);
});
