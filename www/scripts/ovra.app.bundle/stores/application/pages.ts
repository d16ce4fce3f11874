import { appRequiresEula } from '../../libs/connection/OvraUtils';
import { type PageType, PageTypes } from '../../libs/PageTypes';

export type PageState = {
  currentPage: PageType;
  /** The way back, oldest first. After a change of page its last entry is the page shown. */
  pageHistory: readonly PageType[];
};

/** The page that is shown when `page` is asked for. */
export function resolvePage(page: PageType, acceptedEula: boolean): PageType {
  if (appRequiresEula() && !acceptedEula) return PageTypes.eula;
  return page === PageTypes.start ? PageTypes.splashScreen : page;
}

/** The way back once `page` is shown. A page that is already on the way cuts it short, so nobody walks in circles. */
export function addToHistory(history: readonly PageType[], page: PageType): readonly PageType[] {
  const last = history.at(-1);
  if (page === last) return history;
  if (page === PageTypes.splashScreen || page === PageTypes.eula) return [];
  const isRoot =
    page === PageTypes.live || (page === PageTypes.servers && last === PageTypes.advancedSettings);
  if (isRoot) return [page];
  const index = history.indexOf(page);
  const way = index < 0 ? [...history, page] : history.slice(0, index + 1);
  // Whoever may not watch live has begun where it was set up, and the next one may have been set up above it.
  return page === PageTypes.search && way.length === 1 ? [PageTypes.searchSelection, page] : way;
}

/** They show a search. */
const SEARCH_PAGES: readonly PageType[] = [
  PageTypes.search,
  PageTypes.listSearch,
  PageTypes.searchFocusPtzPresets,
];

/** On them the next search is set up. */
const SET_UP_PAGES: readonly PageType[] = [
  PageTypes.searchSelection,
  PageTypes.searchCameras,
  PageTypes.searchAudioDevices,
  PageTypes.previousSearches,
];

/** A search lives for as long as the way back leads to it. */
export const keepsSearch = (way: readonly PageType[]): boolean => way.some(showsSearch);

export const showsSearch = (page: PageType): boolean => SEARCH_PAGES.includes(page);
const setsUpSearch = (page: PageType): boolean => SET_UP_PAGES.includes(page);

/** The latest page on a way that shows a search or sets one up. */
export const findSearchPage = (way: readonly PageType[]): PageType | undefined =>
  way.findLast((page) => showsSearch(page) || setsUpSearch(page));

/** Whether somebody who has come this way is setting up the next search, be it that another page lies over that. */
export function isSettingUpSearch(way: readonly PageType[]): boolean {
  const latest = findSearchPage(way);
  return latest !== undefined && setsUpSearch(latest);
}

/** Takes the search off the way, as it does not outlive its connection. Whoever is at it steps back to the page before. */
export function leaveSearch({ currentPage, pageHistory }: PageState): PageState {
  const left = pageHistory.filter((page) => !showsSearch(page));
  const page = showsSearch(currentPage) ? left.at(-1) : currentPage;
  return page ? { currentPage: page, pageHistory: left } : { currentPage, pageHistory };
}
