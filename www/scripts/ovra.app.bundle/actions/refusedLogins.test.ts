import { delay } from 'es-toolkit';
import { expect, onTestFinished, test, vi } from 'vitest';
import { stopClock } from '../../../../test/browser/stopClock';
import * as KZWEB2 from '../../api-v2';
import { searchBeforeLogins } from './proofs';
import { sendUnlessRefused } from './refusedLogins';

const right = new KZWEB2.ResponseStatus(true);
const failed = new KZWEB2.ResponseStatus(false);
const wrong = new KZWEB2.ResponseStatus(false, '', KZWEB2.serverLoginError.invalidCredentials);

test('a log-in that is begun again during a long search is sent once', async () => {
  stopClock();
  const service = new KZWEB2.Service('https://harbour.example');
  const search = delay(8000).then(() => true);
  onTestFinished(searchBeforeLogins(service, () => search));
  const send = vi.fn((callback: KZWEB2.Callback) => void setTimeout(() => callback(wrong), 100));
  const report = vi.fn();
  const logIn = () => sendUnlessRefused(service, { username: 'operator', password: 'old' }, send, report);
  logIn();
  logIn();
  await vi.advanceTimersByTimeAsync(20_000);
  expect(report.mock.calls).toEqual([[wrong], [wrong]]);
  expect(send).toHaveBeenCalledTimes(1);
});

/** Sends the same log-in to ten recorders at once, which answer after so many milliseconds. Gives when each was sent. */
async function logInToAll(answers: (index: number) => { after: number; status: KZWEB2.ResponseStatus }) {
  stopClock();
  const service = new KZWEB2.Service('https://harbour.example');
  const begin = performance.now();
  const sent: number[] = [];
  for (let index = 0; index < 10; index++) {
    const send = (callback: KZWEB2.Callback) => {
      sent.push(performance.now() - begin);
      const { after, status } = answers(index);
      setTimeout(() => callback(status), after);
    };
    const server = new KZWEB2.Server(service, `Recorder ${index}`, `${index}`);
    void sendUnlessRefused(server, { username: 'operator', password: 'old' }, send, () => undefined);
  }
  await vi.advanceTimersByTimeAsync(20_000);
  return sent;
}

test.each([
  { site: 'that accept it', first: { after: 100, status: right }, last: 100 },
  { site: 'of which one has another password', first: { after: 100, status: wrong }, last: 200 },
  { site: 'of which one fails', first: { after: 100, status: failed }, last: 200 },
  { site: 'of which one is silent', first: { after: 15_000, status: failed }, last: 2100 },
])('a log-in to ten recorders $site is sent to the last of them after $last ms', async (expected) => {
  const { first, last } = expected;
  const sent = await logInToAll((index) => (index === 0 ? first : { after: 100, status: right }));
  expect([sent.length, Math.max(...sent)]).toEqual([10, last]);
});

test('a wrong password is sent to few of ten recorders, also where they refuse it slowly', async () => {
  expect(await logInToAll(() => ({ after: 100, status: wrong }))).toHaveLength(2);
  expect((await logInToAll(() => ({ after: 2500, status: wrong }))).length).toBeLessThan(5);
});
