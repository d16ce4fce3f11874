import { PlaybackState, type ROI } from '@brinmoor/renderer';
import { mapValues } from 'es-toolkit';
import type * as KZWEB2 from '../../api-v2';
import { generateStreamId } from '../../api-v2/util/streamId';
import ApplicationActions from '../actions/ApplicationActions';
import CameraActions from '../actions/CameraActions';
import EventMonitoringActions from '../actions/EventMonitoringActions';
import HostDeviceActions from '../actions/HostDeviceActions';
import PanelActions, {
  type PanelDisplay,
  type PanelPlayer,
  type PanelSeek,
  type PlayerGroupRef,
} from '../actions/PanelActions';
import SearchActions from '../actions/SearchActions';
import ServerActions from '../actions/ServerActions';
import ServiceActions from '../actions/ServiceActions';
import ViewActions from '../actions/ViewActions';
import { type ActionReference, appFlux, type PayloadOf, type StoreHandle } from '../libs/appFlux';
import { isLiveAside, PanelGroupTypes } from '../libs/video/PanelGroupTypes';
import { isScrollViewName, type PanelGroupContent } from '../libs/video/PanelGroupUtils';
import type { Camera } from '../types/Camera';
import { type CameraSourceType, CameraSourceTypes } from '../types/CameraSourceTypes';
import { type ClientView, readItems } from '../types/ClientView';
import type { LiveCamera } from '../types/LiveCamera';
import type { StoredDocument } from '../types/StoredDocument';
import APIFetchStore from './APIFetchStore';
import ApplicationStore from './ApplicationStore';
import AudioDeviceStore from './AudioDeviceStore';
import CameraStore from './CameraStore';
import HostDeviceStore from './HostDeviceStore';
import { PersistedStoreModel } from './PersistedStoreModel';
import * as arrangement from './panel/arrangement';
import * as choices from './panel/choices';
import * as digitalPtz from './panel/digitalPtz';
import * as ownLiveView from './panel/ownLiveView';
import { emptyGroup, type PanelGroup, type PanelSelection } from './panel/PanelGroup';
import { changeGroup, getOwnLiveId, initialState, type PanelState, replaceGroup } from './panel/PanelState';
import * as playback from './panel/playback';
import * as recorders from './panel/recorders';
import * as searchPanels from './panel/searchPanels';
import * as sound from './panel/sound';
import { toStoredGroup, toStoredPanels, withStoredGroup } from './panel/storedGroup';
import { getStoredView } from './panel/storedView';
import { findAwaited, isAnyGone, isSlotTaken } from './panel/waitingView';
import SearchStore from './SearchStore';
import ServerStore from './ServerStore';
import ViewStore from './ViewStore';

const { live, search, videoPush } = PanelGroupTypes;

const { nvr, cloudArchive } = CameraSourceTypes;

/** Live streams of this run bear it, so that the web service keeps a state of playback for each panel of each client. */
const streamIdPrefix = generateStreamId();

const getGroup = (id: string): PanelGroup => PanelStore.getState().groups[id] ?? emptyGroup;

const listWaiting = (groupId?: string) =>
  (groupId === undefined ? recorders.ARRANGED : [groupId]).flatMap((id) => getGroup(id).waiting ?? []);

/**
 * What the video panels show. The constructor says which rule follows which action; the rules themselves lie in `panel/`,
 * by subject.
 */
