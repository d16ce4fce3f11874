/*
 * Tests `LiveEdge` mostly in a closed loop: a network function says when each frame comes, the
 * modelled element's standing goes to `advise`, and the duration it gives extends the timeline
 * from which later standings follow. The last tests call `advise` once with a standing made by
 * hand.
 */
import { describe, expect, test } from 'vitest';
import { LiveEdge } from './LiveEdge';

/** When a frame comes that was sent at some time. All times are milliseconds from the start of the stream. */
type Network = (sentAt: number) => number;

const steady: Network = (sentAt) => sentAt;
/**
 * All that is sent from 8000 up to 10,000 comes at once at 10,000.
 */
const stalling: Network = (sentAt) => (sentAt >= 8000 && sentAt < 10_000 ? 10_000 : sentAt);
/**
 * Frames of the first 200 ms of each second come together: those sent at 1000 and 1150 both at
 * 1200.
 */
const jittery: Network = (sentAt) => (sentAt % 1000 < 200 ? sentAt - (sentAt % 1000) + 200 : sentAt);

/**
 * Plays twenty seconds in a model of a video element that takes half a second to start. One that `waits` stops its clock
 * when it runs dry. The other kind lets it run on, and shows a frame only once it has the next.
 */
function play(interval: number, network: Network, element: 'waits' | 'runs on') {
  const edge = new LiveEdge();
  const positions: number[] = [];
  const frames: { sentAt: number; advice: number | 'jump'; isLate: boolean; delay: number }[] = [];
  // With `before` at 500 the clock stays at 0 for the first half second, while frames pile up.
  let [end, clock, before] = [0, 0, 500];
  for (let sentAt = 0; sentAt < 20_000; sentAt += interval) {
    const now = network(sentAt);
    clock += Math.max(0, now - before);
    before = Math.max(before, now);
    const isLate = clock > end;
    if (element === 'waits') clock = Math.min(clock, end);
    // The last frame has no next one yet, so the picture can't get past its start, and what the
    // clock gains on it is arrears.
    const played = element === 'waits' ? clock : Math.min(clock, positions.at(-1) ?? 0);
    const backlog = positions.filter((position) => position > played).length;
    const standing = { reserve: end - played, backlog, arrears: clock - played };
    // At 50 ms, eleven frames are in by 500, so the first advice finds a reserve of 500 to play
    // away.
    const advice = now > 500 ? edge.advise(standing, { frames: 1, interval, depth: 0 }, now) : interval;
    if (advice === 'jump') clock = end;
    // The time on the network plus what is still unplayed before this frame.
    frames.push({ sentAt, advice, isLate, delay: now - sentAt + end - clock });
    positions.push(end);
    end += advice === 'jump' ? interval : advice;
  }
  return { all: frames, from: (time: number) => frames.filter(({ sentAt }) => sentAt >= time) };
}

describe.each([
  { element: 'waits', interval: 50, delay: 60 },
  { element: 'waits', interval: 200, delay: 60 },
  { element: 'runs on', interval: 50, delay: 70 },
  { element: 'runs on', interval: 200, delay: 220 },
] as const)('an element that $element, with a frame every $interval ms,', ({ element, interval, delay }) => {
  const isStale = (frame: { delay: number }) => frame.delay > delay;

  test(`comes to a delay of ${delay} ms without a jump or a late frame`, () => {
    const { all, from } = play(interval, steady, element);
    expect(all.filter(({ advice, isLate }) => advice === 'jump' || isLate)).toEqual([]);
    expect(from(5000).filter(isStale)).toEqual([]);
  });

  test('is back there five seconds after a stall of two', () => {
    const frames = play(interval, stalling, element).from(15_000);
    expect(frames.filter((frame) => isStale(frame) || frame.isLate)).toEqual([]);
  });

  // The delay isn't checked here, since the reserve that bridges the gaps adds to it.
  test('keeps a reserve that is needed now and then', () => {
    const frames = play(interval, jittery, element).from(5000);
    expect(frames.filter(({ advice, isLate }) => advice === 'jump' || isLate)).toEqual([]);
  });
});

test('seconds of video that wait to be played are jumped over', () => {
  // At 50 ms each, 60 frames are 3000 ms of video, though only 600 are left on the timeline.
  const standing = { reserve: 600, backlog: 60, arrears: 0 };
  expect(new LiveEdge().advise(standing, { frames: 1, interval: 50, depth: 0 }, 0)).toBe('jump');
});

test.each([
  { dryAt: [100, 200], isWidened: false },
  { dryAt: [2000, 4000], isWidened: true },
])('an element that has run dry at $dryAt ms gets a wider margin: $isWidened', ({ dryAt, isWidened }) => {
  const edge = new LiveEdge();
  for (const position of dryAt) edge.noteDryRun(position);
  const duration = edge.advise(
    { reserve: 45, backlog: 1, arrears: 0 },
    { frames: 1, interval: 50, depth: 0 },
    0,
  );
  // A jump would become NaN and count as not widened.
  expect(Number(duration) > 50).toBe(isWidened);
});
