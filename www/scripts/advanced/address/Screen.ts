import type { ItemId } from '../../api-v2/ItemId';
import type { ListedRecorder } from '../../api-v2/server/listedRecorders';
import type { Layout } from '../../api-v2/video/Layout';
import type { panelItem } from '../core/addressCodes';
import type { SearchMode, Sidebar } from '../core/types';

/** Something of a system, by the ids under which the web service lists both. */
export type ItemReference = { systemId: string; itemId: ItemId };

/** What a panel shows. */
export type PanelEntry = ItemReference & {
  panel: number;
  kind: typeof panelItem.camera | typeof panelItem.map;
};

/** The systems are those of all that the view shows. Addresses of earlier versions don't tell the folder. */
export type ViewReference = { name: string; systemIds: string[]; folderId?: ItemId };

/** A span of time in milliseconds since 1970. */
export type Span = { start: number; end: number };

/** What the export dialog was opened with. A missing time is that of the search. */
export type ExportReference = {
  systemId: string;
  cameraIds: ItemId[];
  start?: number;
  end?: number;
  format?: string;
};

type Common = {
  /** Makes it a replay in a window of its own. */
  isQuickReplay?: boolean;
  /** Of the tool bar's selectors. Only addresses of earlier versions have them. */
  quality?: number;
  size?: number;
  /** Which systems the ids belonged to when the address was written. Not all addresses tell. */
  systems?: readonly ListedRecorder[];
  /** Those systems that the user had left, or never connected. A reload leaves it at that. */
  disconnected?: readonly string[];
};

/** Nothing but the selectors, as some addresses of earlier versions have it. */
export type NoScreen = Common & { mode?: undefined };

export type LiveScreen = Common & {
  mode: 'live';
  sidebar: Sidebar;
  /** Where it is missing, the layout stays. */
  layout?: Layout;
  items: PanelEntry[];
  zoomedPanel?: number;
  audioInput?: ItemReference;
  view?: ViewReference;
};

export type SearchScreen = Common & {
  mode: 'search';
  layout?: Layout;
  /** The cameras that are searched, by the panels that show them. Those that the user doesn't look at have panels beyond the layout. */
  items: PanelEntry[];
  audioInputs: ItemReference[];
  span?: Span;
  /** Whether its times are read by the clock of the recorder. */
  isServerTime?: boolean;
  /** Where the user has gone within the span, in milliseconds since 1970. */
  moment?: number;
  /** Between which an export is to be. */
  marks?: Partial<Span>;
  searchMode: SearchMode;
  videoExport?: ExportReference;
};

export type ConfigurationScreen = Common & { mode: 'configuration'; sidebar: Sidebar };

/** What an address can bring back. Whoever holds one may rely on every field of it. */
export type Screen = LiveScreen | SearchScreen | ConfigurationScreen;
