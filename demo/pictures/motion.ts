import type { Act } from './acts/Act';
import { type Dice, diceFor } from './dice';
import { type SceneName, scenes } from './scenes';

/** Times in milliseconds since 1970, the end not included. */
export type Span = { readonly start: number; readonly end: number };

/** Something that goes on in a scene. */
type Happening = Span & { readonly act: Act; readonly dice: Dice };

/** In each minute at most one thing happens; every act is shorter. */
const MINUTE = 60_000;

/** Milliseconds in which a resting scene changes once: its clock, its blinking lamps. Motion begins with a beat. */
export const BEAT = 500;

/** How likely it is that something happens in a minute. */
function bustleAt(time: number, { bustle = 0.45 }: { bustle?: number }): number {
  const hour = new Date(time).getHours();
  if (hour >= 7 && hour < 19) return bustle;
  return hour >= 5 && hour < 23 ? 0.2 : 0.08;
}

function happeningIn(name: SceneName, minute: number): Happening | undefined {
  const scene = scenes[name];
  const dice = diceFor(name, minute);
  const act = scene.acts[Math.floor(dice(-1) * scene.acts.length)];
  if (!act || dice(-2) >= bustleAt(minute * MINUTE, scene)) return undefined;
  const duration = Math.ceil((act.lasts * 1000) / BEAT) * BEAT;
  const start = minute * MINUTE + Math.floor((dice(-3) * (MINUTE - duration)) / BEAT) * BEAT;
  return { start, end: start + duration, act, dice };
}

/** What goes on in a scene at some time, the same whenever it is asked. */
export function happeningAt(scene: SceneName, time: number): Happening | undefined {
  const happening = happeningIn(scene, Math.floor(time / MINUTE));
  return happening && happening.start <= time && time < happening.end ? happening : undefined;
}

/** Whether a camera in front of the scene reports motion. */
export const motionAt = (scene: SceneName, time: number): boolean => happeningAt(scene, time) !== undefined;

/** All motion in a scene from `start` to `end`, in order; cut off at both ends. */
export function motionBetween(scene: SceneName, start: number, end: number): Span[] {
  const spans: Span[] = [];
  for (let minute = Math.floor(start / MINUTE); minute * MINUTE < end; minute++) {
    const happening = happeningIn(scene, minute);
    if (!happening || happening.end <= start || happening.start >= end) continue;
    spans.push({ start: Math.max(start, happening.start), end: Math.min(end, happening.end) });
  }
  return spans;
}
