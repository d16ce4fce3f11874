/*
 * Checks when `sendSpeech` gives a piece of speech up: after two seconds if none of it has left,
 * and after five without progress once it is leaving. The first test uses real requests and a demo
 * service that holds its answers back; the second replaces `send` and `abort` and plays the
 * progress itself.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { startDepot } from '../../../../test/browser/depot';
import { stopTimers } from '../../../../test/browser/stopTimers';
import * as KZWEB2 from '..';

const { urls } = KZWEB2;

/** So many requests a browser sends to a host at once. */
const CONNECTIONS = 6;

test.each([
  { what: 'has begun to leave is heard, however slow the answer is', others: 0, outcome: 'accepted' },
  {
    what: 'still waits for a connection after two seconds never leaves',
    others: CONNECTIONS,
    outcome: 'lost',
  },
])('speech that $what', async ({ others, outcome }) => {
  const { demo, fetchAudioDevice } = await startDepot();
  const speaker = await fetchAudioDevice('speaker');
  const spoken = async () => (await demo.requests(urls.audio)).filter(({ method }) => method === 'POST');
  await demo.hold('*');
  // Held answers keep all six connections busy, so the speech has to queue behind them.
  for (let count = 0; count < others; count++) void fetch(`${demo.url}${urls.version}?${count}`);
  if (others > 0) await expect.poll(async () => (await demo.requests(urls.version)).length).toBe(others + 1);

  // Faked before `sendSpeech` is called, so that its timer is the one moved on below.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  const [onEnd, onSent] = [vi.fn(), vi.fn()];
  const send = vi.spyOn(XMLHttpRequest.prototype, 'send');
  onTestFinished(() => void send.mockRestore());
  speaker.sendSpeech(new Uint8Array(1600), onEnd, onSent);
  await vi.waitFor(() => expect(send).toHaveBeenCalled());
  // By now progress has swapped the two-second timer for the five-second one, so the next step
  // must not abort the request.
  if (others === 0) await vi.waitFor(() => expect(onSent).toHaveBeenCalled());
  vi.advanceTimersByTime(2000);
  vi.useRealTimers();
  await demo.release('*');
  await expect.poll(() => onEnd.mock.calls).toEqual([[outcome]]);
  expect(await spoken()).toHaveLength(others === 0 ? 1 : 0);
});

test('speech counts as lost once nothing has moved for five seconds, however long it has been leaving', async () => {
  const { fetchAudioDevice } = await startDepot();
  const speaker = await fetchAudioDevice('speaker');
  const requests: XMLHttpRequest[] = [];
  vi.spyOn(XMLHttpRequest.prototype, 'send').mockImplementation(function (this: XMLHttpRequest) {
    requests.push(this);
  });
  const abort = vi.spyOn(XMLHttpRequest.prototype, 'abort').mockReturnValue();
  onTestFinished(() => void vi.restoreAllMocks());
  stopTimers();
  speaker.sendSpeech(new Uint8Array(192_000), vi.fn());
  // Six steps of 1900 ms make 11,400 ms, longer than either limit, yet each progress event starts
  // the five seconds anew. After the last one, 4900 ms pass without an abort, and 100 more bring
  // it.
  for (let loaded = 32_000; loaded <= 192_000; loaded += 32_000) {
    vi.advanceTimersByTime(1900);
    for (const { upload } of requests) upload.dispatchEvent(new ProgressEvent('progress', { loaded }));
  }
  vi.advanceTimersByTime(4900);
  expect(abort).not.toHaveBeenCalled();
  vi.advanceTimersByTime(100);
  expect(abort).toHaveBeenCalledOnce();
});
