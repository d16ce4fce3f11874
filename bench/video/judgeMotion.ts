import type { SentFrame } from './Sighting';

/** Which of the frames that were sent has come onto the screen, and when. */
export type SeenFrame = { place: number; seenAt: number };

export type Motion = {
  /** For how many frames' time a picture has stood at most. */
  longestStand: number;
  /** How often an older picture has followed a newer one. */
  stepsBack: number;
};

/** Milliseconds; what is seen for less was read while the browser was drawing. */
const DRAWING_TIME = 8;

/** Tells how evenly the frames of a camera have come onto the screen. */
export function judgeMotion(sent: readonly SentFrame[], seen: readonly SeenFrame[]): Motion {
  const whole = seen.filter(
    ({ seenAt }, index) => (seen[index + 1]?.seenAt ?? Infinity) - seenAt >= DRAWING_TIME,
  );
  const changes = whole.slice(1).map((next, index) => ({ last: whole[index] ?? next, next }));
  const stands = changes.map(({ last, next }) => {
    const [from, to] = [Math.min(last.place, next.place), Math.max(last.place, next.place)];
    return (next.seenAt - last.seenAt) / longestDistance(sent.slice(from, to + 2));
  });
  return {
    longestStand: Math.max(0, ...stands),
    stepsBack: changes.filter(({ last, next }) => next.place < last.place).length,
  };
}

/** From one frame to the next: while a camera changes its frame rate, the slower one counts. */
const longestDistance = (frames: readonly SentFrame[]) =>
  Math.max(...frames.slice(1).map(({ time }, index) => time - (frames[index]?.time ?? time)));
