/*
 * Checks what a host page can rely on in the global namespace of the browser client: the names of
 * constructors and messages, widgets that work by themselves on the page's own markup, and the
 * ways to name an element. The namespace is published once while the module loads, and its parts
 * are shared by the tests. Two tests only look up the promised names. The widget tests add markup,
 * call a constructor and then poll, because the code of a widget may come after its constructor
 * has returned.
 */
import { expect, onTestFinished, test } from 'vitest';
import type * as KZWEB2 from '../api-v2';
import { CameraOsdInfo } from '../api-v2/video/CameraOsdInfo';
import { addSystem } from './address/testing/addSystem';
import { record } from './address/testing/record';
import { publish } from './core/bus';
import { elementOf, type Place } from './core/elements';
import { publishNamespace } from './KZ';

// Has to run while the module loads, and not in a hook: the tables of test.each below read ui and
// controller as soon as the tests are collected, which is before any hook runs.
publishNamespace();
const { ui, controller, messages } = globalThis.KZ ?? {};
// Stops the whole file with a clear message if a part is absent. It also narrows the three
// constants, so the tests can use them without further checks.
if (!ui || !controller || !messages) throw new Error('The page has no namespace.');

/** What scripts of host pages make by its name, look for, publish or subscribe. None of these may go. */
const promised = {
  ui: [
    ['aboutDialog', 'applyToDialog', 'authButton', 'configList', 'dialog', 'dynamicToolTips', 'frameRate'],
    ['hideShowNav', 'layoutButtons', 'leftNav', 'leftNavTitle', 'licenseDialog', 'liveGroupsList'],
    ['liveInputsList', 'liveMapsList', 'liveViewsList', 'loginCredentialsDialog', 'logoButton', 'modeToggle'],
    ['panel', 'PanelOsd', 'panelManager', 'panelMenu', 'panelMetadataManager', 'panelPtz', 'ptzControls'],
    ['ptzControlsDialog', 'rangeSelector', 'searchBar', 'searchButtons', 'searchCameraList'],
    ['searchControlBar', 'searchMetadata', 'searchMetadataContent', 'searchModeToggle'],
    ['searchPlayStateDisplay', 'searchSelector', 'searchTimeline', 'searchTimelineMenu', 'searchTimestamp'],
    ['sidebarButton', 'softTriggersButton', 'softTriggersDialog', 'subscriptionManager', 'systemsPanel'],
    ['tabs', 'thumbnailControlBar', 'thumbnailLayoutButtons', 'toolbar', 'videoExportDialog', 'window'],
  ].flat(),
  'ui.panel': [
    ['mapPanelItem', 'pollJpegCanvasPanelItem', 'pollJpegImgPanelItem', 'thumbnailSearchPanelItem'],
    ['wsH264CanvasPanelItem', 'wsJpegCanvasPanelItem'],
  ].flat(),
  controller: ['audio', 'hash', 'main', 'saveImage', 'search', 'stateManager', 'uiState', 'videoExport'],
  messages: [
    ['aboutDialogDisplayed', 'activateTrigger', 'attachAudioInput', 'attachedThumbnailFrames'],
    ['attachGroupItemPanel', 'attachGroupsPanels', 'attachItemPanel', 'audioInputAttached'],
    ['audioInputDetached', 'authTypeRetrieved', 'cameraOsdRetrieved', 'cameraPtzSpeedChanged'],
    ['changeLeftNavSize', 'changePanelLayout', 'changePlayState', 'changeSearchSpeed', 'changeSideBar'],
    ['changeTimelineBackground', 'changeTriggerDialogSize', 'clearLocalStorage', 'configPageLoaded'],
    ['createMapDigitalPtz', 'createPanelDigitalPtz', 'createThumbnailSearch', 'deactivateTrigger'],
    ['decreaseRangeSelector', 'destroyMapDigitalPtz', 'destroyPanelDigitalPtz', 'destroyThumbnailSearch'],
    ['detachAudioInput', 'detachItemPanel', 'deviceListRetrieved', 'dialogHidden', 'dialogShown'],
    ['dialogTriggerNodeChecked', 'displayAboutDialog', 'displayLicenseDialog'],
    ['displayLoginCredentialsDialog', 'displayMetadataFrame', 'displayNoVideo', 'endVideoExport'],
    ['frameLoaded', 'getRangeSelectorValue', 'hashDataParsed', 'hideDialog', 'hidePanel'],
    ['hidePtzControlsDialog', 'increaseRangeSelector', 'leftNavSizeChange', 'licenseDialogDisplayed'],
    ['loadConfigPage', 'loadedServersChanged', 'loadFramePanel', 'loadMultipleServers', 'loadServer'],
    ['loginCanceled', 'loginServerResponse', 'loginWithCredentials', 'logoutServer', 'mapDigitalPtzCreated'],
    ['mapDigitalPtzDestroyed', 'mapDigitalPtzUpdated', 'mapItemsDrawn', 'mapTriggerNodeChecked'],
    ['modeChange', 'multipleServersLoaded', 'pageDataStateUpdated', 'panelAdded', 'panelAttachedGroupItem'],
    ['panelAttachedItem', 'panelDetachedItem', 'panelDigitalPtzCreated', 'panelDigitalPtzDestroyed'],
    ['panelDragStart', 'panelDragStop', 'panelHidden', 'panelItemsSwapped', 'panelItemStatusUpdate'],
    ['panelLayoutChanged', 'panelPtzActionPerformed', 'panelShown', 'panelZoomed', 'parseUrlHash'],
    ['playStateChange', 'populatePanelsFromServer', 'ptzPanelSelected', 'quickReplayHash'],
    ['quickReplayHashParsed', 'rangeSelectorChanged', 'rangeSelectorValue', 'refreshFrameRate'],
    ['removeFrameBorderPanel', 'removeTimelineBackground', 'removeView', 'restoreSavedUiState'],
    ['retrieveLocalStorage', 'retrieveSearchMetadata', 'searchBarResized', 'searchCreated'],
    ['searchDestroyed', 'searchInputsSelected', 'searchInputsSelectionsUpdated', 'searchInputsSet'],
    ['searchMetadataRetrieved', 'searchMode', 'searchModeChange', 'searchModeChanged', 'searchModeUpdated'],
    ['searchSpeedChanged', 'searchTimeUpdated', 'selectedPanel', 'serverAudioInputsLoaded'],
    ['serverCamerasLoaded', 'serverCamerasUpdated', 'serverGroupsLoaded', 'serverListRetrieved'],
    ['serverLoaded', 'serverLoggedOut', 'serverMapsLoaded', 'serversProcessed', 'serversViewsLoaded'],
    ['serverTriggersLoaded', 'setFrameBorderPanel', 'setPtzControlsPanel', 'setRangeSelector'],
    ['setSearchInputs', 'setSearchOsd', 'setSearchPosition', 'setStateControllerService', 'setTextOsd'],
    ['setThumbnailTimestampOsd', 'setToolbarLayout', 'setVideoExportEndTime', 'setVideoExportStartTime'],
    ['setView', 'shiftSearch', 'showApplyToDialog', 'showDialog', 'showOsd', 'showPanel'],
    ['showPtzControlsDialog', 'showSoftTriggersDialog', 'showTab', 'showVideoExportDialog', 'sideBarChange'],
    ['sidebarSectionSorted', 'slowDownSearch', 'sortSidebarSection', 'speedUpSearch', 'startImageDownload'],
    ['startVideoExport', 'stepSearch', 'supportedAudioFormatsRetrieved', 'swapPanelItems'],
    ['systemNameChanged', 'tabLoaded', 'tabsCreated', 'thumbnailHover', 'thumbnailMarkOnMetadataContent'],
    ['thumbnailMarkOnTimeline', 'thumbnailPlay', 'thumbnailPlayClicked', 'thumbnailSearchCreated'],
    ['thumbnailSearchDestroyed', 'thumbnailZoom', 'toggleLeftNav', 'tokenServersLoaded'],
    ['toolbarLayoutChanged', 'triggerDialogSizeChange', 'uiSavedStateRestored', 'updateLocalStorage'],
    ['updateMapDigitalPtz', 'updateOSDPosition', 'updatePageDataState', 'updatePlayStateDisplay'],
    ['updateSearchFramesForTime', 'updateSearchInputsSelections', 'updateSliderPosition'],
    ['userActivatedTriggers', 'videoExportComplete', 'videoExportEnded', 'videoExportEndTimeSet'],
    ['videoExportFailed', 'videoExportFormatsRetrieved', 'videoExportProgress', 'videoExportStarted'],
    ['videoExportStartTimeSet', 'viewRemoved', 'viewSet', 'windowResized', 'zoomPanel', 'zoomSearch'],
  ].flat(),
};

