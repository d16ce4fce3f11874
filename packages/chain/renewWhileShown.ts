import type { Listing } from './Listing';
import { steadyNow } from './steadyNow';
import { askAs } from './wish';

/**
 * Milliseconds after which a list that is on the screen has grown old. What is missing in it is believed 25 seconds after the
 * first answer without it, so whatever has changed shows within two minutes.
 */
const LIFETIME = 70_000;

/** Milliseconds for which a list that has just come is as good as a new one: several things may open together. */
const PRESENT = 1000;

/** Milliseconds between two looks at how old the lists are. */
const PERIOD = 5000;

/**
 * How many times as long as the last renewals have taken nothing is renewed after them: over a narrow road, they would leave no room
 * for what the user asks for.
 */
const REST = 9;

/** To prepare hundreds of questions takes longer than a frame. So many are asked in one task. */
const AT_ONCE = 20;

/** A list that is known, and can be asked for. Whatever isn't has its `Repetition`. */
export type ShownList = {
  listing: Pick<Listing<never>, 'age' | 'beginRenewal'>;
  /** Resolves with the answer. */
  renew: () => Promise<unknown>;
};

/**
 * The one rule for lists that are known: each is asked for again when something opens that shows it, and whenever it has grown old,
 * until the returned function is called, when that leaves the screen.
 */
export function renewWhileShown(getLists: () => readonly ShownList[]): () => void {
  let restUntil = Number.NEGATIVE_INFINITY;
  const rest = (begunAt: number) => {
    const now = steadyNow();
    restUntil = Math.max(restUntil, now + REST * (now - begunAt));
  };
  const look = (age: number) => {
    const now = steadyNow();
    if (document.hidden) return; // nobody reads them until the page is seen again
    const old = getLists().filter(({ listing }) => listing.age >= age);
    for (const { listing, renew } of old.slice(0, AT_ONCE)) {
      const end = listing.beginRenewal();
      void askAs({ rank: 'renewal' }, renew).finally(() => {
        end();
        if (listing.age < steadyNow() - now) rest(now); // whoever answers nothing takes no room either
      });
    }
    // It looks anew then: whoever has logged out meanwhile must not be asked.
    if (old.length > AT_ONCE) setTimeout(() => look(age));
  };
  look(PRESENT);
  const timer = setInterval(() => steadyNow() < restUntil || look(LIFETIME), PERIOD);
  return () => clearInterval(timer);
}
