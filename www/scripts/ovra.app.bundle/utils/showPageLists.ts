import { uniq } from 'es-toolkit';
import type * as KZWEB2 from '../../api-v2';
import ArchiveActions from '../actions/ArchiveActions';
import ServerActions from '../actions/ServerActions';
import SoftTriggerActions from '../actions/SoftTriggerActions';
import TourActions from '../actions/TourActions';
import ViewActions from '../actions/ViewActions';
import { followStores } from '../libs/followStores';
import { type PageType, PageTypes } from '../libs/PageTypes';
import { getPanelGroupForPageType } from '../libs/video/PanelGroupTypes';
import ApplicationStore from '../stores/ApplicationStore';
import AudioDevicePageStore from '../stores/AudioDevicePageStore';
import { getConnectedServers } from '../stores/aggregators/Server';
import PanelStore from '../stores/PanelStore';
import SearchSelectionStore, { type PreviousItem } from '../stores/SearchSelectionStore';
import ServerStore from '../stores/ServerStore';
import SoftTriggerStore from '../stores/SoftTriggerStore';
import TourStore from '../stores/TourStore';
import { recorderCameraOf } from '../types/Camera';
import { serverKeyFromItemKey } from '../types/StoreUtils';
import { keepLooking } from './keepLooking';
import { showLists, showServers } from './showLists';

/** What a search depends on. Its cloud archive may have got another log-in, or another one may have taken its place. */
const SEARCHED = [
  ServerActions.fetchCameras,
  ServerActions.fetchAudioDevices,
  ArchiveActions.fetchArchiveTargets,
];

/**
 * Keeps present what pages show in other ways than as a list, until the returned function is called. Each page that opens begins
 * anew with it.
 */
export function showPageLists(): () => void {
  let page: PageType | undefined;
  let shown: readonly (() => void)[] = [];
  const stopShowing = () => {
    for (const stop of shown) stop();
  };
  const unsubscribe = followStores(() => {
    const { pageId } = ApplicationStore.getCurrentPageInfo();
    if (pageId === page) return;
    page = pageId;
    stopShowing();
    shown = [
      showServers(),
      showLists([ServerActions.fetchCameras], () => getServersInPanels(pageId)),
      showLists([ServerActions.fetchAudioDevices], () => getServersOfSound(pageId)),
      showLists([SoftTriggerActions.fetchSoftTriggers], getServersOfTriggers),
      showLists(SEARCHED, () => getServersToSearch(pageId)),
      ...lookForMissing(getPanelGroupForPageType(pageId)),
    ];
  });
  return () => {
    unsubscribe();
    stopShowing();
  };
}

const findServers = (keys: readonly string[]): readonly KZWEB2.Server[] =>
  uniq(keys).flatMap((key) => ServerStore.getServerByKey(key) ?? []);

/** Of what is to be searched, or may be again. A single camera that has been deleted since has the whole search refused. */
const getServersToSearch = (page: PageType): readonly KZWEB2.Server[] =>
  findServers(getItemsToSearch(page).map(({ key }) => serverKeyFromItemKey(key)));

function getItemsToSearch(page: PageType): readonly PreviousItem[] {
  if (page === PageTypes.searchSelection) return SearchSelectionStore.getChosen();
  if (page !== PageTypes.previousSearches) return [];
  return SearchSelectionStore.getHistory().flatMap(({ items }) => items);
}

/** A group of panels gets from these what it waits for, and what a tour puts there next. */
const lookForMissing = (groupId: string): (() => void)[] => {
  const hasTour = () => TourStore.getActiveTourId(groupId) !== undefined;
  const isMissing = ({ view }: KZWEB2.TourItem) => !TourStore.getStepView(groupId, view);
  // A view that is missing may have another name by now, and then the tour names that.
  const isTourIncomplete = () =>
    hasTour() && (TourStore.getActiveTour(groupId)?.items.some(isMissing) ?? true);
  const tourCalls = [TourActions.fetchTours, ViewActions.fetchViews];
  return [
    keepLooking(ServerActions.fetchCameras, () => findServers(PanelStore.getAwaitedServerKeys(groupId))),
    keepLooking(ServerActions.fetchAudioDevices, () => findServers(PanelStore.getAwaitedSoundKeys(groupId))),
    showLists(tourCalls, () => (hasTour() ? getConnectedServers() : [])),
    showLists([ViewActions.fetchViews], () => (PanelStore.isViewShown(groupId) ? getConnectedServers() : [])),
    ...tourCalls.map((call) => keepLooking(call, () => (isTourIncomplete() ? getConnectedServers() : []))),
  ];
};

/**
 * Details pages have the cameras around what they tell of in a group of their own. A digital-PTZ view of a search belongs to
 * the session of that, under which no list may be asked for: its cameras would be lost with the search.
 */
function getServersInPanels(page: PageType): readonly KZWEB2.Server[] {
  const cameras = [getPanelGroupForPageType(page), `${page}Associations`].flatMap((group) =>
    PanelStore.getCamerasArray(group),
  );
  return uniq(cameras.flatMap((camera) => recorderCameraOf(camera)?.sourceCamera.server ?? []));
}

/** Whoever shows a soft trigger follows its state. */
const getServersOfTriggers = (): readonly KZWEB2.Server[] =>
  uniq(SoftTriggerStore.getTriggerSubscriptions().map(({ trigger }) => trigger.server));

/** What one listens to or talks to on a page, and the device that it is about. */
function getServersOfSound(page: PageType): readonly KZWEB2.Server[] {
  const group = getPanelGroupForPageType(page);
  const devices = [
    PanelStore.getAudioInput(group),
    PanelStore.getAudioOutput(group),
    page === PageTypes.audioDevice ? AudioDevicePageStore.getTargetDevice() : undefined,
  ];
  return uniq(devices.flatMap((device) => device?.server ?? []));
}
