import { PlaybackState, type ROI } from '@brinmoor/renderer';
import { mapValues, pick, range } from 'es-toolkit';
import type * as KZWEB2 from '../../api-v2';
import { generateStreamId } from '../../api-v2/util/streamId';
import ApplicationActions from '../actions/ApplicationActions';
import CameraActions, { type CameraName } from '../actions/CameraActions';
import EventMonitoringActions, {
  type EventContent,
  type HeardEvent,
} from '../actions/EventMonitoringActions';
import PanelActions, {
  type AppliedView,
  type CreatedDigitalPtz,
  type DigitalPtzPosition,
  type DigitalPtzWish,
  type PanelAudio,
  type PanelCamera,
  type PanelCameras,
  type PanelDisplay,
  type PanelDisplayChange,
  type PanelFocus,
  type PanelLayout,
  type PanelPlaybackState,
  type PanelPlayer,
  type PanelRoi,
  type PanelSeek,
  type PanelSelectionChange,
  type PanelSelectionId,
  type PanelSelectionSlot,
  type PanelSlot,
  type PanelSpeed,
  type PanelSwap,
  type PlayerGroupRef,
} from '../actions/PanelActions';
import SearchActions, {
  type ReopenedSearch,
  type SearchRequest,
  type SearchResult,
} from '../actions/SearchActions';
import ServerActions from '../actions/ServerActions';
import ServiceActions from '../actions/ServiceActions';
import ViewActions from '../actions/ViewActions';
import { appFlux } from '../libs/appFlux';
import { PageTypes } from '../libs/PageTypes';
import { LARGEST_LAYOUT } from '../libs/video/LayoutTypes';
import { isLiveAside, OWN_LIVE, PanelGroupTypes } from '../libs/video/PanelGroupTypes';
import {
  getClientViewLayout,
  getViewLayout,
  isScrollViewName,
  type PanelGroupContent,
} from '../libs/video/PanelGroupUtils';
import { getLayoutForNumCameras } from '../libs/video/VideoUtils';
import { type Camera, recorderCameraOf, withoutView } from '../types/Camera';
import { type CameraSourceType, CameraSourceTypes } from '../types/CameraSourceTypes';
import { type ClientView, readClientView, readReference } from '../types/ClientView';
import type { LiveCamera } from '../types/LiveCamera';
import { isCamera } from '../types/SearchItem';
import { documentIn, type StoredDocument } from '../types/StoredDocument';
import { getServerKey, getServiceKey } from '../types/StoreUtils';
import type { ClientViewData, ViewData } from '../types/ViewData';
import APIFetchStore from './APIFetchStore';
import ApplicationStore from './ApplicationStore';
import AudioDeviceStore from './AudioDeviceStore';
import CameraStore from './CameraStore';
import HostDeviceStore from './HostDeviceStore';
import { whenGivenUp } from './owners';
import { PersistedStoreModel } from './PersistedStoreModel';
import {
  withMadeView,
  withoutRefusedView,
  withPosition,
  withViewsOfSearch,
  withWish,
} from './panel/digitalPtz';
import {
  findFreeSlot,
  withCameraName,
  withCameras,
  withLayout,
  withoutItemsOf,
  withRoi,
  withSlot,
  withSwappedPanels,
  withView,
} from './panel/groupChanges';
import { asListedNow } from './panel/listedCamera';
import {
  type LiveViews,
  readArrangement,
  withEvent,
  withEventKept,
  withFields,
  withOwnFocus,
  withOwnViewAside,
  withOwnViewBack,
} from './panel/ownLiveView';
import { emptyGroup, initialGroups, type PanelGroup, type PanelSelection } from './panel/PanelGroup';
import { withAskedSound, withLateSound, withoutWishFor, withSoundOfView } from './panel/sound';
import {
  awaitLostZoom,
  getStoredView,
  startWaiting,
  stopWaiting,
  withLateItems,
  withLateView,
  withListedAudio,
  withListedCameras,
  withoutSpeaker,
  withPlaces,
  withWaitingView,
} from './panel/waitingView';
import SearchStore from './SearchStore';
import ServiceStore from './ServiceStore';
import ViewStore from './ViewStore';

type PanelState = LiveViews & {
  /** Whether all groups stand still, whatever their speed. */
  isHeld: boolean;
  preferredSource: CameraSourceType;
  isEditing: boolean;
  isTraversing: boolean;
  isAssociationBarShown: boolean;
};

const { live, search, videoPush, editView } = PanelGroupTypes;

/** The groups whose content somebody has chosen. Others follow the cameras by themselves. */
const ARRANGED = [live, OWN_LIVE, videoPush, editView];

const { nvr, cloudArchive } = CameraSourceTypes;

