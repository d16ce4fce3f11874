import type { Dice } from '../dice';
import type { Thing } from '../space/things';

/** Something that happens in a scene now and then, always in the same way but with other people. */
export type Act = {
  /** Seconds from its first to its last picture. */
  readonly lasts: number;
  /** What can be seen of it some seconds after its beginning. */
  show(seconds: number, dice: Dice): Thing[];
  /** How far it moves the fixture of the scene then: 0 (at rest, when left out) to 1. */
  fixture?(seconds: number): number;
};

/** Several things that happen at once. */
export const together = (...acts: readonly Act[]): Act => ({
  lasts: Math.max(...acts.map(({ lasts }) => lasts)),
  show: (seconds, dice) =>
    acts.flatMap((act, index) =>
      seconds < act.lasts ? act.show(seconds, (throwNumber) => dice(throwNumber + index * 20)) : [],
    ),
  fixture: (seconds) => Math.max(...acts.map((act) => act.fixture?.(seconds) ?? 0)),
});

/** An act that begins some seconds later. */
export const later = (delay: number, act: Act): Act => ({
  lasts: delay + act.lasts,
  show: (seconds, dice) => (seconds < delay ? [] : act.show(seconds - delay, dice)),
  fixture: (seconds) => act.fixture?.(seconds - delay) ?? 0,
});

/** A machine that is always there runs once. */
export const machine = (lasts: number): Act => ({
  lasts,
  show: () => [],
  fixture: (seconds) => seconds / lasts,
});

/** Seconds that a door or a barrier takes to open. */
const OPENING = 1.5;

/** An act during which the door begins to open at one second and is closed again at another. */
export const withDoor = (opened: number, closed: number, act: Act): Act => ({
  ...act,
  fixture: (seconds) => Math.max(0, Math.min(1, (seconds - opened) / OPENING, (closed - seconds) / OPENING)),
});
