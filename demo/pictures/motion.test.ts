/*
 * Checks, scene by scene, that `motionAt` and `motionBetween` tell the same story and that each
 * act yields finite shapes.
 */
import { expect, test } from 'vitest';
import { diceFor } from './dice';
import { motionAt, motionBetween } from './motion';
import { type SceneName, scenes } from './scenes';

const names = Object.keys(scenes) as SceneName[];
/**
 * Local time, as `bustleAt` reads local hours: from noon to three the daytime chance holds, so
 * 0.45 gives about 81 spans in 180 minutes.
 */
const noon = new Date(2025, 11, 4, 12).getTime();
const HOUR = 3_600_000;

test.each(names)('%s: a camera reports motion exactly in the spans of its timeline', (scene) => {
  const spans = motionBetween(scene, noon, noon + 3 * HOUR);
  expect(spans.length).toBeGreaterThan(20);
  for (const { start, end } of spans.slice(1, -1)) {
    expect([start - 1, start, end - 1, end].map((time) => motionAt(scene, time))).toEqual([
      false,
      true,
      true,
      false,
    ]);
  }
});

test('a span that is under way is cut off at both ends', () => {
  // With no motion at all, the fallback asks for 10 to -10, gets no span and fails the test.
  const [{ start, end } = { start: 0, end: 0 }] = motionBetween('dock', noon, noon + HOUR);
  expect(motionBetween('dock', start + 10, end - 10)).toEqual([{ start: start + 10, end: end - 10 }]);
  expect(motionBetween('dock', end, end)).toEqual([]);
});

test.each(names)('%s: every act fits into its minute and shows something in the middle', (scene) => {
  for (const act of scenes[scene].acts) {
    expect(act.lasts).toBeLessThan(60);
    // Acts without a fixture leave the scene's own at 0, its state at rest.
    const state = act.fixture?.(act.lasts / 2) ?? 0;
    const things = [...act.show(act.lasts / 2, diceFor(scene, 1)), ...(scenes[scene].fixture?.(state) ?? [])];
    expect(things.length).toBeGreaterThan(0);
    expect(things.flatMap(({ low, high }) => [...low, ...high]).every(Number.isFinite)).toBe(true);
  }
});
