import type { Listing } from './Listing';

/**
 * Milliseconds after which a list that is on the screen has grown old. What is missing in it is believed 25 seconds after the
 * first answer without it, so whatever has changed shows within two minutes.
 */
const LIFETIME = 70_000;

/** Milliseconds for which a list that has just come is as good as a new one: several things may open together. */
const PRESENT = 1000;

/** Milliseconds between two looks at how old the lists are. */
const PERIOD = 5000;

/** A list that is known, and can be asked for. Whatever isn't has its `Repetition`. */
export type ShownList = {
  listing: Pick<Listing<never>, 'age' | 'beginRenewal'>;
  /** Resolves with the answer. */
  renew: () => Promise<unknown>;
};

/** So many lists are asked for at a time. A browser has six connections to a web service, and a slow one must leave some to video. */
const PLACES = 2;

let taken = 0;
const waiting: (() => void)[] = [];

/** Works as soon as there is a place for it, if it is still wanted then. */
async function takePlace(isWanted: () => boolean, work: () => Promise<unknown>): Promise<void> {
  if (taken >= PLACES) await new Promise<void>((resolve) => waiting.push(resolve));
  else taken += 1;
  try {
    if (isWanted()) await work();
  } finally {
    const next = waiting.shift();
    if (next) next();
    else taken -= 1;
  }
}

/**
 * The one rule for lists that are known: each is asked for again when something opens that shows it, and whenever it has grown old,
 * until the returned function is called, when that leaves the screen.
 */
export function renewWhileShown(getLists: () => readonly ShownList[]): () => void {
  let isShown = true;
  const look = (age: number) => {
    if (document.hidden) return; // nobody reads them until the page is seen again
    for (const { listing, renew } of getLists()) {
      const isDue = () => isShown && listing.age >= age; // somebody else may have asked until there is a place
      if (!isDue()) continue;
      void takePlace(isDue, () => {
        listing.beginRenewal();
        return renew();
      });
    }
  };
  look(PRESENT);
  const timer = setInterval(() => look(LIFETIME), PERIOD);
  return () => {
    isShown = false;
    clearInterval(timer);
  };
}
