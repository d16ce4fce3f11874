/*
 * Checks the systems page in a browser: which columns stay hidden when stored numbers are read,
 * and when statuses are asked for, expire and return. Both tests set up the shared state before
 * openPage draws from it. The second moves timers by hand, so that expiry needs no real waiting.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { setHidden } from '../../../../../test/browser/setHidden';
import { stopTimers } from '../../../../../test/browser/stopTimers';
import { urls } from '../../../api-v2/head/urls';
import { state } from '../../state/state';
import { loadSystem } from '../../systems/loadSystem';
import { StateManager } from '../../systems/StateManager';
import { startDemoSystems } from '../../systems/testing/startDemoSystems';
import { openPage } from '../testing/openPage';

new StateManager();

test('the columns that a browser has hidden since earlier versions are still the same ones, but for those that nobody can show again', async () => {
  state.pageData = { pageSystems: { hiddenColumns: [0, 1, 2, 3, 6, 7, 9] } };
  // The next test reads the same state, so these hidden columns would carry over.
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
  // Status has the number 8. 0 and 1 drop out, since the list is rebuilt from what the table
  // really hides.
  expect(state.pageData.pageSystems?.hiddenColumns).toEqual([2, 3, 6, 7, 8, 9]);
});

test('a system that has fallen silent has no status any more, and one request asks all others while somebody looks', async () => {
  const { demo, service, first, second } = await startDemoSystems({ recorders: ['depot', 'testRoom'] });
  state.service = service;
  await loadSystem(first);
  await loadSystem(second);
  stopTimers();
  await openPage('pageSystems');
  const [depot, testRoom] = [first.server.id, second.server.id];
  const withStatus = () =>
    [depot, testRoom].filter((id) => document.querySelector(`#server-${id} .serverStatus`)?.textContent);
  // Each attempt advances half a second, so ten attempts make up the 5 seconds between two
  // questions.
  const passUntil = (told: readonly string[]) =>
    expect
      .poll(() => {
        vi.advanceTimersByTime(500);
        return withStatus();
      })
      .toEqual(told);
  const countAsked = async () => (await demo.requests(urls.status)).length;
  await passUntil([depot, testRoom]);

  // While depot hangs, the joint question stays unanswered, until the session check lets depot be
  // left out and testRoom is asked alone.
  const everything = { path: '*', recorder: depot };
  await demo.hold(everything);
  await passUntil([testRoom]);
  await demo.release(everything);
  await passUntil([depot, testRoom]);

  // 20 seconds exceed the 15 for which an answer counts, so both statuses expire while nothing is
  // asked.
  setHidden(true);
  const before = await countAsked();
  for (let seconds = 0; seconds < 20; seconds++) {
    vi.advanceTimersByTime(1000);
    expect(await countAsked()).toBe(before);
  }
  setHidden(false);
  expect(withStatus()).toEqual([]);
  // No timer is advanced here: the answer comes from the question that becoming visible sets off.
  await expect.poll(withStatus).toEqual([depot, testRoom]);
  expect(await countAsked()).toBe(before + 1);
});
