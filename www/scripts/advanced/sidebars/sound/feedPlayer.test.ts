/*
 * Feeds a player from streams made here in place of the network, and checks both sides of the
 * feeding: how far it runs ahead, and that a gap in the stream is not taken for its end.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { playHabit } from '../../../../../test/browser/playHabit';
import { endWhereItRunsDry } from '../../../../../test/inside/habits/media';
import { feedPlayer } from './feedPlayer';

const file = await fetch(new URL('../../../../sounds/chime.mp3', import.meta.url));
const piece = new Uint8Array(await file.arrayBuffer());

/** Plays what a stream brings. */
async function play(source: UnderlyingDefaultSource<Uint8Array<ArrayBuffer>>) {
  vi.spyOn(window, 'fetch').mockResolvedValue(new Response(new ReadableStream(source)));
  const player = new Audio();
  const life = new AbortController();
  onTestFinished(() => {
    vi.restoreAllMocks();
    life.abort();
    player.removeAttribute('src');
    player.load();
  });
  player.src = feedPlayer(player, '', life.signal, () => {});
  await player.play();
  return player;
}

test('of a recording that comes all at once, a player takes no more than its next minute, and goes on', async () => {
  const player = await play({ pull: (stream) => stream.enqueue(piece) });
  const getEnd = () => player.buffered.end(0);
  await expect.poll(getEnd).toBeGreaterThan(60);
  const first = getEnd();
  await expect.poll(getEnd).toBeGreaterThan(first);
  // The feeding looks at its limit after a piece has been appended, so the buffer may pass 60
  // seconds by one piece; 70 leaves room for that.
  expect(getEnd() - player.currentTime).toBeLessThan(70);
});

test('sound that comes late is waited for, also by a player that takes a dry spell for the end', async () => {
  playHabit(endWhereItRunsDry);
  // `start` runs while the stream is being constructed, so `send` is set by the time `play`
  // returns, and the first piece lets playback begin.
  let send = () => {};
  const player = await play({
    start(stream) {
      send = () => stream.enqueue(piece);
      send();
    },
  });
  await new Promise((resolve) => player.addEventListener('waiting', resolve));
  const stood = player.currentTime;
  expect(player.ended).toBe(false);
  send();
  await expect.poll(() => player.currentTime).toBeGreaterThan(stood);
});
