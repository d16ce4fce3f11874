/*
 * Plays recordings of two cameras while their frames are still arriving, and checks when panels
 * wait, ask again or go on. Each test has search start the room and find the recordings, passes
 * the result to showRecording, and then watches the states, frames and clock.
 */
import { expect, test } from 'vitest';
import { showRecording } from './testing/showRecording';
import { at, between, findRecordings } from './testing/testRecording';
import { startTestRoom, urls } from './testing/testRoom';

/** Two cameras, of whose frames a twentieth is there at once, and the rest comes evenly. */
async function search({ seconds, retrievalTime }: { seconds: number; retrievalTime: number }) {
  const { demo, camera } = await startTestRoom({ retrievalTime });
  const range = between(0, seconds);
  const { lists } = await findRecordings([camera(1), camera(2)], range, 'http-polling-jpeg');
  const countRequests = async () => (await demo.requests(urls.searchVideo)).length;
  return { demo, countRequests, show: { ...range, lists, isRetrieving: true } };
}

test('playback waits for frames that have yet to come, and goes on from there', async () => {
  // Twenty seconds of video take thirty to arrive, so playback at speed 1 catches up with
  // retrieval and has to wait.
  const { show } = await search({ seconds: 20, retrievalTime: 30_000 });
  const { viewers, times } = showRecording({ ...show, speed: 1 });
  await expect.poll(() => viewers.map(({ state }) => state)).toEqual(['awaiting', 'awaiting']);
  await expect.poll(() => viewers[0].frame?.time).toBeGreaterThan(at(4));
  for (const { frames, states } of viewers) {
    const late = frames.filter(({ time }) => time > at(2)); // before, the first answers may have been slow
    // The first step is 0, having no frame before it: times of 100, 600 and 1100 give 0, 500 and
    // 500.
    const steps = late.map(({ time }, index) => time - (late[index - 1]?.time ?? time));
    expect(Math.max(...steps)).toBeLessThan(2000); // a busy machine drops some
    expect(new Set(states)).toEqual(new Set(['awaiting', 'ok']));
  }
  // The sorted copy leaves room for a clock that stands still, but not for one that runs
  // backwards.
  expect(times).toEqual(times.toSorted((one, other) => one - other));
});

test('a paused panel asks until its frame is there, or until none can come any more', async () => {
  const { demo, countRequests, show } = await search({ seconds: 900, retrievalTime: 8000 });
  const { viewers, viewer, time, seek, change } = showRecording({ ...show, speed: 0 });
  seek(at(600));
  await Promise.all(viewers.map((each) => each.nextFrames(1)));
  expect(viewer.states).toEqual(['awaiting', 'ok']);
  expect([viewer.frame?.time, time()]).toEqual([at(600), at(600)]);
  expect(await countRequests()).toBeLessThan(30);

  // Set before the seek, so that no request for the new place brings a picture. The panel has to
  // wait through these empty answers until isRetrieving is false.
  await demo.answer(urls.searchVideo, { status: 204 });
  seek(at(800));
  await expect.poll(() => viewer.state).toBe('awaiting');
  expect(viewer.hasPicture).toBe(false);
  change({ isRetrieving: false });
  await Promise.all(viewers.map((each) => each.reaches('noVideoAvailable')));
});

test.each([
  { edge: 'start', recorded: [[3.8, 900]], listed: [[3, 900]] },
  // What the second camera has next is there long before what the first one has.
  { edge: 'end', recorded: [[0, 4.4]], listed: [[0, 5]], next: [600, 30] },
])(
  'a frame that will never come at the $edge of a recording holds nothing up, where later ones are there',
  async ({ recorded, listed, next = [] }) => {
    const { demo, show } = await search({ seconds: 900, retrievalTime: 120_000 });
    // In the second case camera 1 gets 0 to 4.4 and 600 to 900, camera 2 gets 0 to 4.4 and 30 to
    // 900. Without next, the spans stay alone.
    const withNext = (spans: number[][], index: number) =>
      [...spans, ...next.slice(index, index + 1).map((start) => [start, 900])].map(([start = 0, end = 0]) =>
        between(start, end),
      );
    // Recorders list in whole seconds when they have recorded.
    for (const index of [0, 1]) {
      const spans = withNext(recorded, index).map(({ start, end }) => ({
        start: +start,
        end: +end,
        flags: 0,
      }));
      await demo.setRecordings(20, { camera: index + 1 }, spans);
    }
    const lists = show.lists.map((list, index) =>
      list.map((source) => ({ ...source, ranges: withNext(listed, index) })),
    );
    const { viewer, time, seek } = showRecording({ ...show, lists, speed: 1 });
    seek(at(2));
    await viewer.nextFrames(5);
    // Staying below 7 rules out a leap to the recording at 30. Passing 6 shows that the listed but
    // missing stretch, 3 to 3.8 or 4.4 to 5, was given up.
    expect(time()).toBeLessThan(at(7));
    await expect.poll(time).toBeGreaterThan(at(6));
  },
);
