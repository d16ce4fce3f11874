import { PlaybackState } from '@brinmoor/renderer';
import { mapValues } from 'es-toolkit';
import type * as KZWEB2 from '../../api-v2';
import CameraActions, { type CameraName } from '../actions/CameraActions';
import PanelActions, {
  type PanelAudio,
  type PanelCamera,
  type PanelCameras,
  type PanelFocus,
  type PanelLayout,
  type PanelPlaybackState,
  type PanelSelection,
  type PanelSpeed,
} from '../actions/PanelActions';
import ServerActions, { type FetchedAudioDevices, type FetchedCameras } from '../actions/ServerActions';
import { appFlux } from '../libs/appFlux';
import { PanelGroupTypes } from '../libs/video/PanelGroupTypes';
import { isScrollViewName } from '../libs/video/PanelGroupUtils';
import type { Camera } from '../types/Camera';
import { type CameraSourceType, CameraSourceTypes } from '../types/CameraSourceTypes';
import { type ClientView, readClientView } from '../types/ClientView';
import type { LiveCamera } from '../types/LiveCamera';
import { documentIn, type StoredDocument } from '../types/StoredDocument';
import type { ClientViewData, ViewData } from '../types/ViewData';
import { whenSwitchedOff } from './owners';
import { PersistedStoreModel } from './PersistedStoreModel';
import { findFreeSlot, withCameraName, withCameras, withLayout, withoutItemsOf } from './panel/groupChanges';
import { emptyGroup, initialGroups, type PanelGroup } from './panel/PanelGroup';
import { getStoredView, restoreFrom, stopWaiting } from './panel/waitingView';

type PanelState = {
  /** By id. */
  groups: Readonly<Record<string, PanelGroup>>;
  /** What the live page showed in the run before and does not show again yet. */
  waitingView?: ClientView;
  preferredSource: CameraSourceType;
  isAssociationBarShown: boolean;
};

const { live } = PanelGroupTypes;
const { nvr, cloudArchive } = CameraSourceTypes;

const initialState: PanelState = {
  groups: initialGroups,
  preferredSource: nvr,
  isAssociationBarShown: false,
};

const getGroup = (id: string): PanelGroup => PanelStore.getState().groups[id] ?? emptyGroup;

/** What the video panels show. */
class PanelStoreModel extends PersistedStoreModel<PanelState> {
  constructor() {
    super(initialState, PanelStoreModel.storageKey, PanelActions.loadStorageData);
    this.bindListeners({
      onSetView: PanelActions.setView,
      onSetClientView: PanelActions.setClientView,
      onSetLayout: PanelActions.setLayout,
      onSetCamera: PanelActions.setCamera,
      onSetCameras: PanelActions.setCameras,
      onSetFocusCamera: PanelActions.setFocusCamera,
      onSetAudioInput: PanelActions.setAudioInput,
      onRemoveAudioInput: PanelActions.removeAudioInput,
      onSetAudioOutput: PanelActions.setAudioOutput,
      onSetSelection: PanelActions.setSelection,
      onRemoveSelection: PanelActions.removeSelection,
      onSetPlaybackSpeed: PanelActions.setPlaybackSpeed,
      onSetPanelPlaybackState: PanelActions.setPanelPlaybackState,
      onSetShowAssociationBar: PanelActions.setShowAssociationBar,
      onSetCameraNameSuccess: CameraActions.setCameraNameSuccess,
      onFetchCamerasSuccess: ServerActions.fetchCamerasSuccess,
      onFetchAudioDevicesSuccess: ServerActions.fetchAudioDevicesSuccess,
    });
    whenSwitchedOff(this, (ownerKeys) => {
      this.setState({ groups: mapValues(this.state.groups, (group) => withoutItemsOf(group, ownerKeys)) });
      this.#changeWaiting(live, stopWaiting.forOwners(ownerKeys));
    });
  }

  onLoadStorageData(document: StoredDocument) {
    const waitingView = readClientView(documentIn(document, 'current'));
    if (!waitingView) return this.preventChange();
    this.setState({
      waitingView,
      preferredSource: document.preferredSource === cloudArchive ? cloudArchive : nvr,
    });
  }

  onSetView({ id }: Pick<ViewData, 'id'>) {
    this.#changeWaiting(id, stopWaiting.forAll);
  }

  onSetClientView(data: ClientViewData) {
    if (data.isRestore) this.#restore(data);
    else this.onSetView(data);
  }

  onSetLayout({ id, layout }: PanelLayout) {
    if (getGroup(id).layout === layout) return this.preventChange();
    this.#change(id, withLayout(getGroup(id), layout));
    this.#changeWaiting(id, stopWaiting.forAll);
  }

  onSetCamera({ id, camera, slot = findFreeSlot(getGroup(id)), roi }: PanelCamera) {
    const others = getGroup(id).cameras.filter((shown) => shown.slot !== slot);
    this.onSetCameras({ id, cameras: camera ? [...others, { camera, slot, roi }] : others });
  }

  onSetCameras({ id, cameras }: PanelCameras) {
    this.#change(id, withCameras(getGroup(id), cameras));
    this.#changeWaiting(id, stopWaiting.forSlotsOf(cameras));
  }

  onSetFocusCamera({ groupId, camera, slot = 0 }: PanelFocus) {
    this.#change(groupId, { focus: camera && { camera, slot } });
  }

