import type { PageType } from '../PageTypes';

/** The ids of the panel groups. Those that are the whole video of a page bear its name. */
export const PanelGroupTypes = {
  live: 'live',
  search: 'search',
  cameraDetails: 'cameraDetails',
  editView: 'editView',
  videoPush: 'videoPush',
  // The cameras that belong to what a page tells of.
  audioAssociations: 'audioAssociations',
  doorAssociations: 'doorAssociations',
  partitionAssociations: 'partitionAssociations',
  zoneAssociations: 'zoneAssociations',
} as const;

/**
 * The group that holds the user's own live view and tour while event monitoring has the live page. No page shows it, but
 * whatever happens to cameras, recorders and digital-PTZ views happens to it as well.
 */
export const OWN_LIVE = 'ownLive';

/**
 * The group that holds what the user has arranged on the live page while something else passes there: a page of all cameras, a
 * tour, or the cameras of a door. An event may come over that, and then both groups are there.
 */
export const ARRANGEMENT = 'arrangement';

/** Whether event monitoring has the live page: each store that keeps something by panel group tells it by that group. */
export const isLiveAside = (byGroup: Readonly<Record<string, unknown>>): boolean => OWN_LIVE in byGroup;

/** The group of what the user sees on the live page, or will see again after an event. */
export const getLiveId = (byGroup: Readonly<Record<string, unknown>>): string =>
  isLiveAside(byGroup) ? OWN_LIVE : PanelGroupTypes.live;

/** The panel group that a page shows; the empty text for a page without one. */
export const getPanelGroupForPageType = (page: PageType): string => (page in PanelGroupTypes ? page : '');

/** The panel group that decides what is heard with a page. */
export const getHeardGroupForPageType = (page: PageType): string =>
  page === 'audioDevice' ? PanelGroupTypes.audioAssociations : getPanelGroupForPageType(page);
