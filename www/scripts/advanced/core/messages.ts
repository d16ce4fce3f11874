import type * as KZWEB2 from '../../api-v2';
import type { PageData, PanelItem, StoredChoices, SystemRecord } from './records';
import type { Mode, PlayState, QuickReplay, SearchMode, Sidebar, Sort } from './types';

/** The place of a panel in its layout, from 0. The preview panels of administration pages have a name instead. */
export type PanelIndex = number | string;

/** A span of time, in milliseconds since 1970. */
export type TimeRange = { startTime: number; endTime: number };

export type SelectorName = 'quality' | 'size';

/** What a message brings along. Only the type checker knows it: nothing of it is there while the client runs. */
declare const argumentsOf: unique symbol;
type Message<Arguments> = { readonly [argumentsOf]?: Arguments };
const message = <Arguments extends readonly unknown[]>(): Message<Arguments> => ({});

/** A message whose arguments nobody has settled yet, so that it can't be published. */
const later = message<never>();

/**
 * Every message with its arguments. As a rule, one that asks for something (`showDialog`) belongs to whoever does it, and
 * one that reports something (`dialogShown`) to whoever publishes it.
 */
export const catalogue = {
  // The window and its tool bar
  windowResized: message<[width: number, height: number]>(),
  modeChange: message<[mode: Mode]>(),
  setToolbarLayout: message<[mode: Mode, section: Sidebar]>(),
  toolbarLayoutChanged: message<[mode: Mode, section: Sidebar | undefined]>(),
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
  loginWithCredentials: message<[systemId: string, username: string, password: string]>(),
  loginCanceled: message<[systemId: string]>(),

  // The web service and its systems
  setStateControllerService: message<[service: KZWEB2.Service]>(),
  authTypeRetrieved: message<[type: string, info: KZWEB2.ServiceAuthInfo]>(),
  videoExportFormatsRetrieved: message<[formats: readonly string[]]>(),
  supportedAudioFormatsRetrieved: message<[formats: readonly string[]]>(),
  serverListRetrieved: message<[systems: SystemRecord[]]>(),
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
  attachItemPanel:
    message<[panel: PanelIndex, item: PanelItem, isForced?: boolean, search?: KZWEB2.Search]>(),
  detachItemPanel: message<[panel: PanelIndex]>(),
  panelAttachedItem: message<[panel: PanelIndex, item: PanelItem, previous?: PanelItem]>(),
  panelDetachedItem: message<[panel: PanelIndex, item: PanelItem | null]>(),
  swapPanelItems:
    message<
      [panel: PanelIndex, item: PanelItem | undefined, other: PanelIndex, otherItem: PanelItem | undefined]
    >(),
  panelItemsSwapped: message<[]>(),
  zoomPanel: message<[panel: PanelIndex]>(),
  panelZoomed: message<[panel: PanelIndex, isZoomed: boolean, item?: PanelItem]>(),
  changePlayState: message<[state: PlayState]>(),
  playStateChange: message<[state: PlayState]>(),
  /** An empty text clears the panel's text. An element may stand in place of a text. */
  setTextOsd:
    message<[panel: PanelIndex, content: string | HTMLElement, position?: string, onEvent?: unknown]>(),
  showOsd: message<[panel: PanelIndex, name?: string, osd?: KZWEB2.CameraOsdInfo, hasNoFont?: boolean]>(),
  attachGroupsPanels: later,
  changeTimelineBackground: later,
  createMapDigitalPtz: later,
  createPanelDigitalPtz: later,
  destroyMapDigitalPtz: later,
  destroyPanelDigitalPtz: later,
  displayNoVideo: later,
  loadFramePanel: later,
  mapDigitalPtzCreated: later,
  panelAttachedGroupItem: later,
  panelDigitalPtzCreated: later,
  panelDigitalPtzDestroyed: later,
  removeFrameBorderPanel: later,
  removeTimelineBackground: later,
  selectedPanel: later,
  setFrameBorderPanel: later,
  setSearchOsd: later,
  setThumbnailTimestampOsd: later,
  showPanel: later,
  updateMapDigitalPtz: later,
  attachedThumbnailFrames: later,
  attachGroupItemPanel: later,
  cameraPtzSpeedChanged: later,
  frameLoaded: later,
  hidePanel: later,
  hidePtzControlsDialog: later,
  panelHidden: later,
  panelItemStatusUpdate: later,
  panelPtzActionPerformed: later,
  panelShown: later,
  populatePanelsFromServer: later,
  ptzPanelSelected: later,
  refreshFrameRate: later,
  setPtzControlsPanel: later,
  showPtzControlsDialog: later,
  thumbnailHover: later,
  updateOSDPosition: later,

  // Views, maps, groups, soft triggers and live sound
  setView: message<[name: string]>(),
  viewSet: message<[view: KZWEB2.View]>(),
  viewRemoved: message<[]>(),
  attachAudioInput: message<[input: KZWEB2.AudioDevice]>(),
  detachAudioInput: message<[slot?: number]>(),
  deactivateTrigger: message<[trigger: KZWEB2.Trigger]>(),
  userActivatedTriggers: message<[triggers: KZWEB2.Trigger[]]>(),
  changeTriggerDialogSize: message<[height: number, width: number]>(),
  triggerDialogSizeChange: message<[height: number, width: number]>(),
  activateTrigger: later,
  audioInputAttached: later,
  audioInputDetached: later,
  dialogTriggerNodeChecked: later,
  mapDigitalPtzDestroyed: later,
  mapDigitalPtzUpdated: later,
  mapItemsDrawn: later,
  mapTriggerNodeChecked: later,
  panelDragStart: later,
  panelDragStop: later,
  removeView: later,
  showSoftTriggersDialog: later,

  // Search and export
  searchModeChange: message<[searchMode: SearchMode]>(),
  searchModeChanged: message<[searchMode: SearchMode]>(),
  retrieveSearchMetadata:
    message<
      [
        server: KZWEB2.Server,
        cameras: KZWEB2.Camera[],
        audioInputs: KZWEB2.AudioDevice[],
        start: Date,
        end: Date,
        isServerTime: boolean,
      ]
    >(),
  /** `offset` is the system's distance from UTC, in hours. */
  searchMetadataRetrieved:
    message<[metadata: KZWEB2.Metadata, start: Date, end: Date, isServerTime?: boolean, offset?: number]>(),
  setSearchInputs: message<[cameras: KZWEB2.Camera[], audioInputs: KZWEB2.AudioDevice[]]>(),
  searchInputsSet: message<[cameras: KZWEB2.Camera[], audioInputs: KZWEB2.AudioDevice[]]>(),
  createThumbnailSearch: message<[camera: KZWEB2.Camera, start: Date, end: Date, interval: number]>(),
  destroyThumbnailSearch: message<[panels: number]>(),
  setVideoExportStartTime: message<[time: Date | null]>(),
  setVideoExportEndTime: message<[time: Date | null]>(),
  showVideoExportDialog: message<[format?: string]>(),
  /** Its start and end are the times that were sent to the web service. */
  videoExportStarted: message<[videoExport: KZWEB2.VideoExport]>(),
  videoExportEnded: message<[]>(),
  searchBarResized: later,
  searchCreated: later,
  searchDestroyed: later,
  thumbnailPlay: later,
  thumbnailSearchCreated: later,
  changeSearchSpeed: later,
  displayMetadataFrame: later,
  endVideoExport: later,
  panelAdded: later,
  searchInputsSelected: later,
  searchInputsSelectionsUpdated: later,
  searchMode: later,
  searchModeUpdated: later,
  searchSpeedChanged: later,
  searchTimeUpdated: later,
  setSearchPosition: later,
  shiftSearch: later,
  slowDownSearch: later,
  speedUpSearch: later,
  startImageDownload: later,
  startVideoExport: later,
  stepSearch: later,
  thumbnailMarkOnMetadataContent: later,
  thumbnailMarkOnTimeline: later,
  thumbnailPlayClicked: later,
  thumbnailSearchDestroyed: later,
  thumbnailZoom: later,
  updatePlayStateDisplay: later,
  updateSearchFramesForTime: later,
  updateSearchInputsSelections: later,
  updateSliderPosition: later,
  videoExportComplete: later,
  videoExportEndTimeSet: later,
  videoExportFailed: later,
  videoExportProgress: later,
  videoExportStartTimeSet: later,
  zoomSearch: later,

  // Administration pages
  loadConfigPage: message<[name: string, systemId?: string, parameters?: readonly unknown[]]>(),
  /** Both are empty where the user may not see the page. */
  configPageLoaded:
    message<[name: string, container?: HTMLElement, systemId?: string, parameters?: readonly unknown[]]>(),
  showApplyToDialog: later,
  showTab: later,
  systemNameChanged: later,
  tabLoaded: later,
  tabsCreated: later,
} as const;

export type MessageName = keyof typeof catalogue;

export type MessageArguments<Name extends MessageName> =
  (typeof catalogue)[Name] extends Message<infer Arguments extends readonly unknown[]> ? Arguments : never;

/** The names as scripts of host pages find them: each one's value is itself. */
export const messages = Object.fromEntries(Object.keys(catalogue).map((name) => [name, name])) as {
  readonly [Name in MessageName]: Name;
};
