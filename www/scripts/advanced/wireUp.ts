/*
 * Builds the client's controllers and widgets and connects them over the bus. Each object is
 * created for what its constructor sets up, and none is kept here. Most controllers come first,
 * then the page-wide handlers, panels, toolbar, left navigation, drawers and dialogs. The handler
 * for retrieved system lists is subscribed after these and before the main controller, which
 * starts the work.
 */
import { controllers, widgets as ui } from './constructors';
import { publish, subscribe } from './core/bus';
import { elementOf } from './core/elements';
import { selectorBounds } from './core/limits';
import { mode, searchMode, sidebar } from './core/types';
import { setPanelMaker } from './items/makePanel';
import { ignoreStrayClicks } from './kit/pointer/ignoreStrayClicks';
import { fitWords } from './shell/fitWords';
import type { ItemSet } from './shell/Toolbar';

/**
 * Creates every controller and widget, in the order in which each needs the others: a message reaches them in the order
 * of their subscriptions. The main controller comes last, since it sets everything going.
 */
export function wireUp(): void {
  new controllers.search();
  new controllers.hash();
  new controllers.uiState();
  new controllers.audio();
  new controllers.videoExport();
  new controllers.saveImage();
  new controllers.stateManager();

  wireUpUi();

  // Only the added systems are loaded, by their ids; a list that adds none still has the address
  // parsed. The subscription has to stand before the main controller is created, or a list that
  // this one causes could pass unheard.
  subscribe('serverListRetrieved', (_systems, added) => {
    publish(
      'loadMultipleServers',
      added.map(({ server }) => server.id),
    );
    publish('parseUrlHash'); // what the address needs needn't wait for all systems
  });

  // A page without this field gives an empty key.
  const resourceKey = document.querySelector<HTMLInputElement>('#rkey')?.value ?? '';
  new controllers.main({ resourceKey });
}

function wireUpUi(): void {
  document.addEventListener('selectstart', (event) => {
    const { target } = event;
    // A selection often starts in a text node, which has no closest(), so its parent element is
    // asked instead. Where there is no element at all, the selection is prevented too.
    const element = target instanceof Element ? target : (target as Node | null)?.parentElement;
    if (!element?.closest('input, textarea')) event.preventDefault();
  });
  ignoreStrayClicks();
  // Set ahead of the panel manager, so that a maker is there once panels are wanted. The void
  // drops the new panel, as the maker returns nothing.
  setPanelMaker((site) => void new ui.panel(site));
  new ui.panelManager({ container: '.panelContainer' });
  new ui.systemsPanel({ container: '.SystemsPanel' });
  new ui.window();
  wireUpToolbar();
  wireUpLeftNav();
  wireUpDrawers();
  new ui.frameRate({ container: 'notify', frameRateNode: 'frameRate' });
  new ui.searchMetadata({ container: 'SearchBar' });
  new ui.aboutDialog({ node: 'aboutDialog' });
  new ui.licenseDialog({ node: 'licenseDialog' });
  new ui.loginCredentialsDialog();
  // Comes after all widgets of this function, so that those that subscribe in their constructors
  // hear it.
  publish('restoreSavedUiState');
}

/**
 * Each list extends the one before it, so a name added here shows up in live and search mode as
 * well as in configuration.
 */
const everywhere = ['ModeButtons', 'hideShowNav', 'Logo', 'softTriggers', 'authButton'];
const liveItems = [...everywhere, 'SizeSpan', 'QualitySpan', 'ptzControls'];
const searchItems = [...liveItems, 'SearchModeButtons'];

const itemSets: readonly ItemSet[] = [
  // A view brings its own layout.
  { mode: mode.live, sidebar: sidebar.views, items: liveItems },
  { mode: mode.live, items: [...liveItems, 'SpecButtons'] },
  { mode: mode.search, searchMode: searchMode.timeline, items: [...searchItems, 'SearchButtons'] },
  { mode: mode.search, searchMode: searchMode.thumbnail, items: [...searchItems, 'ThumbnailSpecButtons'] },
  { mode: mode.configuration, items: everywhere },
];

function wireUpToolbar(): void {
  new ui.rangeSelector({
    name: 'quality',
    increase: 'QualityInc',
    decrease: 'QualityDec',
    input: 'Quality',
    ...selectorBounds.quality,
  });
  new ui.rangeSelector({
    name: 'size',
    increase: 'SizeInc',
    decrease: 'SizeDec',
    input: 'Size',
    incrementAmount: 10,
    ...selectorBounds.size,
  });
  new ui.hideShowNav();
  new ui.ptzControls({ ptzControls: 'ptzControls' });
  new ui.softTriggersButton();
  new ui.layoutButtons();
  new ui.thumbnailLayoutButtons({ container: 'ThumbnailSpecButtons' });
  new ui.logoButton({ container: 'Logo' });
  new ui.searchButtons({
    container: 'SearchButtons',
    downloadAndExport: 'DownloadExport',
    saveImage: 'SaveImage',
  });
  new ui.searchModeToggle({ timeline: 'TimelineMode', thumbnail: 'ThumbnailMode' });
  new ui.authButton();
  // Created after the widgets for its items. It starts in configuration mode, whose set holds
  // nothing beyond the common items.
  new ui.toolbar({ layouts: itemSets, initialMode: mode.configuration });
  fitWords(elementOf('Toolbar'));
  new ui.modeToggle();
}

function wireUpLeftNav(): void {
  new ui.liveInputsList({ node: 'CameraPanel' });
  new ui.liveViewsList({ node: 'ViewPanel' });
  new ui.liveMapsList({ node: 'MapPanel' });
  new ui.liveGroupsList({ node: 'GroupPanel' });
  new ui.searchCameraList({ node: 'SearchPanel' });
  new ui.configList({ node: 'ConfigPanel' });
  new ui.sidebarButton();
  new ui.leftNav({ node: 'Left', title: 'leftNavBanner' });
}

/**
 * Runs after the toolbar is wired up, so its PTZ controls and soft triggers button exist before
 * these dialogs do.
 */
function wireUpDrawers(): void {
  new ui.ptzControlsDialog({ node: 'ptzControlsDialog' });
  new ui.softTriggersDialog({ node: 'softTriggersDialog' });
}
