/*
 * Plays recorded sound from a demo recorder through the engine and holds what comes out against a
 * clock that the tests move by hand. The sound carries a time code, so a stretch of samples tells
 * which moment it was recorded at, and `play` gives the largest distance from the moment asked
 * for. What the engine fetches is judged by the requests that the demo has received. The last test
 * needs no recorder: it builds a search in memory and checks how its clips are put in order and
 * joined.
 */
import { expect, onTestFinished, test } from 'vitest';
import { readTimeCode } from '../../../../../demo/sound/timeCode';
import { resultsOf } from '../../../../../test/browser/answerOf';
import { connectToDemo } from '../../../../../test/browser/searchRecorder';
import { passTime, stopClock } from '../../../../../test/browser/stopClock';
import * as KZWEB2 from '../../../api-v2';
import type { ConnectionReport } from './AudioEngine';
import { AudioRequest, AudioRequestSource } from './AudioRequest';
import { SearchPcmAudioEngine } from './SearchPcmAudioEngine';
import { readSoundClips } from './SoundClip';

const { urls } = KZWEB2;

const HOUR = 3_600_000;
/**
 * A full hour, twelve hours before the current one, so that ten hours of sound end at least two
 * hours before now.
 */
const START = Math.floor(Date.now() / HOUR) * HOUR - 12 * HOUR;
const TIME_MICROPHONE = 2;
const SAMPLES_PER_FRAME = 1024;

/** An engine for ten hours of sound without a gap, or one that begins later, and the time at which it plays. */
async function openTenHours(recordedFrom = START) {
  const { demo, server } = await connectToDemo({ recorders: ['testRoom'] });
  const end = START + 10 * HOUR;
  await demo.setRecordings(20, { microphone: TIME_MICROPHONE }, [{ start: recordedFrom, end, flags: 0 }]);
  const [devices] = await resultsOf<[KZWEB2.AudioDevice[]]>((done) => server.getAudioDevices(done));
  const device = devices.find(({ id }) => `${id}` === `${TIME_MICROPHONE}`);
  if (!device) throw new Error('There is no microphone.');
  const [search] = await resultsOf<[KZWEB2.Search]>((done) =>
    KZWEB2.getSearch(done, [device], new Date(START), new Date(end)),
  );
  const reports: ConnectionReport[] = [];
  // The engine reads this through its time function at each call, so a test seeks by setting
  // `time` and must do so before `prepare` or `getSamples`.
  const clock = { time: START };
  const request = new AudioRequest(new AudioRequestSource(device, search), () => clock.time);
  // The constructor already calls `prepare`, so sound at `START` is sought before a test does
  // anything of its own.
  const engine = new SearchPcmAudioEngine(request, (report) => reports.push(report));
  onTestFinished(() => engine.destroy());

  /** Plays as fast as the sound comes, and gives by how much it is ever off, in milliseconds. */
  const play = async (from: number, seconds: number): Promise<number> => {
    let most = 0;
    for (clock.time = from; clock.time < from + seconds * 1000; clock.time += 200) {
      let set = engine.getSamples(200, 0);
      // Keeps the set that ends the waiting. The engine has then moved on by 200 ms while the
      // clock stands still, so one more call would see a drift of -200 ms and jump back.
      const askAgain = () => {
        set = engine.getSamples(200, 0);
        return set.samples.length;
      };
      if (set.samples.length === 0) await expect.poll(askAgain, { interval: 5 }).toBeGreaterThan(0);
      const { samples, frequency } = set;
      const middle = clock.time + 100;
      // An unreadable time code becomes NaN, which `Math.max` carries to the end, so that the
      // comparison in the test fails.
      const heard = readTimeCode(samples, frequency, samples.length / 2, middle) ?? Number.NaN;
      most = Math.max(most, Math.abs(heard - middle));
    }
    return most;
  };
  /** The bytes that each request has asked for. */
  const asked = async () =>
    (await demo.requests(urls.audio)).flatMap(({ query }) => {
      const { startFrame, endFrame } = Object.fromEntries(query);
      // `endFrame` is included, hence the 1: frames 0 to 9 are 10 * 1024 samples of 2 bytes,
      // 20,480 bytes. A request without an end adds nothing.
      return endFrame ? (Number(endFrame) + 1 - Number(startFrame)) * SAMPLES_PER_FRAME * 2 : [];
    });
  return { demo, engine, clock, reports, play, asked };
}

test('of ten hours, no more is fetched than is heard soon', async () => {
  const { play, asked } = await openTenHours();
  for (const hour of [0, 9, 4]) expect(await play(START + hour * HOUR, 60)).toBeLessThan(1);
  const requests = await asked();
  expect(Math.max(...requests)).toBeLessThan(1024 * 1024);
  // A second is 8000 samples of 2 bytes. Each of the three places may cost its 60 seconds and 20
  // more, 3,840,000 bytes together, where ten hours would be 576,000,000.
  expect(requests.reduce((sum, bytes) => sum + bytes)).toBeLessThan(3 * (60 + 20) * 16_000);
});