const initialState: PanelState = {
  groups: initialGroups,
  isHeld: false,
  liveArrangement: 'none',
  preferredSource: nvr,
  isEditing: false,
  isTraversing: false,
  isAssociationBarShown: false,
};

/** Live streams of this run bear it, so that the web service keeps a state of playback for each panel of each client. */
const streamIdPrefix = generateStreamId();

const getInitialGroup = (id: string): PanelGroup => initialGroups[id] ?? emptyGroup;

const getGroup = (id: string): PanelGroup => PanelStore.getState().groups[id] ?? emptyGroup;

/** The group with the user's own live view, wherever that is. */
const getOwnLiveId = () => (PanelStore.isLiveAside() ? OWN_LIVE : live);

const listWaiting = () => ARRANGED.flatMap((id) => getGroup(id).waiting ?? []);

const hasCameras = ({ cameras, waiting }: PanelGroup) =>
  cameras.length > 0 || (waiting !== undefined && waiting.items.length > 0);

/** What the video panels show. */
class PanelStoreModel extends PersistedStoreModel<PanelState> {
  constructor() {
    super(initialState, PanelStoreModel.storageKey, PanelActions.loadStorageData);
    this.bindListeners({
      onSetView: PanelActions.setView,
      onSetClientView: PanelActions.setClientView,
      onEditClientView: PanelActions.editClientView,
      onSetLayout: PanelActions.setLayout,
      onSetDisplay: PanelActions.setDisplay,
      onSetCamera: PanelActions.setCamera,
      onSetCameras: PanelActions.setCameras,
      onFillPanels: PanelActions.fillPanels,
      onRefreshCamera: PanelActions.refreshCamera,
      onDeleteCamera: PanelActions.deleteCamera,
      onSwapPanels: PanelActions.swapPanels,
      onClearPanelGroup: PanelActions.clearPanelGroup,
      onSetFocusCamera: PanelActions.setFocusCamera,
      onSetSelectedPanelSlot: PanelActions.setSelectedPanelSlot,
      onDeleteSelectedPanelSlot: PanelActions.deleteSelectedPanelSlot,
      onSetAudioInput: PanelActions.setAudioInput,
      onRemoveAudioInput: PanelActions.removeAudioInput,
      onRefuseAudioInput: PanelActions.refuseAudioInput,
      onSetAudioOutput: PanelActions.setAudioOutput,
      onRemoveAudioOutput: PanelActions.removeAudioOutput,
      onCreateDigitalPtzForSlot: PanelActions.createDigitalPtzForSlot,
      onCreateDigitalPtzForSlotComplete: PanelActions.createDigitalPtzForSlotComplete,
      onRefuseDigitalPtzForSlot: PanelActions.refuseDigitalPtzForSlot,
      onDeleteDigitalPtzForSlot: PanelActions.deleteDigitalPtzForSlot,
      onSetDigitalPtzPosition: PanelActions.setDigitalPtzPosition,
      onSetSelection: PanelActions.setSelection,
      onRemoveSelection: PanelActions.removeSelection,
      onSetPanelSelection: PanelActions.setPanelSelection,
      onRemovePanelSelection: PanelActions.removePanelSelection,
      onSetPanelRoi: PanelActions.setPanelRoi,
      onFitPanelRoi: PanelActions.fitPanelRoi,
      onSetPlaybackSpeed: PanelActions.setPlaybackSpeed,
      onHoldPlayback: PanelActions.holdPlayback,
      onSeekToTime: PanelActions.seekToTime,
      onSetPlayerGroupRef: PanelActions.setPlayerGroupRef,
      onSetPanelPlaybackState: PanelActions.setPanelPlaybackState,
      onSetIsTraversing: PanelActions.setIsTraversing,
      onSetEnableDnD: PanelActions.setEnableDnD,
      onSetShowAssociationBar: PanelActions.setShowAssociationBar,
      onSetPreferredSource: PanelActions.setPreferredSource,
      onGetSearch: SearchActions.getSearch,
      onSearchRetrieved: SearchActions.searchRetrieved,
      onSetSearchId: SearchActions.setSearchId,
      onSeekLegacySearchSuccess: SearchActions.seekLegacySearchSuccess,
      onSearchReopened: SearchActions.searchReopened,
      onClearSearch: SearchActions.clearSearch,
      onSetCameraNameSuccess: CameraActions.setCameraNameSuccess,
      onFetchCamerasSuccess: ServerActions.fetchCamerasSuccess,
      onFetchAudioDevicesSuccess: ServerActions.fetchAudioDevicesSuccess,
      onFetchViewsSuccess: ViewActions.fetchViewsSuccess,
      onPerformLogout: ServerActions.performLogout,
      onDisableService: ServiceActions.disableService,
      onDeleteService: ServiceActions.deleteService,
      onSetRestoreAction: EventMonitoringActions.setRestoreAction,
      onDeleteRestoreAction: EventMonitoringActions.deleteRestoreAction,
      onShowEvent: EventMonitoringActions.showEvent,
      onHearEvent: EventMonitoringActions.hearEvent,
      onRestoreLive: EventMonitoringActions.restoreLive,
    });
    whenGivenUp(this, (ownerKeys) => {
      const hadCameras = hasCameras(getGroup(getOwnLiveId()));
      this.#removeItemsOf(ownerKeys, (id) => id === editView);
      this.#changeAll((group) => withoutWishFor(group, ownerKeys));
      for (const id of [live, OWN_LIVE, videoPush]) {
        this.#changeWaiting(id, stopWaiting.forOwners(ownerKeys));
        this.#change(id, { view: undefined });
      }
      // Nothing is left of what was arranged there, and a recorder that is switched on again brings none of it back.
      if (hadCameras && !hasCameras(getGroup(getOwnLiveId()))) this.setState({ liveArrangement: 'filled' });
    });
    this.bindAction(ApplicationActions.changePage, () => this.#followPage());
    this.bindAction(ServerActions.disconnectServer, (server) => this.onPerformLogout({ server }));
  }

  /** Whoever holds playback lets it go themselves. */
  override onResetAllData() {
    const { isHeld } = this.state;
    super.onResetAllData();
    this.setState({ isHeld });
  }

  /** The layout is there at once, so that whatever comes back finds its panel. */
  onLoadStorageData(document: StoredDocument) {
    const storedView = readClientView(documentIn(document, 'current'));
    if (!storedView) return this.preventChange();
    const layout = getViewLayout({ name: storedView.name, layout: storedView.size });
    const asked = readReference(documentIn(document, 'askedSound'));
    const group = { ...getGroup(live), sound: { asked, isOverruled: false } };
    this.#replace(live, withWaitingView(group, withoutSpeaker(storedView), layout));
    this.setState({
      liveArrangement: readArrangement(document.liveArrangement),
      preferredSource: document.preferredSource === cloudArchive ? cloudArchive : nvr,
    });
  }

  /** Everything at once: no panel shows a camera of one view in the layout of another. */
  onSetView(data: AppliedView<ViewData>) {
    this.#show(data);
    const view = pick(data, ['view', 'whole', 'historyName']);
    this.#change(data.id, withLateView({ ...getGroup(data.id), view }));
  }

  #show({ id, layout, cameras, audio }: AppliedView) {
    const isAudible = HostDeviceStore.getAudioPlaybackSupported();
    const group = withSoundOfView(getGroup(id), isAudible ? audio?.source : undefined);
    this.#arrange(id, withView(group, layout, cameras));
    if (id === live) this.setState({ eventSound: undefined });
  }

