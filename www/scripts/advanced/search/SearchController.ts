import { onFirstSearch } from './onFirstSearch';

/** Owns the search. All that it does comes when search mode is first entered, and lives as long as the page. */
export class SearchController {
  constructor() {
    onFirstSearch(({ SearchRun, ThumbnailFrames }) => {
      new ThumbnailFrames();
      const run = new SearchRun();
      queueMicrotask(() => run.begin()); // the search bar comes with the same parts, and is there by then
    });
  }
}
