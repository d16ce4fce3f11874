/**
 * How many items at the beginning of a list pass a test that none passes after the first that doesn't.
 *
 * @param from so many are known to pass. The search goes on from there, and is quickest when few more do.
 */
export function countWhile<Item>(items: readonly Item[], passes: (item: Item) => boolean, from = 0): number {
  let low = from;
  let high = items.length;
  if (from > 0) {
    let step = 1;
    while (low + step <= high && passes(items[low + step - 1] as Item)) {
      low += step;
      step *= 2;
    }
    high = Math.min(high, low + step - 1);
  }
  while (low < high) {
    const middle = (low + high) >>> 1;
    if (passes(items[middle] as Item)) low = middle + 1;
    else high = middle;
  }
  return low;
}
