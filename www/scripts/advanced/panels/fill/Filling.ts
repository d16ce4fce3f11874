import type { PanelItem } from '../../core/records';

/** What a record of panels holds; -1 is an empty panel. */
export type Held = readonly (PanelItem | -1)[];

/** What each panel is to show next. Panels without an entry stay as they are. */
export type Filling = readonly (PanelItem | undefined)[];
