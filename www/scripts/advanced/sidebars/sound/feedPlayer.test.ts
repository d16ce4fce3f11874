import { expect, onTestFinished, test, vi } from 'vitest';
import { feedPlayer } from './feedPlayer';

test('of a recording that comes all at once, a player takes no more than its next minute, and goes on', async () => {
  const file = await fetch(new URL('../../../../sounds/chime.mp3', import.meta.url));
  const piece = new Uint8Array(await file.arrayBuffer());
  const body = new ReadableStream<Uint8Array>({ pull: (stream) => stream.enqueue(piece) });
  vi.spyOn(window, 'fetch').mockResolvedValue(new Response(body));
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
  const getEnd = () => player.buffered.end(0);
  await expect.poll(getEnd).toBeGreaterThan(60);
  const first = getEnd();
  await expect.poll(getEnd).toBeGreaterThan(first);
  expect(getEnd() - player.currentTime).toBeLessThan(70);
});
