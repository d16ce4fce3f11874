/**
 * For each image, the call whose search it is to show. The answer to an earlier one comes too late: somebody would see a time or
 * a camera that they have left.
 */
export const awaitedSearches = new WeakMap<Element, object>();
