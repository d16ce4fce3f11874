import { PlaybackState } from '@brinmoor/renderer';
import { mapValues } from 'es-toolkit';
import type * as KZWEB2 from '../../api-v2';
import PanelActions, {
  type PanelAudio,
  type PanelCameras,
  type PanelFocus,
  type PanelLayout,
  type PanelPlaybackState,
  type PanelSelection,
  type PanelSpeed,
} from '../actions/PanelActions';
import { appFlux } from '../libs/appFlux';
import { PanelGroupTypes } from '../libs/PanelGroupTypes';
import { type CameraSourceType, CameraSourceTypes } from '../types/CameraSourceTypes';
import type { ClientView } from '../types/ClientView';
import type { LiveCamera } from '../types/LiveCamera';
import type { StoredDocument } from '../types/StoredDocument';
import { PersistedStoreModel } from './PersistedStoreModel';
import { emptyGroup, initialGroups, type PanelGroup } from './panel/PanelGroup';

type PanelState = {
  document: StoredDocument;
  /** By id. */
  groups: Readonly<Record<string, PanelGroup>>;
  isAssociationBarShown: boolean;
};

const initialState: PanelState = { document: {}, groups: initialGroups, isAssociationBarShown: false };

const getGroup = (id: string): PanelGroup => PanelStore.getState().groups[id] ?? emptyGroup;

/** What the video panels show. */
class PanelStoreModel extends PersistedStoreModel<PanelState> {
  constructor() {
    super(initialState, PanelStoreModel.storageKey, PanelActions.loadStorageData);
    this.bindListeners({
      onSetLayout: PanelActions.setLayout,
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
    });
  }

  onLoadStorageData(document: StoredDocument) {
    this.setState({ document });
  }

  onSetLayout({ id, layout }: PanelLayout) {
    if (getGroup(id).layout === layout) return this.preventChange();
    this.#change(id, { layout });
  }

  onSetCameras({ id, cameras }: PanelCameras) {
    this.#change(id, { cameras: cameras.toSorted((one, other) => one.slot - other.slot) });
  }

  onSetFocusCamera({ groupId, camera, slot = 0 }: PanelFocus) {
    this.#change(groupId, { focus: camera && { camera, slot } });
  }

  onSetAudioInput({ id, audioDevice }: PanelAudio) {
    this.#change(id, { audioInput: audioDevice });
  }

  onRemoveAudioInput(id: string) {
    this.#change(id, { audioInput: undefined });
  }

  onSetAudioOutput({ id, audioDevice }: PanelAudio) {
    this.#change(id, { audioOutput: audioDevice });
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
    this.updateState({ isAssociationBarShown });
  }

  #change(id: string, fields: Partial<PanelGroup>) {
    this.setState({ groups: { ...this.state.groups, [id]: { ...getGroup(id), ...fields } } });
  }

  static readonly storageKey = 'panels';
  static toStorageData = (): StoredDocument => PanelStore.getState().document;
  static toExportData = (): StoredDocument => PanelStore.toStorageData();

  static getLayout = (id: string): KZWEB2.Layout | undefined => getGroup(id).layout;
  static getCameras = (id: string): readonly LiveCamera[] => getGroup(id).cameras;
  static getFocusCamera = (id: string): LiveCamera | undefined => getGroup(id).focus;
  static getAudioInput = (id: string): KZWEB2.AudioDevice | undefined => getGroup(id).audioInput;
  static getAudioOutput = (id: string): KZWEB2.AudioDevice | undefined => getGroup(id).audioOutput;
  static getSelections = (id: string): PanelGroup['selections'] => getGroup(id).selections;

  /** By panel group. */
  static getPlaybackSpeeds = (): Record<string, number> =>
    mapValues(PanelStore.getState().groups, ({ playbackSpeed }) => playbackSpeed);

  /** Whether some panel shows moving video. */
  static isPlaybackActive = (): boolean =>
    Object.values(PanelStore.getState().groups).some(
      ({ playbackSpeed, playbackStates }) =>
        playbackSpeed !== 0 && Object.values(playbackStates).includes(PlaybackState.ok),
    );

  /** Where recordings are played from, if they lie in both places. */
  static getPreferredSource(): CameraSourceType {
    const { nvr, cloudArchive } = CameraSourceTypes;
    return PanelStore.getState().document.preferredSource === cloudArchive ? cloudArchive : nvr;
  }

  /** Not built yet. */
  static getStoredLiveView = (): ClientView | undefined => undefined;

  /** Whether the live page is one long list of panels in place of a layout. */
  static isScrollView = (): boolean =>
    PanelStore.getLayout(PanelGroupTypes.live)?.name.includes('ScrollView') ?? false;
  static getShowAssociationBar = (): boolean => PanelStore.getState().isAssociationBarShown;
}

const PanelStore = appFlux.createStore(PanelStoreModel, 'PanelStore');
export default PanelStore;
