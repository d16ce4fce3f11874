import type { Server } from '../Server';

/*
 * A slow recorder may answer log-ins in another order than they were sent in, or only after the log-out. It follows
 * whichever began last, or else the session of one user would come back under the settings of another.
 */

let turns = 0;

type Change = 'login' | 'logout';

/** The log-in or log-out that each recorder has followed last. */
const followed = new WeakMap<Server, { turn: number; change: Change }>();

/** The place of a log-in or log-out that begins now. */
export const takeTurn = (): number => ++turns;

/** What the recorder has followed that began later, if anything. */
export function findOvertaker(server: Server, turn: number): Change | undefined {
  const last = followed.get(server);
  return last && turn < last.turn ? last.change : undefined;
}

export function follow(server: Server, change: Change, turn = takeTurn()): void {
  followed.set(server, { turn, change });
}