test('a place before the search is silent, and asks for nothing until its sound is near', async () => {
  const { engine, clock, play, asked } = await openTenHours();
  for (clock.time = START - 20_000; clock.time < START; clock.time += 1000) {
    engine.prepare();
    // An empty set would fail here too: silence has to come as samples that are zero, not as sound
    // still on its way.
    expect(new Set(engine.getSamples(200, 0).samples)).toEqual(new Set([0]));
    await new Promise(requestAnimationFrame); // a request that ends at once is never sent
  }
  expect(await play(START + 200, 5)).toBeLessThan(1);
  expect((await asked()).length).toBeLessThan(4);
});

test('sound that begins later than its search is asked for from its own first frame on', async () => {
  const { demo } = await openTenHours(START + 3000);
  const askedFrom = async () =>
    (await demo.requests(urls.audio)).flatMap(({ query }) => Object.fromEntries(query).startFrame ?? []);
  // Three seconds are 24,000 samples, or 23.4 frames, so the request starts with frame 23, in
  // which the sound begins.
  await expect.poll(askedFrom).toEqual([`${Math.floor((3 * 8000) / SAMPLES_PER_FRAME)}`]);
});

test.each([
  { fault: 'refused', answer: { status: 403 } },
  { fault: 'answered with an excuse', answer: { body: { success: false, errorText: 'No.' } } },
  { fault: 'never sent', answer: { fault: 'drop' as const } },
])('recorded sound that is $fault is asked for again, and heard in its place', async ({ answer }) => {
  const { demo, engine, clock, reports, play } = await openTenHours();
  await demo.answer({ path: urls.audio, action: 'listen' }, answer);
  clock.time = START + HOUR;
  const heard = new Set<number>();
  const listen = () => {
    heard.add(engine.getSamples(200, 0).samples.length);
    return reports.at(-1);
  };
  await expect.poll(listen).toBe('failing');
  // While it fails, the engine gives no samples at all. Silence in their place would count as
  // played.
  expect([...heard]).toEqual([0]);
  await demo.release(urls.audio);
  // `Retry` answers this event with an attempt at once instead of waiting out its pause. It has to
  // come after the release, or the attempt would meet the same fault.
  window.dispatchEvent(new Event('online'));
  expect(await play(clock.time, 2)).toBeLessThan(1);
  await expect.poll(() => reports.at(-1)).toBe('sounding');
});

test('after failures, a seek brings sound without waiting for the next attempt', async () => {
  const { demo, engine, clock, reports } = await openTenHours();
  await demo.answer({ path: urls.audio, action: 'listen' }, { status: 403 });
  stopClock();
  clock.time = START + 5 * HOUR; // the first sound may have come before that
  const countSamples = () => engine.getSamples(200, 0).samples.length;
  const tryAgain = () => {
    passTime(1000);
    // Any samples hide the report, so the poll ends only when the sound is failing and none is
    // left to play.
    return countSamples() || reports.at(-1);
  };
  await expect.poll(tryAgain).toBe('failing');
  await demo.release(urls.audio);
  clock.time = START + HOUR;
  engine.prepare();
  await expect.poll(countSamples).toBeGreaterThan(0); // no time passes until the next attempt
});

const at = (seconds: number) => new Date(START + seconds * 1000);

// `found` and `clips` are seconds from the start of the search, with the frame size as an optional
// third number. In the second case, the clip from 15 to 30 is cut to begin at 20, where the one
// before it ends, and so all three become one.
test.each([
  {
    what: 'in any order',
    found: [
      [20, 30],
      [0, 10],
    ],
    clips: [
      [0, 10],
      [20, 30],
    ],
  },
  {
    what: 'that touch or overlap',
    found: [
      [0, 10],
      [10, 20],
      [15, 30],
    ],
    clips: [[0, 30]],
  },
  {
    what: 'without a length',
    found: [
      [10, 10],
      [20, 15],
      [20, 30],
    ],
    clips: [[20, 30]],
  },
  {
    what: 'without a frame size',
    found: [
      [0, 10, 0],
      [20, 30],
    ],
    clips: [[20, 30]],
  },
  { what: 'that begin before the search', found: [[-10, 10]], clips: [[0, 10]] },
])('clips $what are heard as far as they can be', ({ found, clips }) => {
  const server = new KZWEB2.Server(new KZWEB2.Service('https://gate.example'), 'Gate', '1');
  // The same microphone twice, its id once as text and once as a number: clips have to be found by
  // the device's key, not by comparing objects.
  const [listed, searched] = ['7', 7].map(
    (id) => new KZWEB2.AudioDevice(server, id, 'Yard', true, true, false, 0, 8000),
  );
  if (!listed || !searched) throw new Error('There is no microphone.');
  const information = found.map(
    ([start = 0, end = 0, samplesPerFrame = 1024]) =>
      new KZWEB2.SearchAudioClipInfo(at(start), at(end), 0, 8000, 0, samplesPerFrame),
  );
  const sound = [new KZWEB2.SearchAudioInfo(searched, information)];
  const search = new KZWEB2.Search('5', [searched], at(0), at(60), 0, sound);
  // The list of devices may have been fetched anew since the search.
  expect(readSoundClips(search, listed).map(({ start, end }) => [start / 8000, end / 8000])).toEqual(clips);
});
