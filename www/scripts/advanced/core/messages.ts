import type { TemplateResult } from 'lit-html';
import type * as KZWEB2 from '../../api-v2';
import type { ExportChoice, PageData, PanelItem, StoredChoices, SystemRecord } from './records';
import type { FrameLayer, Mode, PlayState, QuickReplay, SearchMode, Sidebar, Sort } from './types';

/** The place of a panel in its layout, from 0. The preview panels of administration pages have a name instead. */
export type PanelIndex = number | string;

/** A span of time, in milliseconds since 1970. */
export type TimeRange = { startTime: number; endTime: number };

export type SelectorName = 'quality' | 'size';

/** Where a text stands in its panel: a code of `KZWEB2.osdPosition`, or such as "middle-center". */
export type OsdPlace = number | `${'top' | 'middle' | 'bottom'}-${'left' | 'center' | 'right'}`;

/** Answers clicks anywhere in the panel for as long as the text is there. */
export type PanelClickHandler = { data?: unknown; handler: (event: MouseEvent, data: unknown) => void };

/** What a message brings along. Only the type checker knows it: nothing of it is there while the client runs. */
declare const argumentsOf: unique symbol;
type Message<Arguments> = { readonly [argumentsOf]?: Arguments };
const message = <Arguments extends readonly unknown[]>(): Message<Arguments> => ({});

/**
 * Every message with its arguments. As a rule, one that asks for something (`showDialog`) belongs to whoever does it, and
 * one that reports something (`dialogShown`) to whoever publishes it.
 */
