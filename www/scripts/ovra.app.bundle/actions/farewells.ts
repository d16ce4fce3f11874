/*
 * What web services must still hear before the page may go, such as the end of a log-in. A page that is loaded anew
 * would cut it off.
 */

const underWay = new Set<Promise<unknown>>();

/** @param answered settles when the web service has heard, or can't be reached */
export function addFarewell(answered: Promise<unknown>): void {
  underWay.add(answered);
  const end = () => underWay.delete(answered);
  answered.then(end, end);
}

/** Waits for all farewells, also for those that are added meanwhile. */
export async function farewellsHeard(): Promise<void> {
  while (underWay.size > 0) await Promise.allSettled(underWay);
}
