import type { Server } from '../../../api-v2/Server';
import type { AudioDevice } from '../../../api-v2/video/AudioDevice';
import type { Search } from '../../../api-v2/video/Search';
import type { ExportMarks, PanelItem } from '../../core/records';
import type { Mode, SearchMode } from '../../core/types';
import type { NamedPreset } from '../../items/presets';

/** What the search side has announced. */
export type SearchMarks = {
  /** Tells where the search stands by now: it comes to rest a little after its menu has opened. */
  readonly readTime: () => Date | null;
  /** The length of the whole search, in milliseconds. */
  readonly span: number;
  /** From one frame of a thumbnail search to the next, in seconds. */
  readonly interval: number;
};

/** All that decides what the menu of a panel offers. */
export type MenuFacts = {
  readonly panel: number;
  readonly item: PanelItem | undefined;
  readonly mode: Mode;
  readonly searchMode: SearchMode;
  /** What all panels of the layout show; -1 is an empty one. */
  readonly items: readonly (PanelItem | -1)[];
  readonly isZoomed: boolean;
  /** Whether the panel shows a part of its map. */
  readonly isMapZoomed: boolean;
  /** Whether recordings have been searched. */
  readonly isSearched: boolean;
  /** The search that the panels play, while there is anything to play. */
  readonly played: Search | undefined;
  readonly marks: SearchMarks;
  readonly exportMarks: ExportMarks;
  /** The systems that are in use. */
  readonly servers: readonly Server[];
  /** Whether there is anything to be heard. */
  readonly hasSound: boolean;
  /** What is heard. */
  readonly audioInput: AudioDevice | undefined;
  readonly presets: readonly NamedPreset[];
};
