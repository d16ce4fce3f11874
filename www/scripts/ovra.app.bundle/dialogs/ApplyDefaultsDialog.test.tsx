/*
 * Taps through the dialog as a user would and checks what a restart finds afterwards. Whether the
 * defaults are applied, cancelled or fail, the site has to be whole, either the new one or the one
 * before, and the file has to stay recorded as processed.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { backupOf, readSite, startInstallation, wholeSite } from '../../../../test/browser/installation';
import { render } from '../../../../test/browser/render';
import ApplicationActions from '../actions/ApplicationActions';
import ApplicationStore from '../stores/ApplicationStore';
import { ApplyDefaultsDialog } from './ApplyDefaultsDialog';

const YARD = JSON.stringify(backupOf('Yard'));
/** Stores take it, and local storage has no room for what they make of it. */
const SWELLING = JSON.stringify({ container: { service: { services: Array(1000).fill({ url: 'a' }) } } });

// A failure needs a second tap, the OK of the error dialog. The last example fails only once the
// import has begun to change things, so Gate has to be put back.
test.each([
  { what: 'applied', content: YARD, taps: ['Apply'], site: 'Yard' },
  { what: 'cancelled', content: YARD, taps: ['Cancel'], site: 'Gate' },
  { what: 'no JSON', content: '{"broken', taps: ['Apply', 'OK'], site: 'Gate' },
  { what: 'failing after the reset', content: SWELLING, taps: ['Apply', 'OK'], site: 'Gate' },
])('defaults that are $what leave $site, and stay recorded', async ({ content, taps, site }) => {
  const { restart } = await startInstallation('Gate');
  // Takes up most of local storage, so that what comes of SWELLING no longer fits.
  localStorage.setItem('ballast', 'x'.repeat(5_000_000));
  render(<ApplyDefaultsDialog />);
  ApplicationActions.setDefaultsRestoreFile(content);
  ApplicationActions.setProcessedDefaultsFile('the file');

  for (const name of taps) await page.getByRole('button', { name }).click();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  // The site is read after a restart, so that it doesn't merely stand in memory.
  await restart();
  expect([readSite(), ApplicationStore.getProcessedDefaultsFile()]).toEqual([wholeSite(site), 'the file']);
});
