import { expect, test } from 'vitest';
import { audioIds } from '../site/depot/audioAndTriggers';
import { toMuLaw } from '../sound/muLaw';
import { startService } from '../testing/startService';

test('a microphone is heard as long as somebody listens', async () => {
  const { service } = await startService();
  const response = await fetch(`${service.url}audio.web?s=2;a=${audioIds.yard};type=raw;${Date.now()}`);
  let length = 0;
  for await (const piece of response.body ?? []) {
    length += piece.length;
    if (length > 8000) break; // half a second at 8000 samples of two bytes
  }
  expect(length).toBeGreaterThan(8000);
});

test.each([
  { device: 'a speaker', a: audioIds.speaker },
  { device: 'a microphone that is off', a: audioIds.store },
])('$device gives no sound', async ({ a }) => {
  const { get } = await startService();
  expect((await get('audio', { s: 2, a, type: 'raw' })).status).toBe(404);
});

test('native sound is mu-law', () => {
  const samples = Buffer.from(Int16Array.of(0, -1, 1000, 32_767, -32_768).buffer);
  expect([...toMuLaw(samples)]).toEqual([0xff, 0x7f, 0xce, 0x80, 0x00]);
});