  onSetAudioInput({ id, audioDevice }: PanelAudio) {
    this.#change(id, { audioInput: audioDevice });
    this.#changeWaiting(id, stopWaiting.forAudio('input'));
  }

  onRemoveAudioInput(id: string) {
    this.#change(id, { audioInput: undefined });
    this.#changeWaiting(id, stopWaiting.forAudio('input'));
  }

  onSetAudioOutput({ id, audioDevice }: PanelAudio) {
    this.#change(id, { audioOutput: audioDevice });
    this.#changeWaiting(id, stopWaiting.forAudio('output'));
  }

  onSetSelection({ id, selectionId }: PanelSelection) {
    const others = getGroup(id).selections.filter((selection) => selection.id !== selectionId);
    this.#change(id, { selections: [...others, { id: selectionId }] });
  }

  onRemoveSelection({ id, selectionId }: PanelSelection) {
    this.#change(id, {
      selections: getGroup(id).selections.filter((selection) => selection.id !== selectionId),
    });
  }

  onSetPlaybackSpeed({ id, speed }: PanelSpeed) {
    this.#change(id, { playbackSpeed: speed });
  }

  onSetPanelPlaybackState({ id, slot, playbackState }: PanelPlaybackState) {
    this.#change(id, { playbackStates: { ...getGroup(id).playbackStates, [slot]: playbackState } });
  }

  onSetShowAssociationBar(isAssociationBarShown: boolean) {
    this.setState({ isAssociationBarShown });
  }

  onSetCameraNameSuccess({ camera, name }: CameraName) {
    this.setState({
      groups: mapValues(this.state.groups, (group) => withCameraName(group, camera.key, name)),
    });
  }

  onFetchCamerasSuccess({ server, cameras }: FetchedCameras) {
    this.#changeWaiting(live, stopWaiting.forUnlistedCameras(server, cameras));
  }

  onFetchAudioDevicesSuccess({ server, audioDevices }: FetchedAudioDevices) {
    this.#changeWaiting(live, stopWaiting.forUnlistedAudio(server, audioDevices));
  }

  #restore(data: ClientViewData) {
    const { waitingView } = this.state;
    if (!waitingView) return this.preventChange();
    const { group, stillWaiting } = restoreFrom(data, waitingView, getGroup(live));
    this.#change(live, group);
    this.setState({ waitingView: stillWaiting });
  }

  /** Only the live group has a past. */
  #changeWaiting(id: string, change: (view: ClientView) => ClientView | undefined) {
    const { waitingView } = this.state;
    this.setState({ waitingView: waitingView && id === live ? change(waitingView) : waitingView });
  }

  #change(id: string, fields: Partial<PanelGroup>) {
    this.setState({ groups: { ...this.state.groups, [id]: { ...getGroup(id), ...fields } } });
  }

  static readonly storageKey = 'panels';
  static toStorageData(): StoredDocument {
    return {
      current: PanelStore.getStoredLiveView(),
      preferredSource: PanelStore.getPreferredSource(),
    };
  }

  static toExportData(): StoredDocument {
    return PanelStore.toStorageData();
  }

  static getLayout(id: string): KZWEB2.Layout | undefined {
    return getGroup(id).layout;
  }

  static getCameras(id: string): readonly LiveCamera[] {
    return getGroup(id).cameras;
  }

  /** The cameras alone, in the order of their slots. */
  static getCamerasArray(id: string): readonly Camera[] {
    return getGroup(id).cameras.map(({ camera }) => camera);
  }

  static getFocusCamera(id: string): LiveCamera | undefined {
    return getGroup(id).focus;
  }

  static getAudioInput(id: string): KZWEB2.AudioDevice | undefined {
    return getGroup(id).audioInput;
  }

  static getAudioOutput(id: string): KZWEB2.AudioDevice | undefined {
    return getGroup(id).audioOutput;
  }

  static getSelections(id: string): PanelGroup['selections'] {
    return getGroup(id).selections;
  }

  /** By panel group. */
  static getPlaybackSpeeds(): Record<string, number> {
    return mapValues(PanelStore.getState().groups, ({ playbackSpeed }) => playbackSpeed);
  }

  /** Whether some panel shows moving video. */
  static isPlaybackActive(): boolean {
    return Object.values(PanelStore.getState().groups).some(
      ({ playbackSpeed, playbackStates }) =>
        playbackSpeed !== 0 && Object.values(playbackStates).includes(PlaybackState.ok),
    );
  }

  /** Where recordings are played from, if they lie in both places. */
  static getPreferredSource(): CameraSourceType {
    return PanelStore.getState().preferredSource;
  }

  /** What the next start will bring back: what the live page shows, and what it is still waiting for. */
  static getStoredLiveView(): ClientView | undefined {
    return getStoredView(getGroup(live), PanelStore.getState().waitingView);
  }

  /** Whether the live page is one long list of panels in place of a layout. */
  static isScrollView(): boolean {
    return isScrollViewName(getGroup(live).layout?.name ?? '');
  }

  static getShowAssociationBar(): boolean {
    return PanelStore.getState().isAssociationBarShown;
  }
}

const PanelStore = appFlux.createStore(PanelStoreModel, 'PanelStore');
export default PanelStore;
