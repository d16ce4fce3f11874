import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { state } from '../../state/state';
import { openPage } from '../testing/openPage';

test('the columns that a browser has hidden since earlier versions are still the same ones, but for those that nobody can show again', async () => {
  state.pageData = { pageSystems: { hiddenColumns: [0, 1, 2, 3, 6, 7, 9] } };
  onTestFinished(() => {
    state.pageData = {};
  });
  await openPage('pageSystems');
  const heads = () =>
    page
      .getByRole('columnheader')
      .elements()
      .map(({ textContent }) => textContent?.trim());
  expect(heads()).toEqual(['#', 'Name', 'Address', 'Connection', 'Status']);

  await page.getByRole('columnheader', { name: 'Name' }).click({ button: 'right' });
  await page.getByRole('menuitemcheckbox', { name: 'Status' }).click();
  expect(heads()).toEqual(['#', 'Name', 'Address', 'Connection']);
  expect(state.pageData.pageSystems?.hiddenColumns).toEqual([2, 3, 6, 7, 8, 9]);
});
