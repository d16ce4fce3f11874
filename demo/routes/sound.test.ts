/*
 * Listens to live sound over HTTP and checks its timing, its continuity, the intercom's echo and
 * the refusals. Raw sound comes as 16-bit samples, so a count of bytes is twice the count of
 * samples throughout. `startListening` keeps one open stream and cuts it into the lengths that a
 * test asks for, while the service's steering calls pause, disturb or speed up that stream.
 */
import { expect, test } from 'vitest';
import { audioIds } from '../site/depot/audioAndTriggers';
import { toMuLaw } from '../sound/muLaw';
import { findClick } from '../sound/steadyTone';
import { readTimeCode } from '../sound/timeCode';
import type { RecorderName } from '../steering';
import { startService } from '../testing/startService';

/** Listens to a microphone of the only recorder; `hear` waits until so many bytes more have come. */
async function startListening(recorder: RecorderName, s: number, a: number) {
  const { service, ask, get } = await startService({ recorders: [recorder] });
  const response = await fetch(`${service.url}audio.web?s=${s};a=${a};type=raw;${Date.now()}`);
  const reader = response.body?.getReader();
  let rest: number[] = [];
  // What is read beyond `length` waits in `rest` for the next call, so no sample is lost between
  // two calls. If the stream ends first, the result is shorter instead of waiting forever.
  const hear = async (length: number) => {
    while (rest.length < length) {
      const { value, done } = (await reader?.read()) ?? { done: true };
      if (done) break;
      rest = [...rest, ...value];
    }
    const bytes = Uint8Array.from(rest.slice(0, length));
    rest = rest.slice(length);
    // `length` must be even, or the view of 16-bit samples throws. Dividing by 32,768 brings them
    // into the range from -1 up to just below 1: -32,768 becomes -1.
    return Float32Array.from(new Int16Array(bytes.buffer), (sample) => sample / 32_768);
  };
  return { service, ask, get, hear };
}

test.each([
  { device: 'a speaker', a: audioIds.speaker },
  { device: 'a microphone that is off', a: audioIds.store },
])('$device gives no sound', async ({ a }) => {
  const { get } = await startService();
  expect((await get('audio', { s: 2, a, type: 'raw' })).status).toBe(404);
});

test('sound that was held back comes in one burst, and its end or its cut is told', async () => {
  const { service, hear } = await startListening('testRoom', 20, 2);
  // 1600 bytes are 800 samples, a tenth of a second at 8000 a second. The time they carry must be
  // less than two seconds old.
  expect(readTimeCode(await hear(1600), 8000, 400, Date.now())).toBeGreaterThan(Date.now() - 2000);

  service.pauseSound();
  await new Promise((resolve) => setTimeout(resolve, 1000));
  service.resumeSound();
  const resumed = performance.now();
  // 16,000 bytes are 8000 samples, one second of sound, as long as the pause. Live they would take
  // about 1000 ms, so arriving within 800 ms shows that they were held back.
  const burst = await hear(16_000);

  expect(performance.now() - resumed).toBeLessThan(800);
  expect(burst).toHaveLength(8000);
  expect(service.openSounds()).toBe(1);
  service.disturbSound('end');
  // Asks for five seconds of sound, but resolves as soon as the stream ends.
  await expect(hear(80_000)).resolves.toBeDefined();
  await expect.poll(() => service.openSounds()).toBe(0);
});

test('a fast clock gives more samples, and odd pieces join without a click', async () => {
  const { service, hear } = await startListening('testRoom', 20, 1);
  service.setSoundPieces(801);
  service.setSoundClock(2);
  // Reads off sound that may have been sent before the new settings, so that it isn't measured.
  await hear(4000);
  const start = performance.now();
  // These are 16,000 samples, which have to take about one second. Pieces that end in the middle
  // of a sample do no harm, as `hear` joins the bytes before it decodes them.
  const heard = await hear(2 * 16_000);
  expect(performance.now() - start).toBeGreaterThan(800);
  expect(performance.now() - start).toBeLessThan(1900);
  expect(findClick(heard, 16_000).departure).toBeLessThan(0.001);
});

test('the intercom repeats what was said to it, a second after the last word', async () => {
  const { service, ask, hear } = await startListening('depot', 2, audioIds.reception);
  // 3200 loud samples, sent twice, make the 6400 that are expected back. Each comes back as about
  // 0.92, well above the threshold of 0.4.
  const body = Buffer.from(new Int16Array(3200).fill(30_000).buffer);
  const said = () => ask(`audio.web?s=2&a=${audioIds.reception}&type=raw`, { method: 'POST', body });
  await said();
  await said();
  const end = service.talkBack().at(-1)?.time ?? 0;

  const hearEcho = async () => (await hear(3200)).filter((sample) => sample > 0.4).length;
  let echo = 0;
  // Skips the silence before the echo. The first part with loud samples already counts towards the
  // total.
  while (echo === 0) echo = await hearEcho();
  expect(Date.now() - end).toBeGreaterThan(900);
  // Adds part after part until one has no loud sample. The sum may differ from 6400 by a tenth.
  for (let part = echo; part > 0; echo += part) part = await hearEcho();

  expect(Math.abs(echo - 6400)).toBeLessThan(640); // steps may be heard beside it
});

test('talking and listening are steered apart, and whoever may not talk is refused', async () => {
  const { service, get, ask, logIn } = await startService({ recorders: ['testRoom'] });
  const s = await logIn(20, 'listener', 'hush');
  const talk = (who: string | number) =>
    ask(`audio.web?s=${who}&a=3&type=raw`, { method: 'POST', body: 'ab' });
  expect(await talk(s)).toMatchObject({ status: 200, body: { success: false } });

  // Only talking is made to fail, so the listening below still gets its 200.
  service.answer({ path: 'audio.web', action: 'talk' }, { status: 500 });

  expect((await talk(20)).status).toBe(500);
  expect((await get('audio', { s })).status).toBe(200);
  // Neither the refused attempt nor the failed one has left anything that was said.
  expect(service.talkBack()).toEqual([]);
});

test('native sound is mu-law', () => {
  const samples = Buffer.from(Int16Array.of(0, -1, 1000, 32_767, -32_768).buffer);
  expect([...toMuLaw(samples)]).toEqual([0xff, 0x7f, 0xce, 0x80, 0x00]);
});

test.each([
  { hasSlowMp3: false, rate: 320, lead: 1 },
  { hasSlowMp3: true, rate: 64, lead: 0 },
])('live MP3 of $rate kbit/s comes $lead s ahead', async ({ hasSlowMp3, rate, lead }) => {
  const { service } = await startService({ recorders: ['testRoom'], hasSlowMp3 });
  const { body } = await fetch(`${service.url}audio.web?s=20;a=1;type=mp3`);
  let [start, bytes, ahead] = [0, 0, 0];
  for await (const piece of body ?? []) {
    // The clock starts with the first piece, so the time for connecting doesn't count.
    start ||= performance.now();
    bytes += piece.length;
    const passed = performance.now() - start;
    // One kbit/s is one bit per millisecond, so this is milliseconds of sound less the
    // milliseconds passed: 40,000 bytes at 320 are 1000 ms, and after 200 ms they are 800 ms
    // ahead. The largest lead is kept.
    ahead = Math.max(ahead, (bytes * 8) / rate - passed);
    if (passed > 1000) break;
  }
  expect(Math.abs(ahead / 1000 - lead)).toBeLessThan(0.5);
});
