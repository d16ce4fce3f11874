/*
 * Checks that two equal log-ins waiting for one search lead to a single request, whose refusal
 * both callers hear.
 */
import { delay } from 'es-toolkit';
import { expect, onTestFinished, test, vi } from 'vitest';
import { stopClock } from '../../../../test/browser/stopClock';
import * as KZWEB2 from '../../api-v2';
import { noteRefusal } from '../../api-v2/request/answers';
import { searchBeforeLogins } from './proofs';
import { sendUnlessRefused } from './refusedLogins';

test('a log-in that is begun again during a long search is sent once', async () => {
  stopClock();
  const service = new KZWEB2.Service('https://harbour.example');
  const search = delay(8000).then(() => true);
  onTestFinished(searchBeforeLogins(service, () => search));
  // Without this mark the second caller would find no verdict in the answer and send again.
  const wrong = noteRefusal(new KZWEB2.ResponseStatus(false));
  const send = vi.fn((callback: KZWEB2.Callback) => void setTimeout(() => callback(wrong), 100));
  const report = vi.fn();
  const logIn = () => sendUnlessRefused(service, { username: 'operator', password: 'old' }, send, report);
  logIn();
  logIn();
  // The search ends at 8000 and the answer comes at 8100, within the 5000 that the second call
  // waits.
  await vi.advanceTimersByTimeAsync(20_000);
  expect(report.mock.calls).toEqual([[wrong], [wrong]]);
  expect(send).toHaveBeenCalledTimes(1);
});
