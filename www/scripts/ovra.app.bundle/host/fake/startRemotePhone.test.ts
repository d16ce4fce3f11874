/*
 * Clicks the remote control's keys in a browser and compares what the document hears, then calls
 * the shell directly and reads the outcome from the box. Nothing awaits the start: unless session
 * storage marks the application as closed, it runs through without a pause, so keys and shell are
 * there at once.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { getPhoneShell } from '../phoneShell';
import { startRemotePhone } from './startRemotePhone';

test('the remote control works the phone, and the application hears nothing but the phone', async () => {
  startRemotePhone();
  const heard: string[] = [];
  for (const type of [
    'backbutton',
    'pause',
    'resume',
    'offline',
    'online',
    'pointerdown',
    'click',
    'focusin',
  ]) {
    document.addEventListener(type, () => heard.push(type), true);
  }
  const press = (name: string) => page.getByRole('button', { name }).click();

  await page.getByText('Phone').click();
  for (const key of ['Back', 'Paused', 'Paused', 'Offline']) await press(key);
  await expect(fetch(location.href)).resolves.toBeDefined(); // the application's own files lie on the phone
  // A data address has the origin "null", unlike the page, so it counts as outside and needs no
  // server.
  await expect(fetch('data:,')).rejects.toThrow();
  await press('Offline');
  await expect(fetch('data:,')).resolves.toBeDefined();
  // The clicks themselves must leave no entry: the box stops them at the window, before the
  // document's capturing listeners.
  expect(heard).toEqual(['backbutton', 'pause', 'resume', 'offline', 'online']);

  await getPhoneShell()?.wakeLock?.acquire();
  getPhoneShell()?.exit?.();
  await expect.element(page.getByRole('status')).toHaveTextContent('Kept awake, Exited');

  getPhoneShell()?.openInSystemBrowser?.('mailto:help@example.test');
  const link = page.getByRole('link', { name: 'mailto:help@example.test' });
  await expect.element(link).toHaveAttribute('href', 'mailto:help@example.test');
  // The parts are joined by line breaks, which the matcher folds into single spaces.
  await getPhoneShell()?.composeEmail?.({ recipient: '', subject: 'Update', body: 'Please.' });
  await expect.element(page.getByText('E-mail:')).toHaveTextContent('Update Please.');
});