  /** What its recorders have yet to list takes its place when it comes. */
  onSetClientView(data: AppliedView<ClientViewData>) {
    this.#show(data);
    this.#change(data.id, withLateItems(getGroup(data.id), data.view));
  }

  /** Everything at once: no panel shows anything of the view that was edited before. */
  onEditClientView(view: ClientView) {
    const group = withWaitingView(getInitialGroup(editView), view, getClientViewLayout(view));
    this.#replace(editView, withListedAudio(withListedCameras(group)));
  }

  onSetLayout({ id, layout }: PanelLayout) {
    if (getGroup(id).layout === layout) return this.preventChange();
    this.#arrange(id, withLayout(getGroup(id), layout));
    this.#changeWaiting(id, id === editView ? stopWaiting.forSlotsFrom(layout.length) : stopWaiting.forAll);
  }

  onSetDisplay({ id, display }: PanelDisplayChange) {
    const { ptz, osd } = getGroup(id).display;
    if (display.ptz === ptz && display.osd === osd) return this.preventChange();
    this.#change(id, { display: { ...display } });
  }

  onSetCamera({ id, camera, slot = findFreeSlot(getGroup(id)), ...shown }: PanelCamera) {
    this.#arrangeSlot(id, slot, camera && { ...shown, camera, slot });
  }

  onSetCameras({ id, cameras, missing }: PanelCameras) {
    const before = getGroup(id);
    this.#arrange(id, withCameras(before, cameras));
    // The scroll view names all cameras that are there. The zoom of others waits for them.
    const isScrollView = isScrollViewName(before.layout.name);
    this.#change(id, { waiting: isScrollView ? awaitLostZoom(before) : undefined });
    if (missing) this.#change(id, withPlaces(getGroup(id), missing));
  }