// The keys of the promised lists are flat, so "ui.panel" is one key and not a path. KZ.ui.panel is
// looked at twice: as a constructor in the first row, and in the second as the object that carries
// further constructors.
test.each([
  { where: 'ui', found: ui },
  { where: 'ui.panel', found: ui.panel },
  { where: 'controller', found: controller },
] as const)('every constructor has its name in KZ.$where', ({ where, found }) => {
  // The filter keeps the names that fail, so the report shows them: without a constructor called
  // tabs, the result would be ["tabs"] and not []. Names beyond the promised ones do no harm.
  expect(promised[where].filter((name) => typeof Reflect.get(found, name) !== 'function')).toEqual([]);
});

test('every message has its name in KZ.messages', () => {
  // The value of each entry has to equal its key, as in messages.viewSet === "viewSet". So a host
  // page may use the entry or write the plain string, and means the same message.
  expect(promised.messages.filter((name) => Reflect.get(messages, name) !== name)).toEqual([]);
});

/** Puts markup of a host page on the page, for the running test. */
function addMarkup(markup: string): HTMLElement {
  const place = document.createElement('div');
  place.innerHTML = markup;
  document.body.append(place);
  // Several cases use the id "host" again. If old markup stayed, a lookup by id would find the
  // element of an earlier test.
  onTestFinished(() => place.remove());
  return place;
}

