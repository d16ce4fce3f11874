/*
 * Plays a log-in that is lost 100 ms after each replacement and counts on a stopped clock when
 * `LoginRenewal` replaces it.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { stopClock } from '../../../../../test/browser/stopClock';
import * as KZWEB2 from '../../../api-v2';
import { lookFor } from '../../actions/lookFor';
import { LoginRenewal } from './LoginRenewal';

test('a log-in that is always lost at once is replaced after growing pauses, or for a tap', () => {
  stopClock();
  const service = new KZWEB2.Service('https://harbour.example');
  const renewal = new LoginRenewal(service);
  onTestFinished(() => renewal.stop());
  const lose = () => renewal.begin(replace);
  const replace = vi.fn(() => void setTimeout(lose, 100));
  /** How often it is replaced in so many seconds. */
  const countIn = (seconds: number) => {
    replace.mockClear();
    vi.advanceTimersByTime(seconds * 1000);
    return replace.mock.calls.length;
  };

  lose();
  expect(replace).toHaveBeenCalledTimes(1);
  lookFor(service); // nothing is missing yet
  const pauses = [5, 10, 20, 40, 45, 45];
  // The loss comes 100 ms after the replacement and the pause starts there, so 5 seconds bring
  // nothing and the next 0.1 brings one. Pauses double up to 45 seconds.
  expect(pauses.map((seconds) => [countIn(seconds), countIn(0.1)])).toEqual(pauses.map(() => [0, 1]));

  vi.advanceTimersByTime(100);
  replace.mockClear();
  replace.mockImplementationOnce(() => undefined);
  lookFor(service);
  expect([replace.mock.calls.length, countIn(60)]).toEqual([1, 0]);
  // It is replaced at once again, and the pauses start over at 5 seconds.
  lose(); // after it has held for a minute
  expect([replace.mock.calls.length, countIn(5), countIn(0.1)]).toEqual([1, 0, 1]);
});
