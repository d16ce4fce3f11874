/*
 * Checks that `streamSound` passes sound on complete and in whole samples, and that it names the
 * right outcome when the sound ends, is refused, breaks off, falls silent or is stopped.
 * `openMicrophone` supplies a device and `listen`, which gathers the pieces and turns the single
 * `onEnd` call into a promise.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import type { Answer } from '../../../../demo/steering';
import { resultsOf } from '../../../../test/browser/answerOf';
import { recordedMinutes, startDepot } from '../../../../test/browser/depot';
import * as KZWEB2 from '..';

const { urls } = KZWEB2;

async function openMicrophone() {
  const { demo, fetchAudioDevice } = await startDepot();
  const device = await fetchAudioDevice('yard');
  /** What has come until the sound ends, and how it did. */
  const listen = (recording?: KZWEB2.Recording) => {
    const pieces: Uint8Array[] = [];
    let stop = () => {};
    // The promise runs this function at once, so `stop` is already the real one when `listen`
    // returns it.
    const ended = new Promise<KZWEB2.SoundOutcome>((onEnd) => {
      stop = device.streamSound({ onSamples: (piece) => pieces.push(piece), onEnd }, recording);
    });
    return { pieces, ended, stop };
  };
  return { demo, device, listen };
}

test('sound is whole, and its samples too, in whatever pieces it comes', async () => {
  const { demo, device, listen } = await openMicrophone();
  const [start, end] = recordedMinutes(1);
  const [{ searchId }] = await resultsOf<[KZWEB2.Search]>((done) =>
    KZWEB2.getSearch(done, [device], start, end),
  );
  const recording = { searchId, start: 3, end: 60 };
  const address = device.getAudio('raw', searchId, recording.start, recording.end);
  // The same recording, fetched in one go before the piece size changes, is the measure for what
  // `listen` gathers.
  const whole = new Uint8Array(await (await fetch(address)).arrayBuffer());
  // An odd size cuts through a two-byte sample: of a first piece of 333 bytes, 332 can be passed
  // on and one waits for the next.
  await demo.setSoundPieces(333);

  const { pieces, ended } = listen(recording);
  expect(await ended).toBe('ended');
  expect(pieces.filter(({ length }) => length % 2 !== 0)).toEqual([]);
  expect(new Uint8Array(pieces.flatMap((piece) => [...piece]))).toEqual(whole);
});

test.each<{ reply: string; answer: Answer }>([
  { reply: 'a refusal', answer: { body: { success: false, errorText: 'No.' } } },
  { reply: 'an error', answer: { status: 403, body: 'No.' } },
  { reply: 'a page', answer: { body: '<title>Router</title>', headers: { 'Content-Type': 'text/html' } } },
  { reply: 'a dropped connection', answer: { fault: 'drop' } },
])('$reply is no sound', async ({ answer }) => {
  const { demo, listen } = await openMicrophone();
  await demo.answer({ path: urls.audio, action: 'listen' }, answer);
  const { pieces, ended } = listen();
  expect(await ended).toBe('failed');
  expect(pieces).toEqual([]);
});

test('a connection that breaks or falls silent has failed, and one that is stopped has not', async () => {
  const { demo, listen } = await openMicrophone();
  const broken = listen();
  // Waits for sound to arrive, so that the cut hits a running stream.
  await expect.poll(() => broken.pieces.length).toBeGreaterThan(0);
  await demo.disturbSound('cut');
  expect(await broken.ended).toBe('failed');

  const stopped = listen();
  stopped.stop();
  expect(await stopped.ended).toBe('stopped');

  // `streamSound` starts its ten-second timer as soon as it is called, so the clock has to be
  // faked before the last `listen`.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  await demo.pauseSound();
  const silent = listen();
  vi.advanceTimersByTime(10_000);
  expect(await silent.ended).toBe('failed');
});
