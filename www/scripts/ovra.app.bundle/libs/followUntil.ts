import { followStores } from './followStores';

/**
 * Looks now, and after every change of a store that it has read the last time, until it finds something, and calls back with that.
 * The returned function ends the search.
 */
export function followUntil<Found>(
  look: () => Found | undefined,
  onFound: (found: Found) => void,
): () => void {
  let isOver = false;
  const unfollow = followStores(() => {
    if (isOver) return;
    const found = look();
    if (found === undefined || isOver) return;
    isOver = true; // it may have been there at once, when nothing can be unsubscribed yet
    onFound(found);
  });
  const stop = () => {
    isOver = true;
    unfollow();
  };
  if (isOver) stop();
  return stop;
}
