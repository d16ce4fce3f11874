import type * as KZWEB2 from '../../api-v2';
import { layouts } from '../core/layouts';
import type {
  Chosen,
  Dimensions,
  ExportMarks,
  PageData,
  PanelItem,
  Searched,
  StoredChoices,
  SystemEntry,
  SystemRecord,
} from '../core/records';
import { type Mode, mode, type PlayState, playState, type SearchMode, searchMode } from '../core/types';

/** The lists that are asked of all systems together. */
export type SharedList = 'views' | 'maps' | 'groups';

/** What a panel waits for. A digital-PTZ view may begin elsewhere than in the stored view. */
export type AwaitedItem = KZWEB2.ViewSlotItem & { readonly start?: KZWEB2.DigitalPtzStart };

/**
 * What all parts of the client know. It is there before any of them, and only ever changed in place, so whoever holds a
 * member of it sees every later change.
 */
export const state = {
  service: undefined as KZWEB2.Service | undefined,
  modes: {
    main: mode.configuration as Mode,
    search: searchMode.timeline as SearchMode,
    /** Whether `main` was chosen by nobody, and gives way to live video. Whoever chooses it after all publishes `modeChange`. */
    isStandIn: false,
  },
  serversInfo: [] as SystemEntry[],
  localStorageInfo: {
    enabled: [],
    prompt: [],
    passthrough: [],
    autoLogin: [],
    token: [],
    settings: {
      videoPanel: { useSoftwareDecoding: false },
      quickReplay: { newTab: false, newWindow: true },
    },
  } as StoredChoices,
  pageData: {} as PageData,
  views: [] as KZWEB2.View[],
  maps: [] as KZWEB2.Map[],
  groups: [] as KZWEB2.Group[],
  /** The sessions under which systems were asked for their views and maps. Another log-in may bring more. */
  listedUnder: { views: new Map(), maps: new Map() } as Record<
    'views' | 'maps',
    ReadonlyMap<SystemRecord, string>
  >,
  /** The lists whose last request has failed: what is shown of them may be old. */
  failedLists: new Set<SharedList>(),
  /** What the panels of the present mode show. Only the panel manager changes it. */
  currentPanelItems: {
    /** By panel index; -1 is an empty panel. */
    items: [] as (PanelItem | -1)[],
    dimensions: [] as Dimensions[],
    layout: layouts[0] as KZWEB2.Layout,
    /** The panel that fills the whole room, if one does. */
    zoomedPanel: undefined as number | undefined,
    /** What the user has chosen there, the last one first. What follows from it, `findMeant` tells. */
    chosen: [] as readonly Chosen[],
  },
  /** The stored view on the panels of live video, as long as nobody has changed them. */
  shownView: undefined as KZWEB2.View | undefined,
  /** What the user wants to see of live video and isn't there yet. Only `LiveWish` changes it. */
  awaited: {
    /** By panel. Each keeps the slot that it has in the stored view, also where the user has moved it. */
    items: new Map<number, AwaitedItem>(),
    audioInput: undefined as KZWEB2.ViewAudioInputInfo | undefined,
    /** The stored view that all this belongs to, as long as it is known by its name alone. */
    view: undefined as KZWEB2.View | undefined,
    /** Comes after the layout of that view. */
    zoomedPanel: undefined as number | undefined,
  },
  /** What log-outs have taken from live video, by panel, until the user connects its system again. Only `KeptPlaces` changes it. */
  keptPlaces: new Map<number, AwaitedItem>(),
  /**
   * The search that is in effect. While another one is awaited, it stays: rows, panels, exports and the address all mean it. Only
   * `SearchRun` puts another record in its place, and nobody changes one.
   */
  searched: undefined as Searched | undefined,
  /** Those of its inputs that the user has chosen to see and to hear. Only `SearchRun` changes it. */
  selected: new Set() as ReadonlySet<KZWEB2.Camera | KZWEB2.AudioDevice>,
  /**
   * Where the user has gone in what they search, until they choose another time. Missing while they have yet to move a search. Only the
   * search itself changes it, and an address that brings one back.
   */
  moment: undefined as Date | undefined,
  /** The search that panels play from in search mode, while there is one. */
  search: undefined as KZWEB2.Search | undefined,
  /** Those on the search that is in effect. Only the export controller sets them, and tells of it. */
  exportMarks: { start: null, end: null } as ExportMarks,
  /** In which forms the web service exports recordings. Only the export controller changes it. */
  exportFormats: [] as readonly string[],
  playState: playState.play as PlayState,
  /** The microphone that is played in the present mode. Only the audio controller changes it. */
  audioInput: undefined as KZWEB2.AudioDevice | undefined,
  /** Whether the recorder has yet to send the first frames of `search`. */
  awaitsFrames: false,
  userActivatedTriggers: [] as KZWEB2.Trigger[],
  /** Holds while the systems are connected at the start. */
  WSConnecting: false,
};
