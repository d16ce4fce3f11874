import type { PageType } from '../PageTypes';

/** The ids of the panel groups. Each bears the name of the page that shows it. */
export const PanelGroupTypes = {
  live: 'live',
  search: 'search',
  cameraDetails: 'cameraDetails',
  editView: 'editView',
  videoPush: 'videoPush',
} as const;

/** The panel group that a page shows; the empty text for a page without one. */
export const getPanelGroupForPageType = (page: PageType): string => (page in PanelGroupTypes ? page : '');
