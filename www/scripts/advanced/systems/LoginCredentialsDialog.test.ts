/*
 * Clicks through the dialog in a browser page whose fields were filled in without typing, and
 * checks which log-in reaches the bus.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { playHabit } from '../../../../test/browser/playHabit';
import { fillInLogins } from '../../../../test/inside/habits/passwordManager';
import { publish, subscribe } from '../core/bus';
import { LoginCredentialsDialog } from './LoginCredentialsDialog';

test('a log-in that the password manager has filled in is sent at once', async () => {
  playHabit(fillInLogins);
  const sent: unknown[] = [];
  subscribe('loginWithCredentials', (...login) => sent.push(login));
  new LoginCredentialsDialog({ node: document.body.appendChild(document.createElement('div')) });
  publish('displayLoginCredentialsDialog', '10.0.0.7', 80, '1');
  // The click waits until OK is enabled, so it succeeds only if the dialog has noticed the filled
  // fields.
  await page.getByRole('button', { name: 'OK' }).click();
  expect(sent).toEqual([['1', 'operator', 'pä ss&1']]);
});
