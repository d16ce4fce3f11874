import type { Search } from '../../api-v2/video/Search';

const works = new WeakMap<Search, Promise<unknown>>();

/** Keeps a search on the web service until some work on it is done, also when the user has gone on to another one by then. */
export function holdSearch<Result>(search: Search, work: Promise<Result>): Promise<Result> {
  works.set(search, Promise.allSettled([works.get(search), work]));
  return work;
}

/** Resolves when nothing holds the search any more. */
export async function untilFree(search: Search): Promise<void> {
  await works.get(search);
}
