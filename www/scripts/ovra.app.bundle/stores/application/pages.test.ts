/*
 * Tables of cases pin down how the way back through the pages grows, what is left of it once a
 * search is taken off, and whether it still leads to a search. Each row becomes a test of its own.
 * Histories are passed in and handed back, with no state between them, so rows can be added or
 * reordered freely.
 */
import { expect, test } from 'vitest';
import { type PageType, PageTypes } from '../../libs/PageTypes';
import { addToHistory, keepsSearch, leaveSearch } from './pages';

const {
  live,
  cameras,
  cameraDetails,
  configuration,
  previousSearches,
  systemAlerts,
  servers,
  settings,
  advancedSettings,
  splashScreen,
  eula,
  searchSelection,
  search,
  listSearch,
  searchFocusPtzPresets,
} = PageTypes;

// In the alerts row, the last page is not the advanced settings, so the recorders are no root:
// they are found at index 1, and the way is cut to two entries. In the search row the cut leaves
// the search alone, so its set-up is put in front.
test.each<{ what: string; before: PageType[]; page: PageType; after: PageType[] }>([
  { what: 'a new page comes last', before: [live], page: cameras, after: [live, cameras] },
  { what: 'the same page again', before: [live, cameras], page: cameras, after: [live, cameras] },
  {
    what: 'a page on the way back cuts it short',
    before: [live, cameras, cameraDetails],
    page: cameras,
    after: [live, cameras],
  },
  { what: 'nothing lies behind the live page', before: [servers, settings], page: live, after: [live] },
  {
    what: 'nor behind the recorders, coming from the advanced settings',
    before: [live, settings, advancedSettings],
    page: servers,
    after: [servers],
  },
  {
    what: 'a step back from the alerts to the recorders leads on from there, and not into the alerts again',
    before: [live, servers, systemAlerts],
    page: servers,
    after: [live, servers],
  },
  { what: 'but else it does', before: [live, settings], page: servers, after: [live, settings, servers] },
  {
    what: 'a search without the right to live video has its set-up behind it, also coming back from there',
    before: [search, searchSelection],
    page: search,
    after: [searchSelection, search],
  },
  { what: 'there is no way back from the splash screen', before: [live], page: splashScreen, after: [] },
  { what: 'nor from the agreement', before: [live], page: eula, after: [] },
])('$what', ({ before, page, after }) => {
  expect(addToHistory(before, page)).toEqual(after);
});

// The last row has nothing left once the search is filtered out. As some page must be shown, the
// state then comes back unchanged.
test.each<{ what: string; history: PageType[]; page: PageType; left: PageType[] }>([
  {
    what: 'a search is left for the page before it',
    history: [live, searchSelection, search],
    page: searchSelection,
    left: [live, searchSelection],
  },
  {
    what: 'every page of the search is left',
    history: [live, search, listSearch, searchFocusPtzPresets],
    page: live,
    left: [live],
  },
  {
    what: 'another page stays, and no longer leads back to the search',
    history: [live, search, cameras],
    page: cameras,
    left: [live, cameras],
  },
  { what: 'a search with nothing behind it stays', history: [search], page: search, left: [search] },
])('$what', ({ history, page, left }) => {
  // The page shown is the last entry of the way; no row is empty, so the fallback only satisfies
  // the type.
  const currentPage = history.at(-1) ?? live;
  expect(leaveSearch({ currentPage, pageHistory: history })).toEqual({
    currentPage: page,
    pageHistory: left,
  });
});

// Order decides: a set-up page opened after the search lies on top of it, but going back to one
// that came before cuts the search off.
test.each<{ pages: PageType[]; isKept: boolean }>([
  { pages: [live, search], isKept: true },
  { pages: [live, search, listSearch, configuration, systemAlerts], isKept: true },
  { pages: [live, search, searchSelection, previousSearches], isKept: true },
  { pages: [live, searchSelection, search, searchSelection], isKept: false },
  { pages: [live, search, cameras, live], isKept: false },
  { pages: [live, search, splashScreen], isKept: false },
])('on the way $pages a search is kept: $isKept', ({ pages, isKept }) => {
  // The visits are replayed one by one, since the plain list would still contain a search that has
  // been cut off.
  expect(keepsSearch(pages.reduce<readonly PageType[]>(addToHistory, []))).toBe(isKept);
});
