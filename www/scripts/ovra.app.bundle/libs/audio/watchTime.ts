import type { Sound } from './audioOutput';

/** Milliseconds between two looks. They are counted rather than timed, or a busy page would blame the context for its own delay. */
const LOOK = 250;

/** Looks that all find the same time: three seconds, as wireless speakers may take to wake up. Another context may want a touch first. */
const PATIENCE = 12;

/**
 * Calls when a context says that it runs, but its time stands. An iPhone may leave one like that after a call, and only another one is
 * heard then. Where no other does better, as on a machine without speakers, it calls ever more rarely.
 */
export function watchTime(onStanding: () => void): Sound {
  let patience = PATIENCE;
  return (context) => {
    let time = context.currentTime;
    let looks = 0;
    const timer = setInterval(() => {
      const { currentTime } = context;
      looks = currentTime === time ? looks + 1 : 0;
      time = currentTime;
      if (looks === 0) patience = PATIENCE;
      if (looks < patience) return;
      patience *= 2;
      onStanding();
    }, LOOK);
    return () => clearInterval(timer);
  };
}
