import { type PageType, PageTypes } from './PageTypes';

/** Pages that only lead to a web service: once it is there, nobody wants to go back to them. */
const PASSED_PAGES: readonly PageType[] = [PageTypes.serverStartPage, PageTypes.serverAdd];

/** The page that opens when the user goes back to `previous`. */
export const skipPassedPage = (previous: PageType): PageType =>
  PASSED_PAGES.includes(previous) ? PageTypes.configuration : previous;
