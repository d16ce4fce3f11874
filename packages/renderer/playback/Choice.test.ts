/*
 * Checks which stream a player picks as its streams play well, play badly or break. No video is
 * involved: `open` makes a `Choice` over made-up H.264 streams, and the tests report frames to it
 * while a false clock moves on. What the network carries is remembered outside the single player,
 * so several players in one test affect each other.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type Candidate, findCandidates } from '../engines/candidates';
import { PLAYBACK_ENGINES } from '../index';
import { noteNewNetwork } from '../network/newNetwork';
import { liveSource } from '../page/sources';
import type { Source } from '../Source';
import { Choice } from './Choice';

const HEIGHTS = [1080, 720, 360, 180];

const streamsOf = (camera: number, heights = HEIGHTS) =>
  heights.map((height, place) => {
    // Widths follow from 16:9, so 1080 gives 1920 and 180 gives 320.
    const size = { width: (height * 16) / 9, height };
    // The id holds the place in the list, not the height, so the same stream can come back with
    // another size.
    const id = `${camera}.${place}`;
    return liveSource('websocket-h264', { host: 'http://gate.example/', session: '1', id, fps: 10, ...size });
  });

/** The smallest one that fills the panel as far as its shape allows. */
const select = (offered: Source[], panelWidth: number, panelHeight: number) =>
  offered
    .toSorted((one, other) => Number(one.width) - Number(other.width))
    .find(({ width, height }) => Number(width) >= panelWidth || Number(height) >= panelHeight) ?? offered[0];

// Only `performance` is false; time passes for the choice just when `repeat` advances it.
beforeEach(() => void vi.useFakeTimers({ toFake: ['performance'] }));
afterEach(() => {
  vi.useRealTimers();
  noteNewNetwork();
});

/**
 * Acts first and then lets the interval pass: 20 seconds at 4000 ms make five calls, at 0, 4, 8,
 * 12 and 16 seconds.
 */
function repeat(act: () => void, seconds: number, interval = 100): void {
  for (let time = 0; time < seconds * 1000; time += interval) {
    act();
    vi.advanceTimersByTime(interval);
  }
}

/** Plays one camera, as far as that concerns its choice. */
function open(camera = 1, panel = { width: 1280, height: 720 }) {
  const choice = new Choice(findCandidates(streamsOf(camera), PLAYBACK_ENGINES, 'live'), select);
  const choose = () => {
    const chosen = choice.choose(panel, 0);
    if (typeof chosen === 'string') throw new Error(`Nothing is chosen: ${chosen}`);
    return chosen;
  };
  // The frame has to be noted before the measurement that follows from it.
  const showFrame = (candidate: Candidate) => {
    choice.noteFrame(candidate);
    choice.measure(candidate, true).note();
  };
  // The default interval of 100 ms is the pace of a stream with 10 frames per second, so it counts
  // as playing well.
  const play = (candidate: Candidate, seconds: number, interval?: number) =>
    repeat(() => showFrame(candidate), seconds, interval);
  // Acts out a takeover: the stream chosen now replaces the present one, which is how a larger
  // size becomes known as carried.
  const grow = (present: Candidate) => {
    const next = choose();
    choice.noteSuccession(present, next);
    return next;
  };
  return { choice, choose, showFrame, play, grow, heightOf: () => choose().source.height };
}

// Both panels differ in shape from the video. A picture of 640 × 360 fills half the height of 2800
// × 720, so the limit becomes 1400 × 360, and 360 is the smallest height that `select` accepts. In
// the tall panel the width decides in the same way.
test.each([
  { shape: 'wide', panel: { width: 2800, height: 720 } },
  { shape: 'tall', panel: { width: 1280, height: 2800 } },
])('in a $shape panel, a stream that plays well is no less than what the network carries', ({ panel }) => {
  const { choice, choose, play, grow, heightOf } = open(1, panel);
  const first = choose();
  play(first, 2);
  expect(choice.tryLarger(first)).toBe(true);
  const second = grow(first);
  expect(second.source.height).toBe(360);
  // The stream has already taken over, so this complaint must not push the choice below it, nor
  // that of a second player.
  choice.noteTooMuch(second);
  expect(heightOf()).toBe(360);
  expect(open(2, panel).heightOf()).toBe(360);
});

test('of several players, one tries a larger stream, then two, and none for a while where that was too much', () => {
  const players = [1, 2, 3, 4].map((camera) => {
    const player = open(camera);
    return { ...player, first: player.choose() };
  });
  // All players show their frames in the same step of the clock. `tryLarger` starts a trial where
  // it returns true, so the order of the players decides who gets one.
  const findTrying = (seconds = 2) => {
    repeat(() => players.forEach(({ showFrame, first }) => void showFrame(first)), seconds);
    return players.filter(({ choice, first }) => choice.tryLarger(first));
  };
  expect(findTrying()).toEqual([players[0]]);
  players[0]?.grow(players[0].first);
  players.shift();
  expect(findTrying()).toEqual(players.slice(0, 2));
  players[0]?.choice.noteTooMuch(players[0].first);
  expect(findTrying()).toEqual([]);
  // Of the three that are left, two have had their trial, so after the longer wait it is the last
  // one's turn.
  expect(findTrying(10)).toEqual(players.slice(2));
});

test('a stream that has played badly stays once it is well, and has its next turn where another one was opened', () => {
  const { choice, choose, play } = open();
  const first = choose();
  // One frame in four seconds, where ten per second are due, is bad enough to be given up.
  play(first, 20, 4000);
  expect(choice.giveUpBad(first)).toBe(true);
  const other = choose();
  expect(other).not.toBe(first);
  choice.setAside(other, 'broken');
  play(first, 20);
  choice.giveUpBad(first);
  choice.takeBack();
  expect(choose()).toBe(first);

  // This time the other stream does open and plays, and the first gets its next turn all the same.
  play(first, 20, 4000);
  choice.giveUpBad(first);
  play(choose(), 20);
  choice.takeBack();
  expect(choose()).toBe(first);
});

test('a stream that has another size by now is chosen by that', () => {
  const { choice, heightOf } = open();
  expect(heightOf()).toBe(180);
  // The last two places swap sizes: the stream that had 180 now has 360. Going by the old size
  // would give 360.
  choice.update(findCandidates(streamsOf(1, [1080, 720, 180, 360]), PLAYBACK_ENGINES, 'live'));
  expect(heightOf()).toBe(180);
});

test('where the smallest stream has dried up, no larger one is tried in its place', () => {
  const { choice, choose, play } = open();
  const small = choose();
  play(small, 5);
  choice.setAside(small, 'silent');
  // Calls the choice directly, as `choose` throws on such an answer. Three larger streams are
  // left, yet none is offered; the next call returns to the small one.
  expect(choice.choose({ width: 1280, height: 720 }, 0)).toBe('exhausted');
  expect(choose()).toBe(small);
});
