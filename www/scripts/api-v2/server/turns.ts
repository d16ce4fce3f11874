import type { Server } from '../Server';

/*
 * A slow recorder may answer log-ins in another order than they were sent in, or only after the log-out. It follows
 * whichever began last, or else the session of one user would come back under the settings of another.
 */

let turns = 0;

/** The log-in or log-out that each recorder has followed last. */
const followed = new WeakMap<Server, number>();

/** The place of a log-in or log-out that begins now. */
export const takeTurn = (): number => ++turns;

export const isOvertaken = (server: Server, turn: number): boolean => turn < (followed.get(server) ?? 0);

export function follow(server: Server, turn = takeTurn()): void {
  followed.set(server, turn);
}
