/*
 * Gathers the client's classes in tables, keyed by the names that scripts of host pages use, so a
 * changed key breaks those scripts even where the class stays the same. Most classes are imported
 * at once, while those in `lateWidgets` fetch `./hostWidgets` when an object is made; the import
 * of `HostConfigs` is only a type and loads nothing. Some classes stand under two names, such as
 * `LayoutButtons`. Loading this module also changes `Panel` itself, since `Object.assign` hangs
 * the panel items on that very class and not on a copy.
 */
import { HashController } from './address/HashController';
import { ConfigList, ConfigPlace } from './administration/lateParts';
import { awaitPart } from './core/bus';
import type { HostConfigs } from './hostWidgets';
import { Dialog } from './kit/Dialog';
import { DynamicToolTips } from './kit/DynamicToolTips';
import { loadPersistently } from './kit/loadLate';
import { FrameRate } from './panels/FrameRate';
import { MapItem } from './panels/map/MapItem';
import { PanelMenu } from './panels/menu/PanelMenu';
import { PanelOsd } from './panels/osd/PanelOsd';
import { Panel } from './panels/Panel';
import { PanelManager } from './panels/PanelManager';
import { PanelMetadataManager } from './panels/PanelMetadataManager';
import { PtzControls } from './panels/steering/PtzControls';
import { PtzControlsDialog } from './panels/steering/PtzControlsDialog';
import { ThumbnailControlBar } from './panels/ThumbnailControlBar';
import { PolledJpegItem } from './panels/video/PolledJpegItem';
import { SocketH264Item } from './panels/video/SocketH264Item';
import { SocketJpegItem } from './panels/video/SocketJpegItem';
import { ThumbnailItem } from './panels/video/ThumbnailItem';
import { SaveImageController } from './search/export/SaveImageController';
import { VideoExportController } from './search/export/VideoExportController';
import { SearchButtons } from './search/SearchButtons';
import { SearchCameraList } from './search/SearchCameraList';
import { SearchController } from './search/SearchController';
import { SearchMetadata } from './search/SearchMetadata';
import { SearchModeToggle } from './search/SearchModeToggle';
import { AboutDialog } from './shell/AboutDialog';
import { AuthButton } from './shell/AuthButton';
import { HideShowNav } from './shell/HideShowNav';
import { LayoutButtons } from './shell/LayoutButtons';
import { LeftNav } from './shell/LeftNav';
import { LeftNavTitle } from './shell/LeftNavTitle';
import { LicenseDialog } from './shell/LicenseDialog';
import { LogoButton } from './shell/LogoButton';
import { ModeToggle } from './shell/ModeToggle';
import { RangeSelector } from './shell/RangeSelector';
import { SidebarButton } from './shell/SidebarButton';
import { Toolbar } from './shell/Toolbar';
import { WindowWidget } from './shell/WindowWidget';
import { AudioController } from './sidebars/AudioController';
import { LiveGroupsList } from './sidebars/LiveGroupsList';
import { LiveInputsList } from './sidebars/LiveInputsList';
import { LiveMapsList } from './sidebars/LiveMapsList';
import { LiveViewsList } from './sidebars/LiveViewsList';
import { SoftTriggersButton } from './sidebars/SoftTriggersButton';
import { SoftTriggersDialog } from './sidebars/SoftTriggersDialog';
import { LoginCredentialsDialog } from './systems/LoginCredentialsDialog';
import { MainController } from './systems/MainController';
import { StateManager } from './systems/StateManager';
import { SubscriptionManager } from './systems/SubscriptionManager';
import { UiState } from './systems/UiState';

/** What panels show, by the names that hang under `KZ.ui.panel`. */
const panelItems = {
  mapPanelItem: MapItem,
  pollJpegCanvasPanelItem: PolledJpegItem,
  pollJpegImgPanelItem: PolledJpegItem,
  thumbnailSearchPanelItem: ThumbnailItem,
  wsH264CanvasPanelItem: SocketH264Item,
  wsJpegCanvasPanelItem: SocketJpegItem,
};

