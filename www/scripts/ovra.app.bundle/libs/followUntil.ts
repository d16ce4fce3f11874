import { followStores } from './followStores';

/**
 * Looks now, and after every change of a store that it has read the last time, until it finds something, and calls back with that.
 * The returned function has it look at once, for what no store tells, such as the time.
 */
export function followUntil<Found>(
  look: () => Found | undefined,
  onFound: (found: Found) => void,
): () => void {
  let isOver = false;
  let unfollow = () => {};
  const lookAnew = () => {
    if (isOver) return;
    const found = look();
    if (found === undefined || isOver) return;
    isOver = true;
    unfollow();
    onFound(found);
  };
  unfollow = followStores(lookAnew);
  if (isOver) unfollow(); // it was there at once, when nothing could be unsubscribed yet
  return lookAnew;
}
