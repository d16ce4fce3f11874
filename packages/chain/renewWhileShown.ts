import type { Listing } from './Listing';
import { askAs } from './wish';

/**
 * Milliseconds after which a list that is on the screen has grown old. What is missing in it is believed 25 seconds after the
 * first answer without it, so whatever has changed shows within two minutes.
 */
export const LIFETIME = 70_000;

/** Milliseconds for which a list that has just come is as good as a new one: several things may open together. */
const PRESENT = 1000;

/** Milliseconds between two looks at how old the lists are. */
const PERIOD = 5000;

/** How many times as long as a renewal the rest after it is, and how many milliseconds at most. */
const REST = 9;
const LONGEST_REST = 300_000;

/**
 * For how many milliseconds nothing is renewed after a renewal that has taken so many: over a narrow road, there would be no room for
 * what the user asks for.
 */
export const getRestAfter = (taken: number): number => Math.min(REST * taken, LONGEST_REST);

/** To prepare hundreds of questions takes longer than a frame. So many are asked in one task. */
const AT_ONCE = 20;

/** A list that is known, and can be asked for. Whatever isn't has its `Repetition`. */
export type ShownList = {
  listing: Pick<Listing<never>, 'age' | 'beginRenewal'>;
  /** Resolves with the answer, and whether that has brought the list. */
  renew: () => Promise<boolean>;
};

/**
 * The one rule for lists that are known: each is asked for again when something opens that shows it, and whenever it has grown old,
 * until the returned function is called, when that leaves the screen.
 */
export function renewWhileShown(getLists: () => readonly ShownList[]): () => void {
  // Time is counted by looks: nobody takes any room while the device sleeps.
  let looks = 0;
  let nextLook = 0;
  const look = (age: number) => {
    const begunAt = looks;
    if (document.hidden) return; // nobody reads them until the page is seen again
    const old = getLists().filter(({ listing }) => listing.age >= age);
    for (const { listing, renew } of old.slice(0, AT_ONCE)) {
      const end = listing.beginRenewal();
      const rest = (hasCome: boolean) => {
        if (!hasCome) return; // whoever answers nothing takes no room, either
        nextLook = Math.max(nextLook, looks + getRestAfter((looks - begunAt) * PERIOD) / PERIOD);
      };
      void askAs({ rank: 'renewal' }, renew).finally(end).then(rest);
    }
    // It looks anew then: whoever has logged out meanwhile must not be asked.
    if (old.length > AT_ONCE) setTimeout(() => look(age));
  };
  look(PRESENT);
  const timer = setInterval(() => {
    looks += 1;
    if (looks >= nextLook) look(LIFETIME);
  }, PERIOD);
  return () => clearInterval(timer);
}