/**
 * A function and not a constant, so that the system is added while a test runs and not when the
 * table below is collected.
 */
const cameraOf = (): KZWEB2.Camera => {
  const [camera] = addSystem('1', { cameras: [1, 2] }).cameras;
  if (!camera) throw new Error('The system has no camera.');
  return camera;
};

// Each sign is a selector that the bare markup doesn't match, so only the widget can make it true.
// A new case has to keep to this, or it would pass without any widget.
test.each<{ name: string; markup: string; make: () => object; sign: string }>([
  {
    name: 'applyToDialog',
    markup: '<div id="host"></div>',
    // The message follows the constructor at once, possibly before the code of the dialog is
    // there. The sign then asks for a table inside a host that isn't hidden.
    make: () => {
      const dialog = new ui.applyToDialog({ node: 'host', camera: cameraOf() });
      publish('showApplyToDialog', new CameraOsdInfo());
      return dialog;
    },
    sign: '#host:not([hidden]) .camerasTable',
  },
  {
    name: 'panelPtz',
    markup: '<div id="host"></div>',
    make: () => new ui.panelPtz({ panelId: 90, panelNode: 'host' }),
    sign: '#host .PTZ .manualPTZ', // the rest comes with the first sign of a hand
  },
  {
    name: 'searchBar',
    markup: '<div id="host"><b id="timestamp"></b></div>',
    // The options name only the host; the timestamp inside is found without being passed. The sign
    // wants both effects: the class on the host and a text in the timestamp.
    make: () => new ui.searchBar({ node: 'host' }),
    sign: '#host.hide #timestamp:not(:empty)',
  },
  {
    name: 'searchControlBar',
    markup: '<b id="host"></b>',
    // No message is published here, so pause is what a new control bar selects by itself. The test
    // of early messages below builds on this.
    make: () => new ui.searchControlBar({ pause: 'host' }),
    sign: '#host.selected',
  },
  {
    name: 'searchMetadataContent',
    markup: '<div id="metaBar"><div id="Scroll"></div><div id="TimelineSlider"></div></div>',
    make: () => new ui.searchMetadataContent({ container: 'Scroll' }),
    sign: '#Scroll #metadataContent',
  },
  {
    name: 'searchSelector',
    markup: '<input id="startDate" type="date"><button id="SearchButton"></button>',
    // With empty options the widget has to find the elements of the host page by itself. That it
    // did shows in the max attribute, which the markup leaves out.
    make: () => new ui.searchSelector({}),
    sign: '#startDate[max]',
  },
  {
    name: 'searchTimeline',
    markup: '<div id="timelineContainer"><div class="timeline" style="width: 900px"></div></div>',
    // Also made without options. The width is fixed in pixels, so the timeline has a size that
    // doesn't depend on the window of the test.
    make: () => new ui.searchTimeline({}),
    sign: '.timeline .timeSpan',
  },
  {
    name: 'searchTimestamp',
    markup: '<b id="host"></b>',
    make: () => new ui.searchTimestamp({ node: 'host' }),
    sign: '#host:not(:empty)',
  },
])('a host page can make $name by itself', async ({ markup, make, sign }) => {
  // The markup has to be there before the widget is made, since the options name elements by id or
  // leave them out altogether.
  const place = addMarkup(markup);
  make();
  // Polls because the constructor returns before the widget has necessarily drawn anything. The
  // search stays within the added markup, and the patience set in vitest.config.ts gives it up to
  // 40 seconds.
  await expect.poll(() => place.querySelector(sign)).not.toBeNull();
});

