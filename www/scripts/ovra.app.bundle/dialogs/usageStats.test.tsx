/*
 * Tests the consent dialog and the component that sends the report, in a browser and on the shared
 * state container. A fake phone records the addresses that are opened, and a spy takes the place
 * of fetch. The dialog is checked for its answers and for its waiting, the sender for the moment
 * at which its single report leaves.
 */
import { StrictMode } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { startFakePhone } from '../../../../test/browser/fakePhone';
import { listRecorders } from '../../../../test/browser/knownRecorders';
import { render } from '../../../../test/browser/render';
import ServerActions from '../actions/ServerActions';
import StartupActions from '../actions/StartupActions';
import { OemContent } from '../libs/OemContent';
import { stateContainer } from '../stores/container';
import { shouldDisplaySendUsageStatsDialog } from '../stores/container/app';
import { setEnableUsageStats, usageStatsEnabled } from '../stores/container/settings';
import { resetAllData } from '../utils/storage/container';
import { SendUsageStats } from './SendUsageStats';
import { UsageStatsDialog } from './UsageStatsDialog';

// Spies, the changed environment and the container outlive a test, and would reach into the next
// one.
afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllEnvs();
  stateContainer.dispatch(resetAllData());
});

test.each([
  { how: 'Allow', answer: () => page.getByRole('button', { name: 'Allow' }).click(), isAllowed: true },
  { how: 'Decline', answer: () => page.getByRole('button', { name: 'Decline' }).click(), isAllowed: false },
  { how: 'Escape', answer: () => userEvent.keyboard('{Escape}'), isAllowed: false },
])('$how answers the question, and reading the privacy policy does not', async ({ answer, isAllowed }) => {
  const phone = startFakePhone();
  // Starts from the opposite of the expected setting, so the last check can't pass on a value that
  // was there before: for Allow it has to go from false to true.
  stateContainer.dispatch(setEnableUsageStats(!isAllowed));
  render(<UsageStatsDialog />);
  await page.getByRole('link', { name: 'Privacy Policy' }).click();
  expect(phone.openedAddresses).toEqual([OemContent.url.privacyPolicy]);
  expect(shouldDisplaySendUsageStatsDialog(stateContainer.getState())).toBe(true);

  await answer();
  const state = stateContainer.getState();
  expect([usageStatsEnabled(state), shouldDisplaySendUsageStatsDialog(state)]).toEqual([isAllowed, false]);
});

test('the question leaves the focus to what is being held', async () => {
  const touch = (type: string) =>
    document.body.dispatchEvent(new PointerEvent(type, { bubbles: true, pointerId: 9 }));
  // The press must begin before the dialog mounts, because the dialog starts its waiting then.
  touch('pointerdown');
  render(<UsageStatsDialog />);
  const dialog = page.getByRole('dialog');
  // Gives a dialog that doesn't wait the time to appear, without which the next check would prove
  // little.
  await new Promise(requestAnimationFrame);
  expect(dialog.elements()).toEqual([]);
  touch('pointerup');
  await expect.element(dialog).toBeVisible();
});

test('one report goes out when start-up is complete and every recorder in use is ready', () => {
  vi.stubEnv('DEV', false);
  // The ready response keeps the report off the network, while the spy still counts the calls.
  const request = vi.spyOn(window, 'fetch').mockResolvedValue(new Response());
  stateContainer.dispatch(setEnableUsageStats(true));
  const { redraw } = render(<SendUsageStats startupComplete={false} />);
  // Each new key mounts the component afresh, and StrictMode runs its effect twice, so a single
  // call at the end also shows that the repeat sends nothing.
  const draw = (key: string) =>
    redraw(
      <StrictMode key={key}>
        <SendUsageStats startupComplete />
      </StrictMode>,
    );
  const servers = listRecorders(2);
  for (const server of servers) ServerActions.enableServer(server);

  // The second recorder reports twice and the first not at all. That makes two reports for two
  // enabled recorders, so a comparison of numbers would pass, but only one of the two keys is
  // ready.
  for (const server of [...servers.slice(1), ...servers.slice(1)])
    StartupActions.serverStartupComplete(server);
  draw('the same recorder twice');
  expect(request).not.toHaveBeenCalled();

  for (const server of servers) StartupActions.serverStartupComplete(server);
  draw('both recorders');
  // The outer list must match in length too, so a second request would fail here.
  expect(request.mock.calls).toMatchObject([[OemContent.statistics, { method: 'POST' }]]);
});
