/*
 * Checks where a camera head points after a command by asking it for positions at later times,
 * which it works out from the time it is given. Only the last test moves the clock itself, since a
 * stop takes effect at the present moment.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { PtzHead } from './PtzHead';

const HOUR = 3_600_000;

/**
 * Real milliseconds pass between a command and `now`, so pan and tilt may be off by less than 0.5
 * and zoom by less than 0.05.
 */
const closeTo = (aim: { pan: number; tilt: number; zoom: number }) => ({
  pan: expect.closeTo(aim.pan, 0),
  tilt: expect.closeTo(aim.tilt, 0),
  zoom: expect.closeTo(aim.zoom, 1),
});

// At zoom 1, full speed pans 60 degrees a second, so speed 50 gives 60 * 50 / 100 = 30. Zooming
// out at zoom 1 is already at its limit.
test.each([
  { dir: 'right', speed: 50, second: { pan: 30, tilt: 0, zoom: 1 }, limit: { pan: 95, tilt: 0, zoom: 1 } },
  { dir: 'right', speed: 10, second: { pan: 6, tilt: 0, zoom: 1 }, limit: { pan: 95, tilt: 0, zoom: 1 } },
  {
    dir: 'downLeft',
    speed: 25,
    second: { pan: -15, tilt: -10, zoom: 1 },
    limit: { pan: -40, tilt: -20, zoom: 1 },
  },
  { dir: 'zoomIn', speed: 100, second: { pan: 0, tilt: 0, zoom: 3 }, limit: { pan: 0, tilt: 0, zoom: 8 } },
  { dir: 'zoomOut', speed: 100, second: { pan: 0, tilt: 0, zoom: 1 }, limit: { pan: 0, tilt: 0, zoom: 1 } },
])('$dir at speed $speed leads to $second in a second, and never beyond $limit', (given) => {
  const head = new PtzHead('yard');
  head.speeds = { pan: given.speed, tilt: given.speed, zoom: given.speed };
  head.move(given.dir);
  const now = Date.now();
  expect(head.positionAt(now + 1000)).toEqual({ ...closeTo(given.second), isMoving: true });
  expect(head.positionAt(now + HOUR)).toEqual({ ...given.limit, isMoving: true });
});

test('a preset is reached within a second, softly, and the picture is sharp from then on', () => {
  const gate = { name: 'Gate', pan: 40, tilt: -6, zoom: 4 };
  const head = new PtzHead('yard', [gate]);
  expect(head.sightAt(Date.now())).toBeUndefined();
  head.recall(gate);
  const now = Date.now();
  // Half the time is half the way, 0.5 * 0.5 * (3 - 2 * 0.5) = 0.5, and zoom grows by factors: 4
  // ** 0.5 = 2.
  expect(head.positionAt(now + 500)).toEqual({ ...closeTo({ pan: 20, tilt: -3, zoom: 2 }), isMoving: true });
  expect(head.sightAt(now + 500)).toMatchObject({ isTurning: true });
  const { name, ...aim } = gate;
  expect(head.positionAt(now + 1001)).toEqual({ ...aim, isMoving: false });
  // This moment and the one 60 ms earlier both lie past the glide of 1000 ms, so their aims are
  // equal.
  expect(head.sightAt(now + 1100)).toEqual({ kind: 'aimed', aim, isTurning: false });
});

test('a stop ends the way to a preset where the camera is just then', () => {
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() });
  onTestFinished(() => void vi.useRealTimers());
  const gate = { name: 'Gate', pan: 40, tilt: -6, zoom: 4 };
  const head = new PtzHead('yard', [gate]);
  head.recall(gate);
  vi.advanceTimersByTime(500);
  head.move('none');
  const stopped = { ...closeTo({ pan: 20, tilt: -3, zoom: 2 }), isMoving: false };
  expect(head.positionAt(Date.now() + HOUR)).toEqual(stopped);
});