/** The widgets by the names under which scripts of host pages find them in `KZ.ui`. */
export const widgets = {
  aboutDialog: AboutDialog,
  authButton: AuthButton,
  configList: ConfigList,
  dialog: Dialog,
  dynamicToolTips: DynamicToolTips,
  frameRate: FrameRate,
  hideShowNav: HideShowNav,
  layoutButtons: LayoutButtons,
  leftNav: LeftNav,
  leftNavTitle: LeftNavTitle,
  licenseDialog: LicenseDialog,
  liveGroupsList: LiveGroupsList,
  liveInputsList: LiveInputsList,
  liveMapsList: LiveMapsList,
  liveViewsList: LiveViewsList,
  loginCredentialsDialog: LoginCredentialsDialog,
  logoButton: LogoButton,
  modeToggle: ModeToggle,
  panel: Object.assign(Panel, panelItems),
  PanelOsd,
  panelManager: PanelManager,
  panelMenu: PanelMenu,
  panelMetadataManager: PanelMetadataManager,
  ptzControls: PtzControls,
  ptzControlsDialog: PtzControlsDialog,
  rangeSelector: RangeSelector,
  searchButtons: SearchButtons,
  searchCameraList: SearchCameraList,
  searchMetadata: SearchMetadata,
  searchModeToggle: SearchModeToggle,
  sidebarButton: SidebarButton,
  softTriggersButton: SoftTriggersButton,
  softTriggersDialog: SoftTriggersDialog,
  subscriptionManager: SubscriptionManager,
  systemsPanel: ConfigPlace,
  thumbnailControlBar: ThumbnailControlBar,
  thumbnailLayoutButtons: LayoutButtons,
  toolbar: Toolbar,
  window: WindowWidget,
};

/** A widget whose code comes with its first object. It begins its work then, and with what it would have heard meanwhile. */
const late = <Name extends keyof HostConfigs>(name: Name) =>
  class {
    /**
     * `awaitPart` has to be called before the loading begins, since the bus keeps messages for
     * this widget only from that call on. Once the code is there, `start` ends the keeping, makes
     * the widget and then delivers the kept messages, in their order, to the subscriptions that
     * were added meanwhile. Only the latest `MOST_MISSED` are kept. If the loading yields nothing,
     * `start` still runs and ends the keeping, but no widget is made. The config is handed on as
     * the same object, so what the caller changes in it before then is seen. What the call returns
     * isn't stored on this object.
     */
    constructor(config: HostConfigs[Name]) {
      const start = awaitPart();
      void loadPersistently(() => import('./hostWidgets')).then((loaded) =>
        start(() => loaded?.hostWidgets[name](config)),
      );
    }
  };

/**
 * `satisfies` lets the compiler refuse a name that `HostConfigs` doesn't have, but it doesn't
 * notice one that is left out. A key added to `HostConfigs` must therefore be added here by hand,
 * or `lateWidgets` has a type for it and no class. `as const` keeps the literal names, which that
 * check needs.
 */
const lateNames = [
  'applyToDialog',
  'panelPtz',
  'searchBar',
  'searchControlBar',
  'searchMetadataContent',
  'searchPlayStateDisplay',
  'searchSelector',
  'searchTimeline',
  'searchTimelineMenu',
  'searchTimestamp',
  'tabs',
  'videoExportDialog',
] as const satisfies readonly (keyof HostConfigs)[];

/** Those that only scripts of host pages make by themselves. */
export const lateWidgets = Object.fromEntries(lateNames.map((name) => [name, late(name)])) as {
  /**
   * `Object.fromEntries` forgets which class belongs to which name, so the cast says it again:
   * under each name is a class whose constructor takes the config of just that name. This exists
   * for the compiler alone and checks nothing at run time.
   */
  [Name in keyof HostConfigs]: ReturnType<typeof late<Name>>;
};

/** The controllers by their names in `KZ.controller`. */
export const controllers = {
  audio: AudioController,
  hash: HashController,
  main: MainController,
  saveImage: SaveImageController,
  search: SearchController,
  stateManager: StateManager,
  uiState: UiState,
  videoExport: VideoExportController,
};
