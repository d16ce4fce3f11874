import { panelItem } from './addressCodes';
import { layouts } from './layouts';

export const mode = { live: 'live', search: 'search', configuration: 'configuration' } as const;
/** What the client is used for at the moment. */
export type Mode = (typeof mode)[keyof typeof mode];

export const sidebar = { cameras: 'cameras', views: 'views', maps: 'maps', groups: 'groups' } as const;
/** A section of the left column. */
export type Sidebar = (typeof sidebar)[keyof typeof sidebar];

export const sort = { None: 0, AtoZ: 1, ZtoA: 2 } as const;
/** In which order a section lists its items. */
export type Sort = (typeof sort)[keyof typeof sort];

export const searchMode = { timeline: 'timeline', thumbnail: 'thumbnail' } as const;
export type SearchMode = (typeof searchMode)[keyof typeof searchMode];

export { panelItem };
/** What a panel can show. */
export type PanelItemKind = (typeof panelItem)[keyof typeof panelItem];

export const playState = { play: 'play', pause: 'pause' } as const;
export type PlayState = (typeof playState)[keyof typeof playState];

/** What a second window replays: one camera, or all that the layout shows of one system. */
export const quickReplay = { layout: 'layout', video: 'video' } as const;
export type QuickReplay = (typeof quickReplay)[keyof typeof quickReplay];

/** The frames around what a panel shows, the outer one first: what the item reports, and that the drawer steers it. */
export type FrameLayer = 'status' | 'steered';

/** The enumerations as scripts of host pages find them. */
export const types = { mode, sidebar, sort, searchMode, layouts, panelItem, playState, quickReplay };
