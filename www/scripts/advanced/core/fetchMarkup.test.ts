/*
 * Feeds fetchMarkup ten pieces on a fake clock: pauses of 6000 pass although they add up to
 * 60,000, since each stays below the limit of 10,000, while one of 60,000 exceeds it.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { fetchMarkup } from './fetchMarkup';

test.each([
  { what: 'that takes a minute to arrive is there in the end', pause: 6000, isThere: true },
  { what: 'that stops arriving fails', pause: 60_000, isThere: false },
])('a part of the page $what', async ({ pause, isThere }) => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const answer = vi.spyOn(globalThis, 'fetch').mockImplementation(async (_path, { signal } = {}) => {
    const words = new ReadableStream<Uint8Array<ArrayBuffer>>({
      async start(output) {
        // The mocked fetch doesn't heed the signal by itself; without this error the body would
        // stay open after an abort.
        signal?.addEventListener('abort', () => output.error(signal.reason));
        for (let sent = 0; sent < 10 && !signal?.aborted; sent++) {
          await new Promise((resolve) => setTimeout(resolve, pause));
          if (!signal?.aborted) output.enqueue(new TextEncoder().encode('word '));
        }
        if (!signal?.aborted) output.close();
      },
    });
    return new Response(words);
  });
  onTestFinished(() => {
    answer.mockRestore();
    vi.useRealTimers();
  });
  const fetched = fetchMarkup('notices').then(
    (markup) => markup === 'word '.repeat(10),
    () => false,
  );
  // Outlasts even ten pauses of 60,000, which make 600,000.
  await vi.advanceTimersByTimeAsync(700_000);
  expect(await fetched).toBe(isThere);
});