export const catalogue = {
  // The window and its tool bar
  windowResized: message<[width: number, height: number]>(),
  modeChange: message<[mode: Mode]>(),
  setToolbarLayout: message<[mode: Mode, section: Sidebar]>(),
  toolbarLayoutChanged: message<[mode: Mode | undefined, section: Sidebar | undefined]>(),
  increaseRangeSelector: message<[name: SelectorName]>(),
  decreaseRangeSelector: message<[name: SelectorName]>(),
  setRangeSelector: message<[name: SelectorName, value: number]>(),
  rangeSelectorChanged: message<[name: SelectorName, value: number]>(),
  getRangeSelectorValue: message<[name: SelectorName]>(),
  rangeSelectorValue: message<[name: SelectorName, value: number]>(),

  // The left column
  changeSideBar: message<[section: Sidebar]>(),
  sideBarChange: message<[section: Sidebar]>(),
  sortSidebarSection: message<[mode: Mode, section: Sidebar, order?: Sort]>(),
  sidebarSectionSorted: message<[mode: Mode, section: Sidebar, order: Sort]>(),
  /** A size change that comes with `isStored` at all isn't kept for the next start. */
  toggleLeftNav: message<[isShown: boolean, isStored?: false]>(),
  changeLeftNavSize: message<[width: number]>(),
  leftNavSizeChange: message<[width: number, isStored?: false]>(),

  // Dialogs
  showDialog: message<[name: string]>(),
  hideDialog: message<[name: string]>(),
  dialogShown: message<[name: string]>(),
  dialogHidden: message<[name: string]>(),
  displayAboutDialog: message<[]>(),
  aboutDialogDisplayed: message<[]>(),
  displayLicenseDialog: message<[]>(),
  licenseDialogDisplayed: message<[]>(),
  displayLoginCredentialsDialog: message<[host: string, port: number | string, systemId: string]>(),
  /** The system is being connected without an answer. */
  withdrawLoginQuestion: message<[systemId: string]>(),
  loginWithCredentials: message<[systemId: string, username: string, password: string]>(),
  loginCanceled: message<[systemId: string]>(),

  // The web service and its systems
  setStateControllerService: message<[service: KZWEB2.Service]>(),
  authTypeRetrieved: message<[type: string, info: KZWEB2.ServiceAuthInfo]>(),
  videoExportFormatsRetrieved: message<[formats: readonly string[]]>(),
  supportedAudioFormatsRetrieved: message<[formats: readonly string[]]>(),
  /** The web service has listed its systems: these are all, and those of them are new. */
  serverListRetrieved: message<[systems: SystemRecord[], added: SystemRecord[]]>(),
  /** The web service has listed its systems anew: these are gone, and it may tell other things of those that stay. */
  serverListRenewed: message<[gone: SystemRecord[]]>(),
  loadMultipleServers: message<[systemIds: string[]]>(),
  tokenServersLoaded: message<[]>(),
  multipleServersLoaded: message<[none?: readonly never[]]>(),
  serversProcessed: message<[count: number]>(),
  loadServer: message<[systemId: string]>(),
  logoutServer: message<[systemId: string]>(),
  loginServerResponse: message<[status: KZWEB2.ResponseStatus, systemId: string]>(),
  serverCamerasLoaded: message<[system: SystemRecord]>(),
  serverCamerasUpdated: message<[server: KZWEB2.Server, cameras: KZWEB2.Camera[]]>(),
  serverTriggersLoaded: message<[system: SystemRecord]>(),
  serverAudioInputsLoaded: message<[system: SystemRecord]>(),
  serverLoaded: message<[systemId: string, isLoaded: boolean]>(),
  serverLoggedOut: message<[system: SystemRecord]>(),
  loadedServersChanged: message<[loaded: SystemRecord[]]>(),
  serversViewsLoaded:
    message<[loaded: SystemRecord[], views: KZWEB2.View[], folders: readonly KZWEB2.ViewFolder[]]>(),
  serverMapsLoaded: message<[loaded: SystemRecord[], maps: KZWEB2.Map[]]>(),
  serverGroupsLoaded: message<[loaded: SystemRecord[], groups: KZWEB2.Group[]]>(),
  deviceListRetrieved: message<[devices: KZWEB2.DeviceConfig[], server: KZWEB2.Server]>(),
  cameraOsdRetrieved: message<[osd: KZWEB2.CameraOsdInfo, camera: KZWEB2.Camera]>(),

  // What outlives the page
  restoreSavedUiState: message<[]>(),
  uiSavedStateRestored: message<[]>(),
  updateLocalStorage: message<[choices: StoredChoices]>(),
  /** The settings are as they were stored, and so may be anything. */
  retrieveLocalStorage:
    message<[choices: Partial<Omit<StoredChoices, 'settings'>> & { settings?: unknown }]>(),
  clearLocalStorage: message<[]>(),
  updatePageDataState: message<[pageData: PageData]>(),
  pageDataStateUpdated: message<[pageData: PageData]>(),

  // The address
  parseUrlHash: message<[]>(),
  hashDataParsed: message<[isPresent: boolean]>(),
  quickReplayHash:
    message<
      [
        form: QuickReplay,
        mode: Mode,
        panel: PanelIndex | undefined,
        systemId: string | undefined,
        range?: TimeRange,
      ]
    >(),
  quickReplayHashParsed: message<[]>(),

  // Panels
  changePanelLayout: message<[layout: KZWEB2.Layout]>(),
  panelLayoutChanged: message<[layout: KZWEB2.Layout]>(),
  /** -1 empties the panel. By force, the panel shows even what it holds already from the beginning. */
  attachItemPanel:
    message<[panel: PanelIndex, item: PanelItem | -1, isForced?: boolean, search?: KZWEB2.Search]>(),
  detachItemPanel: message<[panel: PanelIndex]>(),
  /** `previous` is what the panel held last, however long ago: its end has been told before. */
  panelAttachedItem: message<[panel: PanelIndex, item: PanelItem, previous?: PanelItem | null]>(),
  panelDetachedItem: message<[panel: PanelIndex, item: PanelItem | null]>(),
  /** In pixels, from the upper left corner of the panel area. */
  showPanel: message<[panel: PanelIndex, height: number, width: number, top: number, left: number]>(),
  hidePanel: message<[panel: PanelIndex]>(),
  panelShown: message<[panel: PanelIndex, item: PanelItem]>(),
  panelHidden: message<[panel: PanelIndex, item: PanelItem]>(),
  panelAdded: message<[panel: { panelId: PanelIndex }, config: { streamId: string }]>(),
  swapPanelItems:
    message<
      [panel: PanelIndex, item: PanelItem | undefined, other: PanelIndex, otherItem: PanelItem | undefined]
    >(),
  panelItemsSwapped: message<[]>(),
  /** Gives one panel the whole room, or all of them theirs again. */
  zoomPanel: message<[panel: PanelIndex]>(),
  /** `item` is -1 for an empty panel. */
  panelZoomed: message<[panel: PanelIndex, isZoomed: boolean, item: PanelItem | -1]>(),
  /** The user has chosen a panel, and so means it from now on (`findMeant`). */
  selectedPanel: message<[panel: PanelIndex]>(),
  /** This panel is meant from now on. Only scripts of host pages listen. */
  ptzPanelSelected: message<[panel: PanelIndex]>(),
  populatePanelsFromServer: message<[system: SystemRecord]>(),
  attachGroupsPanels:
    message<
      [
        groups: readonly KZWEB2.Group[],
        group: KZWEB2.Group,
        item: KZWEB2.GroupItemInfo,
        firstPanel?: PanelIndex,
      ]
    >(),
  attachGroupItemPanel: message<[panel: PanelIndex, camera: KZWEB2.Camera, group: KZWEB2.Group]>(),
  panelAttachedGroupItem:
    message<[panel: PanelIndex, camera: KZWEB2.Camera, previous: PanelItem | null, group: KZWEB2.Group]>(),

  // What panels play
  changePlayState: message<[state: PlayState]>(),
  playStateChange: message<[state: PlayState]>(),
  /** One frame of video has been drawn. */
  frameLoaded: message<[]>(),
  refreshFrameRate: message<[]>(),
  loadFramePanel: message<[panel: PanelIndex]>(),
  displayNoVideo: message<[panel: PanelIndex]>(),

  // What panels say
  /** An empty text clears the panel's text. An element may stand in place of a text. */
  setTextOsd:
    message<
      [panel: PanelIndex, content: string | HTMLElement, position?: OsdPlace, onClick?: PanelClickHandler]
    >(),
  /** What an empty panel waits for in the present mode. Until something is attached, only an empty text takes it back. */
  explainEmptyPanel: message<[panel: PanelIndex, content: string | HTMLElement]>(),
  showOsd: message<[panel: PanelIndex, name?: string, osd?: KZWEB2.CameraOsdInfo, hasNoFont?: boolean]>(),
  setSearchOsd: message<[panel: PanelIndex, time: Date]>(),
  updateOSDPosition: message<[camera: KZWEB2.Camera]>(),
  setThumbnailTimestampOsd: message<[panel: PanelIndex, text: string | TemplateResult]>(),
  panelItemStatusUpdate:
    message<
      [status: KZWEB2.StatusCameraItem | KZWEB2.StatusTriggerItem | KZWEB2.StatusMapItem, panel: PanelIndex]
    >(),
  /** Without a layer, the frame tells of the item's status. */
  setFrameBorderPanel: message<[panel: PanelIndex, color: string, layer?: FrameLayer]>(),
  removeFrameBorderPanel: message<[panel: PanelIndex, layer?: FrameLayer]>(),

  // Steering, and digital PTZ
  /** Chooses a panel, but only while the drawer that steers is open. */
  setPtzControlsPanel: message<[panel: PanelIndex]>(),
  showPtzControlsDialog: message<[]>(),
  hidePtzControlsDialog: message<[]>(),
  cameraPtzSpeedChanged: message<[camera: KZWEB2.Camera]>(),
  panelPtzActionPerformed: message<[panel: PanelIndex, direction?: string]>(),
  createPanelDigitalPtz: message<[panel: PanelIndex, kind: string, rectangle?: KZWEB2.DigitalPtzRectangle]>(),
  destroyPanelDigitalPtz: message<[panel: PanelIndex]>(),
  panelDigitalPtzCreated: message<[panel: PanelIndex, view: KZWEB2.Camera]>(),
  /** Its record is about to show the whole camera again, until the view is made anew. */
  digitalPtzLost: message<[view: KZWEB2.Camera]>(),
  panelDigitalPtzDestroyed: message<[panel: PanelIndex, camera: KZWEB2.Camera]>(),
  /** The rectangles of maps are in pixels of the map's picture. */
  createMapDigitalPtz: message<[panel: PanelIndex, map: KZWEB2.Map]>(),
  updateMapDigitalPtz: message<[panel: PanelIndex, map: KZWEB2.Map, rectangle: KZWEB2.DigitalPtzRectangle]>(),
  destroyMapDigitalPtz: message<[panel: PanelIndex, item: PanelItem]>(),
  mapDigitalPtzCreated:
    message<[panel: PanelIndex, map: KZWEB2.Map, rectangle: KZWEB2.DigitalPtzRectangle]>(),
  mapDigitalPtzUpdated:
    message<[panel: PanelIndex, map: KZWEB2.Map, rectangle: KZWEB2.DigitalPtzRectangle]>(),
  mapDigitalPtzDestroyed: message<[panel: PanelIndex, map: KZWEB2.Map]>(),

  // Views, maps, groups, soft triggers and live sound
  /** A name applies the view, and nothing takes the mark away. */
  setView: message<[name: string | undefined]>(),
  viewSet: message<[view: KZWEB2.View]>(),
  viewRemoved: message<[]>(),
  removeView: message<[]>(),
  attachAudioInput: message<[input: KZWEB2.AudioDevice]>(),
  audioInputAttached: message<[input: KZWEB2.AudioDevice]>(),
  /** The sound of an input isn't heard for now, until the input is attached once more. The reason is for its row. */
  audioInputInterrupted: message<[input: KZWEB2.AudioDevice, reason: string]>(),
  detachAudioInput: message<[slot?: number]>(),
  audioInputDetached: message<[input: KZWEB2.AudioDevice | undefined]>(),
  showSoftTriggersDialog: message<[]>(),
  activateTrigger: message<[trigger: KZWEB2.Trigger]>(),
  deactivateTrigger: message<[trigger: KZWEB2.Trigger]>(),
  userActivatedTriggers: message<[triggers: KZWEB2.Trigger[]]>(),
  changeTriggerDialogSize: message<[height: number, width: number]>(),
  triggerDialogSizeChange: message<[height: number, width: number]>(),
  /** The element of a soft trigger, or of a link to another map. */
  mapTriggerNodeChecked: message<[item: HTMLElement]>(),
  dialogTriggerNodeChecked: message<[box: HTMLInputElement]>(),
  mapItemsDrawn: message<[]>(),
  panelDragStart: message<[panel: PanelIndex]>(),
  panelDragStop: message<[panel: PanelIndex]>(),

  // Search and export. `isServerTime` tells that the user reads the times by the system's clock
  searchModeChange: message<[searchMode: SearchMode]>(),
  searchModeChanged: message<[searchMode: SearchMode]>(),
  /**
   * Asks for a search. Until its answer has come, the one before stays in effect. With `keepsMoment`, it goes on where the user has gone
   * in that one, if it has that time. Else it begins at its start.
   */
  retrieveSearchMetadata:
    message<
      [
        server: KZWEB2.Server,
        cameras: KZWEB2.Camera[],
        audioInputs: KZWEB2.AudioDevice[],
        start: Date,
        end: Date,
        isServerTime: boolean,
        keepsMoment?: boolean,
      ]
    >(),
  /** The answer has come, and the search is in effect. `offset` is how far the system is from UTC, in hours. */
  searchMetadataRetrieved:
    message<[metadata: KZWEB2.Metadata, start: Date, end: Date, isServerTime?: boolean, offset?: number]>(),
  /** The system doesn't let the user search, and they have been told. */
  searchRefused: message<[]>(),
  /** Searches these in the span that the search bar shows. */
  setSearchInputs: message<[cameras: KZWEB2.Camera[], audioInputs: KZWEB2.AudioDevice[]]>(),
  /** Chooses what the next search is to have. Whoever asks for a search does so by that already. */
  tickSearchInputs: message<[cameras: KZWEB2.Camera[], audioInputs: KZWEB2.AudioDevice[]]>(),
  /** Another search is in effect, or none: these are its inputs. */
  searchInputsSet: message<[cameras: KZWEB2.Camera[], audioInputs: KZWEB2.AudioDevice[]]>(),
  createThumbnailSearch: message<[camera: KZWEB2.Camera, start: Date, end: Date, interval: number]>(),
  destroyThumbnailSearch: message<[panels: number]>(),
  setVideoExportStartTime: message<[time: Date | null]>(),
  setVideoExportEndTime: message<[time: Date | null]>(),
  showVideoExportDialog: message<[format?: string]>(),
  /** Its start and end are the times that were sent to the web service. */
  videoExportStarted: message<[videoExport: KZWEB2.VideoExport]>(),
  videoExportEnded: message<[]>(),
  searchBarResized: message<[size: { height: number; width: number }]>(),
  searchCreated: message<[search: KZWEB2.Search]>(),
  searchDestroyed: message<[]>(),
  searchTimeUpdated: message<[time: Date, isServerTime: boolean, offset: number]>(),
  /** `interval` is in seconds. */
  thumbnailSearchCreated:
    message<[search: KZWEB2.ThumbnailSearch, start: Date, end: Date, interval: number]>(),
  attachedThumbnailFrames: message<[frames: KZWEB2.ThumbnailSearchInfo[]]>(),
  thumbnailPlay: message<[frame: KZWEB2.ThumbnailSearchInfo]>(),
  thumbnailZoom: message<[frame: KZWEB2.ThumbnailSearchInfo, interval: number, isIn: boolean]>(),
  /** `interval` is in seconds. */
  changeTimelineBackground: message<[panel: PanelIndex, interval: number]>(),
  removeTimelineBackground: message<[]>(),
  searchInputsSelectionsUpdated:
    message<
      [
        areCamerasSelected: boolean[],
        cameras: KZWEB2.Camera[],
        areAudioInputsSelected: boolean[],
        audioInputs: KZWEB2.AudioDevice[],
      ]
    >(),
  videoExportStartTimeSet: message<[time: Date | null]>(),
  videoExportEndTimeSet: message<[time: Date | null]>(),
  startImageDownload: message<[camera: KZWEB2.Camera]>(),
  /** In hundredths of the normal speed: -100 plays backwards. */
  changeSearchSpeed: message<[speed: number]>(),
  displayMetadataFrame: message<[panel: PanelIndex, metadata: KZWEB2.Metadata, time: Date]>(),
  /** A single recorded picture can't be had. The web service may have lost the session under which it was asked for. */
  stillFailed: message<[]>(),
  endVideoExport: message<[]>(),
  /** The inputs that the user has ticked for the next search. */
  searchInputsSelected: message<[cameras: KZWEB2.Camera[], audioInputs: KZWEB2.AudioDevice[]]>(),
  /** Panels and buttons show the new kind of search. */
  searchModeUpdated: message<[searchMode: SearchMode]>(),
  searchSpeedChanged: message<[speed: number]>(),
  setSearchPosition: message<[time: Date, startsPlaying: boolean]>(),
  shiftSearch: message<[direction: 'shiftLeft' | 'shiftRight']>(),
  /**
   * Plays slower. In a direction in which the search doesn't play yet, that begins at normal speed. Where none is given, a search
   * keeps its own, and one that rests goes on resting.
   */
  slowDownSearch: message<[direction?: -1 | 1]>(),
  /** The same, but faster. */
  speedUpSearch: message<[direction?: -1 | 1]>(),
  /** Without a choice, the file holds what the user sees to be searched. */
  startVideoExport: message<[format: string, choice?: ExportChoice]>(),
  /** So many frames; none fetches the frame of the present position once more. */
  stepSearch: message<[frames: '-10' | '-1' | '' | '+1' | '+10']>(),
  thumbnailMarkOnMetadataContent: message<[frames: KZWEB2.ThumbnailSearchInfo[]]>(),
  /** `interval` is in seconds. */
  thumbnailMarkOnTimeline: message<[layout: KZWEB2.Layout, interval: number]>(),
  thumbnailPlayClicked: message<[isClicked: boolean]>(),
  thumbnailSearchDestroyed: message<[panels: number]>(),
  updatePlayStateDisplay: message<[text: string]>(),
  updateSearchFramesForTime: message<[time: Date]>(),
  updateSearchInputsSelections: message<[areCamerasSelected: boolean[], areAudioInputsSelected: boolean[]]>(),
  /** `x` is that of the page. */
  updateSliderPosition: message<[x: number, startsPlaying: boolean]>(),
  videoExportComplete: message<[videoExport: KZWEB2.VideoExport]>(),
  /** `isTooLong` tells that the web service has dropped it before it was ready. */
  videoExportFailed: message<[isTooLong?: boolean]>(),
  /** The browser has begun to fetch its files. */
  videoExportFetched: message<[]>(),
  /** `size` is in bytes. */
  videoExportProgress: message<[percent: number, size: number]>(),
  zoomSearch: message<[isIn: boolean]>(),

  // Names that only scripts of host pages know
  searchMode: message<[searchMode: SearchMode]>(),
  thumbnailHover: message<[frame: KZWEB2.ThumbnailSearchInfo]>(),

  // Administration pages
  loadConfigPage: message<[name: string, systemId?: string, parameters?: readonly unknown[]]>(),
  /** Both are empty where the user may not see the page. */
  configPageLoaded:
    message<[name: string, container?: HTMLElement, systemId?: string, parameters?: readonly unknown[]]>(),
  /** Opens the dialog of the tab that shows `camera`. Without one, that of the tab before the user is meant. */
  showApplyToDialog: message<[osd: KZWEB2.CameraOsdInfo, camera?: KZWEB2.Camera]>(),
  /** `strip` is the number that `tabsCreated` tells. */
  showTab: message<[strip: number, tab: string]>(),
  systemNameChanged: message<[server: KZWEB2.Server, name: string]>(),
  tabLoaded: message<[strip: number, tab: string, container: HTMLElement, parameters: readonly unknown[]]>(),
  tabsCreated: message<[strip: { id: number; tabs: HTMLElement; content: HTMLElement }]>(),
} as const;

export type MessageName = keyof typeof catalogue;

export type MessageArguments<Name extends MessageName> =
  (typeof catalogue)[Name] extends Message<infer Arguments extends readonly unknown[]> ? Arguments : never;

/** The names as scripts of host pages find them: each one's value is itself. */
export const messages = Object.fromEntries(Object.keys(catalogue).map((name) => [name, name])) as {
  readonly [Name in MessageName]: Name;
};
