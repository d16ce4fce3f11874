import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { startDemo } from '../../../../../test/browser/demo';
import { render } from '../../../../../test/browser/render';
import { findWebService } from './findWebService';
import { OverviewPage } from './OverviewPage';

test('a recorder that is open to all shows its cameras at once', async () => {
  const demo = await startDemo();
  render(<OverviewPage service={findWebService(demo.url)} />);
  await expect.element(page.getByRole('heading', { name: 'Main Gate' })).toBeVisible();
  await expect.element(page.getByRole('img', { name: 'Main Gate' })).toBeVisible();
});

test('a recorder that wants a log-in refuses a wrong password, and takes the right one', async () => {
  const demo = await startDemo({ recorders: ['northGate'] });
  render(<OverviewPage service={findWebService(demo.url)} />);
  await page.getByLabelText('User name').fill('operator');
  await page.getByLabelText('Password').fill('guess');
  await page.getByRole('button', { name: 'Log in' }).click();
  await expect.element(page.getByText('Login Failed')).toBeVisible();

  await page.getByLabelText('Password').fill('pä ss&1');
  await page.getByRole('button', { name: 'Log in' }).click();
  await expect.element(page.getByRole('heading', { name: 'Front door' })).toBeVisible();
});

test('a web service that does not answer can be asked again', async () => {
  const demo = await startDemo();
  await demo.answer('serverlist.web', { fault: 'drop' });
  render(<OverviewPage service={findWebService(demo.url)} />);
  const tryAgain = page.getByRole('button', { name: 'Try again' });
  await expect.element(tryAgain).toBeVisible();

  await demo.release('serverlist.web');
  await tryAgain.click();
  await expect.element(page.getByRole('heading', { name: 'Main Gate' })).toBeVisible();
});