test('a widget hears what is published before its code has come', async () => {
  const place = addMarkup('<b id="play"></b><b id="pause"></b>');
  // Options and ids differ on purpose of the check: the forward button is the element with the id
  // "play". No await stands between this line and the publishing, so code that loads
  // asynchronously can't arrive in between.
  new ui.searchControlBar({ forward: 'play', pause: 'pause' });
  const heard = record('searchSpeedChanged');
  publish('searchSpeedChanged', 100);
  // Without the message, pause would be the selected one. A speed of 100 selects the forward
  // button, so "play" shows that the message reached the widget although it came early.
  await expect.poll(() => place.querySelector('.selected')?.id).toBe('play');
  // Counted only after the poll, when the late widget has already had its message. A second
  // publishing to everybody would make this 2.
  expect(heard).toHaveLength(1); // who was there already doesn't hear it twice
});

test("a host page's own tabs tell it their number", async () => {
  addMarkup('<ul id="strip"></ul><div id="tabs"></div>');
  // Recording starts before the tabs are made, so that their message can't be missed.
  const heard = record('tabsCreated');
  new ui.tabs({ tabs: 'strip', content: 'tabs' });
  // The outer list has to match in length, so exactly one message is allowed, while its data may
  // hold more than the id. Numbers start at 0.
  await expect.poll(() => heard).toMatchObject([['tabsCreated', { id: 0 }]]);
});

// Each place is a function because the element exists only once the test has added its markup. A
// bare "host" is taken as an id, whereas "#outer .host" is a selector; read as a selector, "host"
// would look for a tag of that name.
test.each<{ how: string; place: (element: HTMLElement) => Place }>([
  { how: 'itself', place: (element) => element },
  { how: 'its id', place: () => 'host' },
  { how: 'a selector', place: () => '#outer .host' },
  { how: 'a list that holds it', place: (element) => [element] },
])('a host page tells a widget its place by $how', ({ place }) => {
  const element = addMarkup('<div id="outer"><b id="host" class="host"></b></div>').querySelector('b');
  // toBe compares identity, so a copy or another element with the same markup wouldn't do.
  expect(element && elementOf(place(element))).toBe(element);
});
