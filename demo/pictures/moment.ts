import { BEAT, motionAt } from './motion';
import type { SceneName } from './scenes';

/** A scene in motion changes thirty times a second. */
const TICK = 1000 / 30;

/** The first moment at which a scene looked as it does at `time`: one picture does for both. */
export function momentOf(scene: SceneName, time: number): number {
  const step = motionAt(scene, time) ? TICK : BEAT;
  return Math.ceil(Math.floor(time / step) * step);
}