  /** What is shown already stays where it is, and what is to come back finds its panel. */
  onFillPanels({ id: shown, cameras }: { id: string; cameras: readonly Camera[] }) {
    const id = shown === live ? getOwnLiveId() : shown;
    const group = getGroup(id);
    const free = range(group.layout.length).filter((slot) => !PanelStore.isSlotTaken(id, slot));
    const missing = cameras.filter(({ key }) => group.cameras.every(({ camera }) => camera.key !== key));
    const added = free.flatMap((slot, index) => {
      const camera = missing[index];
      return camera ? { camera, slot } : [];
    });
    if (this.state.liveArrangement === 'chosen' || added.length === 0) return this.preventChange();
    this.#change(id, withCameras(group, [...group.cameras, ...added]));
    this.setState({ liveArrangement: 'filled' });
  }

  onRefreshCamera({ id, slot, cameraKey }: PanelSlot & { cameraKey: string }) {
    const shown = PanelStore.getCameraForSlot(id, slot);
    if (shown?.camera.key !== cameraKey) return this.preventChange();
    const camera = asListedNow(shown.camera);
    // Each panel that comes into sight asks for this, and the scroll view has thousands of cameras to put in order.
    if (camera === shown.camera) return this.preventChange();
    if (camera) return this.#changeSlot(id, slot, { ...shown, camera });
    const left = withSlot(getGroup(id), slot);
    this.#change(id, {
      ...left,
      waiting: ARRANGED.includes(id) ? startWaiting(getGroup(id), left) : undefined,
    });
  }

  onDeleteCamera({ id, slot }: PanelSlot) {
    this.#arrangeSlot(id, slot);
  }

  onSwapPanels({ id, slot, target }: PanelSwap) {
    this.#arrange(id, withSwappedPanels(getGroup(id), slot, target));
  }

  onClearPanelGroup(id: string) {
    const silence = { audioInput: undefined, audioOutput: undefined, sound: undefined };
    this.#arrange(id, withCameras({ ...getGroup(id), ...silence, waiting: undefined }, []));
  }

  /** In the editor a tap on a panel chooses its camera. */
  onSetFocusCamera({ groupId, camera, slot = 0 }: PanelFocus) {
    if (groupId === editView) return this.preventChange();
    this.#change(groupId, { focus: camera ? { camera, slot } : undefined });
    if (groupId === live && !PanelStore.isLiveAside()) this.setState({ ownFocus: undefined });
  }

  onSetSelectedPanelSlot({ id, slot }: PanelSlot) {
    const { layout } = getGroup(id);
    const last = isScrollViewName(layout.name) ? slot : layout.length - 1;
    this.#change(id, { selectedSlot: Math.min(slot, last) });
  }

  onDeleteSelectedPanelSlot({ id }: { id: string }) {
    this.#change(id, { selectedSlot: undefined });
  }

  onSetAudioInput({ id, audioDevice }: PanelAudio) {
    const audioInput = HostDeviceStore.getAudioPlaybackSupported() ? audioDevice : undefined;
    this.#change(id, withAskedSound(getGroup(id), audioInput));
    this.#changeWaiting(id, stopWaiting.forAudio('input'));
    if (id === live) this.#changeOwnLive((group) => withAskedSound(group, audioInput));
  }

  onRemoveAudioInput(id: string) {
    const { audioInput } = getGroup(id);
    if (id === live && getGroup(OWN_LIVE).audioInput === audioInput) {
      this.#changeOwnLive((group) => withAskedSound(group));
    }
    this.#change(id, withAskedSound(getGroup(id)));
    this.#changeWaiting(id, stopWaiting.forAudio('input'));
  }

  onRefuseAudioInput(id: string) {
    if (id !== editView) return this.onRemoveAudioInput(id);
    const group = getGroup(id);
    this.#change(id, {
      audioInput: undefined,
      waiting: startWaiting(group, { ...group, audioInput: undefined }),
    });
  }

  onSetAudioOutput({ id, audioDevice }: PanelAudio) {
    const isSupported = HostDeviceStore.getAudioCaptureSupported();
    this.#change(id, { audioOutput: isSupported ? audioDevice : undefined });
    this.#changeWaiting(id, stopWaiting.forAudio('output'));
  }

  onRemoveAudioOutput(id: string) {
    this.#change(id, { audioOutput: undefined });
    this.#changeWaiting(id, stopWaiting.forAudio('output'));
  }

  onCreateDigitalPtzForSlot(wish: DigitalPtzWish) {
    const { id, slot, camera } = wish;
    const shown = PanelStore.getCameraForSlot(id, slot);
    if (shown?.camera.key !== camera.key || !recorderCameraOf(camera)) return this.preventChange();
    this.#arrangeSlot(id, slot, withWish(shown, wish));
  }

  /** Comes only for a view that the panel still wants. */
  onCreateDigitalPtzForSlotComplete(created: CreatedDigitalPtz) {
    const { id, slot } = created;
    this.#changeSlot(id, slot, withMadeView(PanelStore.getCameraForSlot(id, slot), created));
    this.#setPadInFocus(id, slot, true);
  }

  /** In the editor all views are stored. */
  onRefuseDigitalPtzForSlot({ id, slot }: PanelSlot) {
    const shown = PanelStore.getCameraForSlot(id, slot);
    if (!shown || !recorderCameraOf(shown.camera)) return this.preventChange();
    this.#changeSlot(id, slot, withoutRefusedView(shown, id === editView));
    this.#setPadInFocus(id, slot, false);
  }

  onDeleteDigitalPtzForSlot({ id, slot, camera }: PanelSlot & { camera: Camera }) {
    const source = PanelStore.getCameraForSlot(id, slot)?.digitalPtzSource;
    this.#arrangeSlot(id, slot, { camera: source?.key === camera.key ? source : camera, slot });
    this.#change(id, { display: { ...getGroup(id).display, ptz: false } });
  }

  onSetDigitalPtzPosition(position: DigitalPtzPosition) {
    this.#changeAll((group) => withPosition(group, position));
  }

  onSetSelection({ id, selectionId, slots = [], audio = [] }: PanelSelectionChange) {
    const { selections } = getGroup(id);
    const selection = { id: selectionId, slots, audio };
    const isKnown = selections.some((known) => known.id === selectionId);
    this.#change(id, {
      selections: isKnown
        ? selections.map((known) => (known.id === selectionId ? selection : known))
        : [...selections, selection],
    });
  }

  onRemoveSelection({ id, selectionId }: PanelSelectionId) {
    const { selections } = getGroup(id);
    const others = selections.filter((selection) => selection.id !== selectionId);
    if (others.length === selections.length) return this.preventChange();
    this.#change(id, { selections: others });
  }

  onSetPanelSelection({ id, selectionId, slot }: PanelSelectionSlot) {
    this.#changeSelectedSlots(id, selectionId, (slots) => (slots.includes(slot) ? slots : [...slots, slot]));
  }

  onRemovePanelSelection({ id, selectionId, slot }: PanelSelectionSlot) {
    this.#changeSelectedSlots(id, selectionId, (slots) => slots.filter((selected) => selected !== slot));
  }

  onSetPanelRoi({ id, slot, roi }: PanelRoi) {
    if (!PanelStore.getCameraForSlot(id, slot)) return this.preventChange();
    const { view } = getGroup(id);
    this.#arrange(id, withRoi(getGroup(id), slot, roi));
    this.#change(id, { view });
    this.#stopWaitingForSlot(id, slot);
  }

  onFitPanelRoi({ id, slot, roi }: PanelRoi) {
    this.#change(id, withRoi(getGroup(id), slot, roi));
  }

  onSetPlaybackSpeed({ id, speed }: PanelSpeed) {
    this.#change(id, { playbackSpeed: speed });
  }

  onHoldPlayback(isHeld: boolean) {
    this.setState({ isHeld });
  }

  onSeekToTime({ id, time }: PanelSeek) {
    const { player } = getGroup(id);
    this.#change(id, { seek: { time, isTaken: player !== undefined } });
    player?.seekToTime(time);
  }

  onSetPlayerGroupRef({ id, ref }: PanelPlayer) {
    const { seek } = getGroup(id);
    const isDue = ref && seek && !(ref.isLegacy && seek.isTaken);
    this.#change(id, { player: ref ?? undefined, ...(isDue && { seek: { ...seek, isTaken: true } }) });
    if (isDue) ref.seekToTime(seek.time);
  }

  onSetPanelPlaybackState({ id, slot, playbackState }: PanelPlaybackState) {
    const { playbackStates } = getGroup(id);
    if (playbackStates[slot] === playbackState) return this.preventChange();
    this.#change(id, { playbackStates: { ...playbackStates, [slot]: playbackState } });
  }

  onSetIsTraversing(isTraversing: boolean) {
    this.setState({ isTraversing });
  }

  onSetEnableDnD(isEditing: boolean) {
    this.setState({ isEditing });
  }

  onSetShowAssociationBar(isAssociationBarShown: boolean) {
    this.setState({ isAssociationBarShown });
  }

  onSetPreferredSource(preferredSource: CameraSourceType) {
    this.setState({ preferredSource });
  }

  onGetSearch({ items, isContinousSearch }: SearchRequest) {
    if (isContinousSearch) return this.preventChange();
    const cameras = items.filter(isCamera).map((item, slot) => ({ camera: withoutView(item), slot }));
    const layout = getLayoutForNumCameras(cameras.length) ?? LARGEST_LAYOUT;
    const group = { ...getGroup(search), layout, seek: undefined, focus: undefined, playbackSpeed: 0 };
    this.#change(search, withCameras(group, cameras));
  }

  /** A digital-PTZ view of the live page stays there: the search has made its own, wherever it could. */
  onSearchRetrieved(result: SearchResult) {
    if (result.digitalPtz.size === 0) return this.preventChange();
    const searched = SearchStore.getItems().filter(isCamera);
    this.#change(search, { cameras: withViewsOfSearch(getGroup(search).cameras, searched, result) });
  }

  /** Views end with the search in which they were made, and so are wanted anew in the next. */
  onSetSearchId(searchId: string | null) {
    const { cameras } = getGroup(search);
    const isOfSearch = ({ digitalPtzSearch }: LiveCamera) => digitalPtzSearch !== undefined;
    if (!searchId || !cameras.some(isOfSearch)) return this.preventChange();
    const follow = (shown: LiveCamera) =>
      isOfSearch(shown) ? { ...shown, digitalPtzSearch: searchId } : shown;
    this.#change(search, { cameras: cameras.map(follow) });
  }

  onSeekLegacySearchSuccess({ searchId }: KZWEB2.Search) {
    this.onSetSearchId(searchId);
  }

  onSearchReopened({ search: { searchId } }: ReopenedSearch) {
    this.onSetSearchId(searchId);
  }

  onClearSearch() {
    this.#change(search, { ...withCameras(getGroup(search), []), playbackSpeed: 0 });
  }

  onSetCameraNameSuccess({ camera, name }: CameraName) {
    this.#changeAll((group) => withCameraName(group, camera.key, name));
  }

  /** What is still waiting comes back. */
  onFetchCamerasSuccess() {
    this.waitFor(CameraStore);
    this.#complete(withListedCameras);
    this.setState(withOwnFocus(this.state));
  }

  onFetchAudioDevicesSuccess() {
    this.waitFor(AudioDeviceStore);
    this.#complete((group) => withListedAudio(withLateSound(group)));
  }

  onFetchViewsSuccess() {
    this.waitFor(ViewStore);
    this.#complete((group) => withLateSound(withLateView(group)));
  }

  /** Another password or a lost connection is enough for a log-out: the live page gets its cameras back after the log-in. */
  onPerformLogout({ server }: { server: KZWEB2.Server }) {
    this.#awaitItemsOf(getServerKey(server));
  }

  /** No more than a log-out from all its recorders: the user has changed its address or its log-in. */
  onDisableService(service: KZWEB2.Service) {
    this.#awaitItemsOf(getServiceKey(service));
  }

  /** Whoever deletes the last web service begins anew. */
  onDeleteService(service: KZWEB2.Service) {
    const isLast = ServiceStore.getServices().every((other) => other === service);
    if (!isLast) return;
    for (const id of [live, getOwnLiveId()]) this.#replace(id, getInitialGroup(live));
    this.setState({ liveArrangement: initialState.liveArrangement, ownFocus: undefined });
  }

  onSetRestoreAction() {
    this.setState(withOwnViewAside(this.state));
  }

  onDeleteRestoreAction() {
    this.setState(withEventKept(this.state));
  }

  onShowEvent(content: EventContent) {
    this.setState(withEvent(this.state, content, HostDeviceStore.getAudioPlaybackSupported()));
  }

  onHearEvent({ device }: HeardEvent) {
    this.#change(live, { eventInput: HostDeviceStore.getAudioPlaybackSupported() ? device : undefined });
  }

  onRestoreLive() {
    this.setState(withOwnViewBack(this.state));
  }

  /** The panels of the editor go with its page, unless the way back leads there. Their digital-PTZ views go with them. */
  #followPage() {
    this.waitFor(ApplicationStore);
    const isEditing = ApplicationStore.getState().pageHistory.includes(PageTypes.editView);
    if (isEditing || getGroup(editView) === getInitialGroup(editView)) return this.preventChange();
    this.#replace(editView, getInitialGroup(editView));
  }

  /** Takes them away until their recorder lists them again. */
  #awaitItemsOf(ownerKey: string) {
    this.#removeItemsOf([ownerKey], (id) => ARRANGED.includes(id));
  }

  /** @param isWaiting whether a group is to show them again as soon as it can */
  #removeItemsOf(ownerKeys: readonly string[], isWaiting: (id: string) => boolean) {
    this.#changeAll((group, id) => {
      const left = withoutItemsOf(group, ownerKeys);
      if (left === group || !isWaiting(id)) return left;
      const waiting = startWaiting(group, left);
      return { ...left, waiting: id === editView ? waiting : withoutSpeaker(waiting) };
    });
  }

  /** A change of one panel that counts as the user's. */
  #arrangeSlot(id: string, slot: number, shown?: LiveCamera) {
    this.#arrange(id, withSlot(getGroup(id), slot, shown));
    this.#stopWaitingForSlot(id, slot);
  }

  #changeSlot(id: string, slot: number, shown?: LiveCamera) {
    this.#change(id, withSlot(getGroup(id), slot, shown));
  }

  #setPadInFocus(id: string, slot: number, ptz: boolean) {
    const { focus, display } = getGroup(id);
    if (focus?.slot === slot) this.#change(id, { display: { ...display, ptz } });
  }

  /** In the scroll view a number stands for another camera as soon as one joins. */
  #stopWaitingForSlot(id: string, slot: number) {
    if (isScrollViewName(getGroup(id).layout.name)) return;
    this.#changeWaiting(id, stopWaiting.forSlots([slot]));
  }

  #changeSelectedSlots(
    id: string,
    selectionId: string,
    change: (slots: readonly number[]) => readonly number[],
  ) {
    const selection = PanelStore.getSelection(id, selectionId);
    if (!selection) return this.preventChange();
    this.onSetSelection({ ...selection, id, selectionId, slots: change(selection.slots) });
  }

  #changeWaiting(id: string, change: (view: ClientView) => ClientView | undefined) {
    const { waiting } = getGroup(id);
    if (waiting) this.#change(id, { waiting: change(waiting) });
  }

  /** A change of the panels that counts as the user's. To choose a sound arranges nothing. */
  #arrange(id: string, fields: Partial<PanelGroup>) {
    this.#change(id, { ...fields, view: undefined, larger: undefined });
    // While an event has the live page, its tour changes the panels as well.
    if (id === live && !PanelStore.isLiveAside())
      this.setState({ liveArrangement: 'chosen', ownFocus: undefined });
  }

  #changeOwnLive(change: (group: PanelGroup) => PanelGroup) {
    if (PanelStore.isLiveAside()) this.#change(OWN_LIVE, change(getGroup(OWN_LIVE)));
  }

  /** Gives each group what it was waiting for. */
  #complete(withListed: (group: PanelGroup) => PanelGroup) {
    this.#changeAll((group, id) => (ARRANGED.includes(id) ? withListed(group) : group));
  }

  #replace(id: string, group: PanelGroup) {
    this.setState({ groups: { ...this.state.groups, [id]: group } });
  }

  #change(id: string, fields: Partial<PanelGroup>) {
    this.setState({ groups: withFields(this.state.groups, id, fields) });
  }

  #changeAll(change: (group: PanelGroup, id: string) => PanelGroup) {
    const { groups } = this.state;
    const changed = mapValues(groups, change);
    const isSame = Object.entries(changed).every(([id, group]) => group === groups[id]);
    this.setState({ groups: isSame ? groups : changed });
  }

  static readonly storageKey = 'panels';
  static toStorageData(): StoredDocument {
    return {
      current: PanelStore.getStoredLiveView(),
      askedSound: getGroup(getOwnLiveId()).sound?.asked,
      liveArrangement: PanelStore.getState().liveArrangement,
      preferredSource: PanelStore.getPreferredSource(),
    };
  }

  static toExportData(): StoredDocument {
    return PanelStore.toStorageData();
  }

  /** Whether event monitoring has the live page, and the user's own view is set aside. */
  static isLiveAside(): boolean {
    return isLiveAside(PanelStore.getState().groups);
  }

  /** All that makes up a view, also what waits. */
  static getContent(id: string): PanelGroupContent {
    return getGroup(id);
  }

  static getLayout(id: string): KZWEB2.Layout {
    return getGroup(id).layout;
  }

  static getDisplay(id: string): PanelDisplay {
    return getGroup(id).display;
  }

  /** In the order of their slots. */
  static getCameras(id: string): readonly LiveCamera[] {
    return getGroup(id).cameras;
  }

  /** By slot. */
  static getCamerasObject(id: string): Readonly<Record<number, LiveCamera>> {
    return Object.fromEntries(getGroup(id).cameras.map((shown) => [shown.slot, shown]));
  }

  /** The cameras alone, in the order of their slots. */
  static getCamerasArray(id: string): readonly Camera[] {
    return getGroup(id).cameras.map(({ camera }) => camera);
  }

  static getCameraForSlot(id: string, slot: number): LiveCamera | undefined {
    return getGroup(id).cameras.find((shown) => shown.slot === slot);
  }

  static getRoiForSlot(id: string, slot: number): ROI | undefined {
    return PanelStore.getCameraForSlot(id, slot)?.roi;
  }

  static getFocusCamera(id: string): PanelGroup['focus'] {
    return getGroup(id).focus;
  }

  static getSelectedPanelSlot(id: string): number | undefined {
    return getGroup(id).selectedSlot;
  }

  /** What is to be heard, be it by an event. */
  static getAudioInput(id: string): KZWEB2.AudioDevice | undefined {
    const { audioInput, eventInput } = getGroup(id);
    return eventInput ?? audioInput;
  }

  /** The microphone of an event that is heard on the live page. */
  static getEventInput(): KZWEB2.AudioDevice | undefined {
    return getGroup(live).eventInput;
  }

  static getAudioOutput(id: string): KZWEB2.AudioDevice | undefined {
    return getGroup(id).audioOutput;
  }

  static getSelections(id: string): readonly PanelSelection[] {
    return getGroup(id).selections;
  }

  static getSelection(id: string, selectionId: string): PanelSelection | undefined {
    return getGroup(id).selections.find((selection) => selection.id === selectionId);
  }

  static getSelectionForPanel(id: string, selectionId: string, slot: number): boolean {
    return PanelStore.getSelection(id, selectionId)?.slots.includes(slot) ?? false;
  }

  static getPlaybackState(id: string, slot: number): PlaybackState | undefined {
    return getGroup(id).playbackStates[slot];
  }

  /** What steers the players of a group; nothing while its page isn't there. */
  static getPlayer(id: string): PlayerGroupRef | undefined {
    return getGroup(id).player;
  }

  /** 0 also while playback is held, or where all that is shown waits for new log-ins. */
  static getPlaybackSpeed(id: string): number {
    const { cameras, playbackSpeed } = getGroup(id);
    const isWaiting =
      cameras.length > 0 && cameras.every(({ camera }) => APIFetchStore.isRefreshing(camera.serverKey));
    return PanelStore.getState().isHeld || isWaiting ? 0 : playbackSpeed;
  }

  /** By panel group. */
  static getPlaybackSpeeds(): Record<string, number> {
    return mapValues(PanelStore.getState().groups, (_, id) => PanelStore.getPlaybackSpeed(id));
  }

  /** Whether some panel shows moving video. */
  static isPlaybackActive(): boolean {
    return Object.entries(PanelStore.getState().groups).some(
      ([id, { playbackStates }]) =>
        PanelStore.getPlaybackSpeed(id) !== 0 && Object.values(playbackStates).includes(PlaybackState.ok),
    );
  }

  /** Where recordings are played from, if they lie in both places. */
  static getPreferredSource(): CameraSourceType {
    return PanelStore.getState().preferredSource;
  }

  static getStreamIdPrefix(): string {
    return streamIdPrefix;
  }

  /** What the next start will bring back: the user's own live view, and what that is still waiting for. */
  static getStoredLiveView(): ClientView | undefined {
    const view = getStoredView(getGroup(getOwnLiveId()));
    return PanelStore.isLiveUntouched() && !view.audio ? undefined : view;
  }

  /** Whether the application still chooses the cameras of the live page. */
  static isLiveFilledByItself(): boolean {
    return PanelStore.getState().liveArrangement !== 'chosen';
  }

  /** Whether the live page has never had a camera. */
  static isLiveUntouched(): boolean {
    return PanelStore.getState().liveArrangement === 'none';
  }

  /** Whether a panel keeps its place for a camera that its recorder hasn't listed yet. */
  static isCameraAwaited(id: string, slot: number): boolean {
    return PanelStore.getAwaitedServerKey(id, slot) !== undefined;
  }

  /** The key of the recorder for whose camera a panel keeps its place. */
  static getAwaitedServerKey(id: string, slot: number): string | undefined {
    return getGroup(id).waiting?.items.find(({ index }) => index === slot)?.serverKey;
  }

  /** The keys of the recorders for whose cameras any panels keep their places. */
  static getAwaitedServerKeys(): readonly string[] {
    return listWaiting().flatMap(({ items }) => items.map(({ serverKey }) => serverKey));
  }

  /** The same for the sound that belongs with some panels. */
  static getAwaitedSoundKeys(): readonly string[] {
    if (!HostDeviceStore.getAudioPlaybackSupported()) return [];
    return listWaiting().flatMap(({ audio }) => audio?.input?.serverKey ?? []);
  }

  /** Whether a panel has a camera, or keeps its place for one. */
  static isSlotTaken(id: string, slot: number): boolean {
    return PanelStore.getCameraForSlot(id, slot) !== undefined || PanelStore.isCameraAwaited(id, slot);
  }

  static isAudioInputAwaited(id: string): boolean {
    return getGroup(id).waiting?.audio?.input !== undefined;
  }

  /** Whether the live page is one long list of panels in place of a layout. */
  static isScrollView(): boolean {
    return isScrollViewName(getGroup(live).layout.name);
  }

  static shouldEnablePinchToZoom(id: string): boolean {
    return id === live || id === search || id === videoPush;
  }

  /** Whether the panels of the live page can be dragged. */
  static enableDnD(): boolean {
    return PanelStore.getState().isEditing;
  }

  static isTraversing(): boolean {
    return PanelStore.getState().isTraversing;
  }

  static getShowAssociationBar(): boolean {
    return PanelStore.getState().isAssociationBarShown;
  }
}

const PanelStore = appFlux.createStore(PanelStoreModel, 'PanelStore');
export default PanelStore;