class PanelStoreModel extends PersistedStoreModel<PanelState> {
  constructor() {
    super(initialState, PanelStoreModel.storageKey, PanelActions.loadStorageData);

    this.#follow(PanelActions.setView, arrangement.setView);
    this.#follow(PanelActions.setClientView, arrangement.setClientView);
    this.#follow(PanelActions.editClientView, arrangement.editClientView);
    this.#follow(PanelActions.setLayout, arrangement.setLayout);
    this.#follow(PanelActions.setCamera, arrangement.setCamera);
    this.#follow(PanelActions.setCameras, arrangement.setCameras);
    this.#follow(PanelActions.fillPanels, arrangement.fillPanels);
    this.#follow(PanelActions.deleteCamera, arrangement.deleteCamera);
    this.#follow(PanelActions.swapPanels, arrangement.swapPanels);
    this.#follow(PanelActions.clearPanelGroup, arrangement.clearPanelGroup);
    this.#follow(ApplicationActions.changePage, arrangement.followPage, ApplicationStore);
    this.#follow(ApplicationActions.resetBackButtonQueue, arrangement.followPage, ApplicationStore);
    this.#follow(PanelActions.restoreArrangement, ownLiveView.bringBackArrangement);
    this.#follow(PanelActions.takeBackArrangement, ownLiveView.takeBackArrangement);
    this.#follow(PanelActions.setPanelRoi, arrangement.setPanelRoi);
    this.#follow(PanelActions.fitPanelRoi, arrangement.fitPanelRoi);

    this.#follow(PanelActions.createDigitalPtzForSlot, digitalPtz.wishForView);
    this.#follow(PanelActions.createDigitalPtzForSlotComplete, digitalPtz.takeMadeView);
    this.#follow(PanelActions.refuseDigitalPtzForSlot, digitalPtz.refuseView);
    this.#follow(PanelActions.deleteDigitalPtzForSlot, digitalPtz.giveUpView);
    this.#follow(PanelActions.noteDigitalPtzPlace, digitalPtz.notePlace);

    this.#follow(PanelActions.setDisplay, choices.setDisplay);
    this.#follow(PanelActions.setFocusCamera, choices.setFocusCamera);
    this.#follow(PanelActions.setSelectedPanelSlot, choices.selectSlot);
    this.#follow(ApplicationActions.setContextMenuDisplay, choices.endChoiceOfSlot, ApplicationStore);
    this.#follow(ApplicationActions.changePage, choices.endChoiceOfSlot, ApplicationStore);
    this.#follow(ApplicationActions.resetBackButtonQueue, choices.endChoiceOfSlot, ApplicationStore);
    this.#follow(PanelActions.setSelection, choices.setSelection);
    this.#follow(PanelActions.removeSelection, choices.removeSelection);
    this.#follow(PanelActions.setPanelSelection, choices.addToSelection);
    this.#follow(PanelActions.removePanelSelection, choices.takeFromSelection);

    this.#follow(PanelActions.setAudioInput, sound.setAudioInput);
    this.#follow(PanelActions.removeAudioInput, sound.removeAudioInput);
    this.#follow(PanelActions.refuseAudioInput, sound.refuseAudioInput);
    this.#follow(PanelActions.setAudioOutput, sound.setAudioOutput);
    this.#follow(PanelActions.removeAudioOutput, sound.removeAudioOutput);

    this.#follow(HostDeviceActions.sizeChanged, recorders.regainPanels);
    this.#follow(ServerActions.fetchCamerasSuccess, recorders.takeCameras, CameraStore);
    this.#follow(ServerActions.fetchAudioDevicesSuccess, recorders.takeAudioDevices, AudioDeviceStore);
    this.#follow(ViewActions.fetchViewsSuccess, recorders.takeViews, ViewStore);
    this.#follow(CameraActions.setCameraNameSuccess, recorders.takeNames, CameraStore);
    this.#follow(ServiceActions.fetchServersSuccess, recorders.takeNames, CameraStore);
    this.#follow(ServerActions.performLogout, (state, { server }) => recorders.logOut(state, server));
    this.#follow(ServerActions.disconnectServer, recorders.logOut);
    this.#follow(ServerActions.disableServer, recorders.switchOff);
    this.#follow(ServiceActions.disableService, recorders.disableService);
    this.#follow(ServiceActions.deleteService, recorders.deleteService);

    this.#follow(EventMonitoringActions.setRestoreAction, ownLiveView.setAside);
    this.#follow(EventMonitoringActions.showEvent, ownLiveView.showEvent);
    this.#follow(EventMonitoringActions.hearEvent, ownLiveView.hearEvent);
    this.#follow(EventMonitoringActions.restoreLive, ownLiveView.bringBack);

    this.#follow(SearchActions.getSearch, searchPanels.showSearched);
    this.#follow(SearchActions.searchRetrieved, searchPanels.takeViews, SearchStore);
    this.#follow(SearchActions.setSearch, searchPanels.followSearch, SearchStore);
    this.#follow(SearchActions.seekLegacySearchSuccess, searchPanels.followSearch, SearchStore);
    this.#follow(SearchActions.searchReopened, searchPanels.followSearch, SearchStore);
    this.#follow(SearchActions.clearSearch, searchPanels.clear);

    this.bindListeners({
      onSeekToTime: PanelActions.seekToTime,
      onSetPlayerGroupRef: PanelActions.setPlayerGroupRef,
    });
    this.#follow(PanelActions.setPlaybackSpeed, playback.setSpeed);
    this.#follow(PanelActions.setPanelPlaybackState, playback.noteState);
    this.#follow(PanelActions.holdPlayback, (_, isHeld) => ({ isHeld }));
    this.#follow(PanelActions.bridgePlaybackGap, (_, isGapBridged) => ({ isGapBridged }));
    this.#follow(PanelActions.setPreferredSource, (_, preferredSource) => ({ preferredSource }));
    this.#follow(PanelActions.setEnableDnD, (_, isEditing) => ({ isEditing }));
    this.#follow(PanelActions.setIsTraversing, (_, isTraversing) => ({ isTraversing }));
    this.#follow(PanelActions.setShowAssociationBar, (_, isAssociationBarShown) => ({
      isAssociationBarShown,
    }));
  }

  /** @param sources the stores that the rule reads: they take the action first */
  #follow<Reference extends ActionReference>(
    action: Reference,
    rule: (state: PanelState, payload: PayloadOf<Reference>) => Partial<PanelState>,
    ...sources: readonly StoreHandle<unknown>[]
  ) {
    this.bindAction(action, (payload) => {
      this.waitFor(...sources);
      this.setState(rule(this.state, payload));
    });
  }

  /** Whoever holds playback lets it go themselves. */
  override onResetAllData() {
    const { isHeld } = this.state;
    super.onResetAllData();
    this.setState({ isHeld });
  }

  onLoadStorageData(document: StoredDocument) {
    const group = withStoredGroup(getGroup(live), document);
    if (!group) return this.preventChange();
    const { liveArrangement, preferredSource } = document;
    this.setState({
      ...replaceGroup(this.state, live, group),
      // Earlier versions didn't store it.
      liveArrangement:
        liveArrangement === 'none' || liveArrangement === 'filled' ? liveArrangement : 'chosen',
      preferredSource: preferredSource === cloudArchive ? cloudArchive : nvr,
      hiddenZoom: readItems(document, 'hiddenZoom'),
    });
  }

  onSeekToTime({ id, time }: PanelSeek) {
    const { player } = getGroup(id);
    this.setState(changeGroup(this.state, id, { seek: { time, isTaken: player !== undefined } }));
    player?.seekToTime(time);
  }

  onSetPlayerGroupRef({ id, ref }: PanelPlayer) {
    const { seek } = getGroup(id);
    const isDue = ref && seek && !(ref.isLegacy && seek.isTaken);
    const player = { player: ref ?? undefined, ...(isDue && { seek: { ...seek, isTaken: true } }) };
    this.setState(changeGroup(this.state, id, player));
    if (isDue) ref.seekToTime(seek.time);
  }

  static readonly storageKey = 'panels';
  static toStorageData(): StoredDocument {
    const { hiddenZoom, liveArrangement } = PanelStore.getState();
    return {
      ...toStoredGroup(getGroup(PanelStore.getOwnLiveId())),
      liveArrangement,
      preferredSource: PanelStore.getPreferredSource(),
      ...(hiddenZoom.length > 0 && { hiddenZoom: toStoredPanels(hiddenZoom) }),
    };
  }

  static toExportData(): StoredDocument {
    return PanelStore.toStorageData();
  }

  /** Whether event monitoring has the live page, and the user's own view is set aside. */
  static isLiveAside(): boolean {
    return isLiveAside(PanelStore.getState().groups);
  }

  /** The group with the user's own live view, wherever that is. What they choose for no panel of the live page goes there. */
  static getOwnLiveId(): string {
    return getOwnLiveId(PanelStore.getState());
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

  /** What belongs to the panels, also while the microphone of an event is heard in its place. */
  static getOwnAudioInput(id: string): KZWEB2.AudioDevice | undefined {
    return getGroup(id).audioInput;
  }

  /** The microphone of an event that is heard on the live page. */
  static getEventInput(): KZWEB2.AudioDevice | undefined {
    return getGroup(live).eventInput;
  }

  /** Whom the user talks to, be it by an event. */
  static getAudioOutput(id: string): KZWEB2.AudioDevice | undefined {
    return sound.findAudioOutput(PanelStore.getState(), id);
  }

  static getSelections(id: string): readonly PanelSelection[] {
    return getGroup(id).selections;
  }

  static getSelection(id: string, selectionId: string): PanelSelection | undefined {
    return choices.findSelection(PanelStore.getState(), id, selectionId);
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

  /** Whether somebody is watching video, or waits for it to go on (`PlaybackManager`). */
  static isPlaybackActive(): boolean {
    return PanelStore.isVideoMoving() || PanelStore.getState().isGapBridged;
  }

  /** Whether some panel shows moving video at this moment. */
  static isVideoMoving(): boolean {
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
  static getStoredLiveView(): ClientView {
    return getStoredView(getGroup(PanelStore.getOwnLiveId()));
  }

  /** Whether the application still chooses the cameras of the live page. */
  static isLiveFilledByItself(): boolean {
    return arrangement.isFilledByItself(PanelStore.getState());
  }

  /** Whether the user has arranged the live page themselves, and hasn't cleared it. */
  static isLiveArranged(): boolean {
    return arrangement.isLiveArranged(PanelStore.getState());
  }

  /** What passes on the live page, if anything does. */
  static getPassing(): PanelGroup['passing'] {
    return getGroup(live).passing;
  }

  /** The digital-PTZ views of cameras that no panel shows now, and that are to look there when one does. */
  static getHiddenViews(): readonly (KZWEB2.DigitalPtzView | undefined)[] {
    const { groups, hiddenZoom } = PanelStore.getState();
    return [...Object.values(groups).flatMap(({ hidden = [] }) => hidden), ...hiddenZoom].map(
      ({ view }) => view,
    );
  }

  /** What the user had arranged, if something that passed has just taken its place for good. */
  static getFormerArrangement(): StoredDocument | undefined {
    return PanelStore.getState().formerArrangement;
  }

  /** Whether the user's own live view keeps a place for a camera that there isn't any more. */
  static isLiveCameraGone(): boolean {
    return isAnyGone(getGroup(PanelStore.getOwnLiveId()));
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
    return findAwaited(getGroup(id), slot)?.serverKey;
  }

  /**
   * The keys of the recorders for whose cameras panels keep their places: any panels, or those of a group. One that the user has
   * switched off keeps its places, too, but nobody expects it.
   */
  static getAwaitedServerKeys(groupId?: string): readonly string[] {
    return listWaiting(groupId).flatMap(({ items }) =>
      items.flatMap(({ serverKey }) => (ServerStore.isSwitchedOff(serverKey) ? [] : serverKey)),
    );
  }

  /** The same for the sound that belongs with some panels. */
  static getAwaitedSoundKeys(groupId?: string): readonly string[] {
    if (!HostDeviceStore.getAudioPlaybackSupported()) return [];
    return listWaiting(groupId).flatMap(({ audio }) => audio?.input?.serverKey ?? []);
  }

  /** Whether a panel has a camera, or keeps its place for one. */
  static isSlotTaken(id: string, slot: number): boolean {
    return isSlotTaken(getGroup(id), slot);
  }

  /** The slot for a camera that nobody has chosen a panel for. */
  static findSlot(id: string, camera: Camera): number {
    return arrangement.findSlot(getGroup(id), camera);
  }

  static isAudioInputAwaited(id: string): boolean {
    return getGroup(id).waiting?.audio?.input !== undefined;
  }

  /** Whether some panels show a view of the recorders, which somebody may change there. */
  static isViewShown(id: string): boolean {
    return getGroup(id).view !== undefined;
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
