import type { ResponseStatus } from '../../api-v2/ResponseStatus';
import type { Callback } from '../../api-v2/request/call';

/** What goes first when many requests wait. `urgent` is what somebody waits for, and what a log-in was for. */
const ranks = ['urgent', 'load', 'logIn', 'detail'] as const;
export type Rank = (typeof ranks)[number];

/** How many of these requests are under way: a browser has six connections to a web service, and pictures need some. */
const PLACES = 4;
/** Milliseconds after which a request gives its place to the next one: a silent system must not hold up the others. */
const PATIENCE = 1000;

const waiting: Record<Rank, (() => void)[]> = { urgent: [], load: [], logIn: [], detail: [] };
let free = PLACES;
let isOver = false;

/**
 * Asks a system for something when its turn has come, and resolves with all that is reported, the status first.
 * @param isWanted is asked at that moment: nothing is sent any more, and there is no answer, when it says no
 */
export function ask<Results extends readonly unknown[]>(
  rank: Rank,
  isWanted: () => boolean,
  operate: (callback: Callback<Results>) => void,
): Promise<[status: ResponseStatus, ...results: Partial<Results>] | undefined> {
  return new Promise((resolve) => {
    waiting[rank].push(() => {
      if (!isWanted()) {
        resolve(undefined);
        return;
      }
      free -= 1;
      const leave = once(() => {
        free += 1;
        startNext();
      });
      const timer = setTimeout(leave, PATIENCE);
      operate((status, ...results) => {
        clearTimeout(timer);
        resolve([status, ...results]);
        queueMicrotask(leave); // whoever gets the answer may have something more urgent to ask than those who wait
      });
    });
    startNext();
  });
}

/** Lets nobody ask any more, for a page that is about to go: no system comes up again there. */
export function stopAsking(): void {
  isOver = true;
}

function startNext(): void {
  while (free > 0 && !isOver) {
    const rank = ranks.find((one) => waiting[one].length > 0);
    if (!rank) return;
    waiting[rank].shift()?.();
  }
}

function once(work: () => void): () => void {
  let isDone = false;
  return () => {
    if (isDone) return;
    isDone = true;
    work();
  };
}
