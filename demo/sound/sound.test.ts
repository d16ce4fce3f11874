/*
 * Compares stretches of sound made by `soundBetween` byte by byte and by loudness, once also as
 * `listen` hands them out. All start at the same noon, so each run hears the same sound.
 */
import { expect, test } from 'vitest';
import { listen, type Piece } from './listen';
import { soundBetween } from './sound';

const noon = new Date(2025, 11, 4, 12).getTime();
const lobby = { name: 'Lobby' };

test.each([{ sampleRate: 8000 }, { sampleRate: 11_025 }])(
  'pieces at $sampleRate samples a second join without a gap',
  ({ sampleRate }) => {
    // The 50 ms from 9,990 to 10,040 cross a change of noise, which comes every ten seconds. At
    // 11,025 samples a second, the cut at 33 falls on sample 363.825, and both neighbours must
    // round it down to 363.
    const cuts = [0, 33, 100, 9_990, 10_040, 20_000].map((cut) => noon + cut);
    const pieces = cuts
      .slice(1)
      .map((end, index) => soundBetween(lobby, cuts[index] ?? noon, end, sampleRate));
    const whole = soundBetween(lobby, noon, noon + 20_000, sampleRate);
    expect(whole.length).toBe(2 * 20 * sampleRate);
    expect(Buffer.concat(pieces).equals(whole)).toBe(true);
  },
);

test('it is never silent, never too loud, and each microphone hears its own room', () => {
  const [inLobby, inYard] = [lobby, { name: 'Yard' }].map((device) =>
    soundBetween(device, noon, noon + 120_000),
  );
  const samples = new Int16Array(new Uint8Array(inLobby ?? []).buffer);
  const loudest = samples.reduce((most, sample) => Math.max(most, Math.abs(sample)), 0);
  expect(loudest).toBeGreaterThan(3000);
  expect(loudest).toBeLessThan(30_000);
  expect(inYard).not.toEqual(inLobby);
});

test('a recording is heard from its beginning, until one stops to listen', async () => {
  const pieces = await new Promise<Piece[]>((resolve) => {
    const heard: Piece[] = [];
    const stop = listen({ device: lobby, from: noon }, (piece) => {
      heard.push(piece);
      if (heard.length < 3) return;
      stop();
      resolve(heard);
    });
  });
  const samples = Buffer.concat(pieces.map((piece) => piece.samples));
  // At 8000 samples a second, two bytes each, a millisecond takes 16 bytes: 4800 bytes are 300 ms.
  expect(samples.equals(soundBetween(lobby, noon, noon + samples.length / 16))).toBe(true);
});
