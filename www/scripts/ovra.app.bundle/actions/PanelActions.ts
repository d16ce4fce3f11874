import type { PlaybackClock, PlaybackState } from '@brinmoor/renderer';
import * as KZWEB2 from '../../api-v2';
import { appFlux } from '../libs/appFlux';
import { reduceClientViewToMax, reduceViewToMax } from '../libs/video/LayoutUtils';
import { isScrollViewName } from '../libs/video/PanelGroupUtils';
import type { Camera } from '../types/Camera';
import type { CameraSourceType } from '../types/CameraSourceTypes';
import type { ClientView, ClientViewItem } from '../types/ClientView';
import type { LiveCamera } from '../types/LiveCamera';
import type { StoredDocument } from '../types/StoredDocument';
import type { ClientViewData, ViewData } from '../types/ViewData';

/** What lies over the panels of a group. */
export type PanelDisplay = {
  /** The pad that steers the camera in focus. It takes the place of pinching. */
  ptz: boolean;
  /** The cameras' on-screen text. */
  osd: boolean;
};

/** What a panel group is steered by. */
export type PlayerGroupRef = {
  /** The time of recorded video, which the sound follows. It is set past all stores. */
  readonly clock?: PlaybackClock;
  seekToTime(time: Date): void;
  stepForward(): void;
  stepBackward(): void;
  /** Set where each seek begins a new search, as with older web services: one that was carried out isn't repeated. */
  isLegacy?: boolean;
};

/** A view as it is put on a panel group: with the layout and the cameras that the device can show. */
export type AppliedView<Data = ViewData | ClientViewData> = Data & {
  /** The layout with all panels of the view. */
  whole: KZWEB2.Layout;
  /** Whether panels were left out, since the device cannot show as many. */
  isReduced: boolean;
};

// In each of these, `id` is the panel group.
export type PanelSlot = { id: string; slot: number };
export type PanelSwap = PanelSlot & { target: number };
/** `next` are the cameras for panels that are left free. */
export type PanelLayout = { id: string; layout: KZWEB2.Layout; next?: readonly Camera[] };
export type PanelDisplayChange = { id: string; display: PanelDisplay };
export type PanelCameras = {
  id: string;
  cameras: readonly LiveCamera[];
  /**
   * Whether they pass, and leave the user's own arrangement as it is: a page of all live cameras, on which each is as the user has left
   * it, or a visit to those that belong together elsewhere.
   */
  passing?: 'page' | 'visit';
  /** That of a visit. */
  layout?: KZWEB2.Layout;
  /** Those that no recorder lists now. Each keeps its place. */
  missing?: readonly ClientViewItem[];
};
/** Without a slot, a camera stays where it is shown, or takes the next free one. Without a camera the slot is emptied. */
export type PanelCamera = { id: string } & Partial<LiveCamera>;
/** `keptFree` is the slot of a panel that is left for another camera. */
export type PanelFilling = { id: string; cameras: readonly Camera[]; keptFree?: number };
export type PanelAudio = { id: string; audioDevice: KZWEB2.AudioDevice };
export type PanelSelectionId = { id: string; selectionId: string };
export type PanelSelectionChange = PanelSelectionId & {
  slots?: readonly number[];
  audio?: readonly KZWEB2.AudioDevice[];
};
export type PanelSelectionSlot = PanelSelectionId & { slot: number };
/** Without a region the whole picture is shown. */
export type PanelRoi = PanelSlot & Pick<LiveCamera, 'roi' | 'chosenRoi'>;
export type PanelSpeed = { id: string; speed: number };
export type PanelSeek = { id: string; time: Date };
export type PanelPlayer = { id: string; ref: PlayerGroupRef | null };
export type PanelPlaybackState = PanelSlot & { playbackState: PlaybackState };

/** Without a camera the group shows all its panels again. */
export type PanelFocus = { groupId: string; camera?: Camera | null; slot?: number };

export type DigitalPtzWish = PanelSlot & {
  /** What the panel shows now. */
  camera: Camera;
  /** One of `digitalPtzTypes`. */
  type: string;
  /** The recorded search that the view is to show; none for live video. */
  search?: string | number;
};
/** A digital-PTZ view that a recorder has made for a panel. */
export type CreatedDigitalPtz = PanelSlot & { camera: Camera; search?: string | number };

/**
 * What can happen to a group of video panels. Which digital-PTZ views the panels want stands in the panel store;
 * `DigitalPtzManager` has the recorders make them, and deletes those that no panel wants any more.
 */
class PanelActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }

  /** Shows a recorder's view. */
  setView(data: ViewData): AppliedView<ViewData> {
    return applyView(data);
  }

  /** Shows a view that is kept on this device. */
  setClientView(data: ClientViewData): AppliedView<ClientViewData> {
    const { layout, view, cameras } = data;
    const slots = view.items.map(({ index }) => index);
    return { ...data, ...toContent(layout, slots, reduceClientViewToMax(layout, view, cameras)) };
  }

  /**
   * Shows a view that is kept on this device in the editor. Whatever can't be shown keeps its place there, until the user
   * decides otherwise.
   */
  editClientView(view: ClientView) {
    return view;
  }

  /** Arranges the panels of a group in another way. */
  setLayout(change: PanelLayout) {
    return change;
  }

  /** All flags are replaced: whoever changes one hands on the others. */
  setDisplay(change: PanelDisplayChange) {
    return change;
  }

  setCamera(change: PanelCamera) {
    return change;
  }

  setCameras(change: PanelCameras) {
    return change;
  }

  /** Ends what passes on the live page. The user's own arrangement is back. */
  restoreArrangement() {
    return {};
  }

  /** Brings back what the user had arranged before they made that their arrangement which only passed. */
  takeBackArrangement() {
    return {};
  }

  /** Has the application itself fill the free panels of a group that nobody has arranged. It counts as no use. */
  fillPanels(change: PanelFilling) {
    return change;
  }

  deleteCamera(panel: PanelSlot) {
    return panel;
  }

  /** Lets two panels change places, with their zoom. One that is empty leaves the other's place free. */
  swapPanels(panels: PanelSwap) {
    return panels;
  }

  /** Takes away every camera and the sound, and leaves the layout. */
  clearPanelGroup(groupId: string) {
    return groupId;
  }

  /** Lets one panel fill its group. */
  setFocusCamera(focus: PanelFocus) {
    return focus;
  }

  /** Chooses the panel for what its menu offers, and for the camera that is picked next. */
  setSelectedPanelSlot(panel: PanelSlot) {
    return panel;
  }

  /** Chooses what the user hears with a group. */
  setAudioInput(change: PanelAudio) {
    return change;
  }

  removeAudioInput(groupId: string) {
    return groupId;
  }

  /** Tells that the user hasn't permitted the sound of a group. */
  refuseAudioInput(groupId: string) {
    return groupId;
  }

  /** Chooses where the user's voice goes. */
  setAudioOutput(change: PanelAudio) {
    return change;
  }

  removeAudioOutput(groupId: string) {
    return groupId;
  }

  /** Has the recorder make a digital-PTZ view of a panel's camera. The panel shows it as soon as it is there. */
  createDigitalPtzForSlot(wish: DigitalPtzWish) {
    return wish;
  }

  createDigitalPtzForSlotComplete(created: CreatedDigitalPtz) {
    return created;
  }

  /** Tells that the recorder hasn't made the view that a panel wants. It is asked for it again. */
  refuseDigitalPtzForSlot(panel: PanelSlot) {
    return panel;
  }

  /** Has a panel show the camera's own picture in place of a digital-PTZ view. */
  deleteDigitalPtzForSlot(panel: PanelSlot) {
    return panel;
  }

  /** Tells that a digital-PTZ view has come to rest, and that its record says where. */
  noteDigitalPtzPlace(view: KZWEB2.DigitalPtzView) {
    return view;
  }

  /** Begins a choice among the panels, as for a search, or replaces what is chosen. */
  setSelection(change: PanelSelectionChange) {
    return change;
  }

  removeSelection(selection: PanelSelectionId) {
    return selection;
  }

  setPanelSelection(panel: PanelSelectionSlot) {
    return panel;
  }

  removePanelSelection(panel: PanelSelectionSlot) {
    return panel;
  }

  /** Enlarges a part of a panel's picture. */
  setPanelRoi(change: PanelRoi) {
    return change;
  }

  /** Has a panel that has changed its shape go on showing what the user has enlarged. */
  fitPanelRoi(change: PanelRoi) {
    return change;
  }

  /** 1 plays, 0 stops. */
  setPlaybackSpeed(id: string, speed: number): PanelSpeed {
    return { id, speed };
  }

  /** Stops every group, or lets each go on at its speed. Speeds that are set meanwhile count from then on. */
  holdPlayback(isHeld: boolean) {
    return isHeld;
  }

  seekToTime(id: string, time: Date): PanelSeek {
    return { id, time };
  }

  /** Tells by what a group is steered; nothing when its page has gone. */
  setPlayerGroupRef(id: string, ref: PlayerGroupRef | null): PanelPlayer {
    return { id, ref };
  }

  setPanelPlaybackState(id: string, slot: number, playbackState: PlaybackState): PanelPlaybackState {
    return { id, slot, playbackState };
  }

  /** Tells whether video counts as playing until it goes on. */
  bridgePlaybackGap(isBridged: boolean) {
    return isBridged;
  }

  /** Tells whether a swipe is turning the live page. No panel takes a tap meanwhile. */
  setIsTraversing(isTraversing: boolean) {
    return isTraversing;
  }

  /** Begins or ends the editing of the live page, whose panels can then be dragged. */
  setEnableDnD(isEnabled: boolean) {
    return isEnabled;
  }

  /** Shows or hides the bar of what belongs to the cameras, which lies over the live scroll view. */
  setShowAssociationBar(isShown: boolean) {
    return isShown;
  }

  /** Chooses where recordings are played from, if they lie in both places. */
  setPreferredSource(source: CameraSourceType) {
    return source;
  }
}

const PanelActions = appFlux.createActions(PanelActionSet, 'PanelActions');
export default PanelActions;

/** A recorder's view as this device can show it. */
export function applyView(data: ViewData): AppliedView<ViewData> {
  const { layout, view, cameras } = data;
  const slots = view.items.flatMap(({ type, slotIndex }) => (type === KZWEB2.Camera ? slotIndex : []));
  return { ...data, ...toContent(layout, slots, reduceViewToMax(layout, view, cameras)) };
}

/** What a panel group takes of a view. Some have cameras in more panels than the largest layout. */
function toContent(
  whole: KZWEB2.Layout,
  slots: readonly number[],
  { layout, cameras }: Pick<ViewData, 'layout' | 'cameras'>,
) {
  const hasPanel = (slot: number) => slot < layout.length || isScrollViewName(layout.name);
  return {
    layout,
    whole,
    cameras: cameras.filter(({ slot }) => hasPanel(slot)),
    isReduced: whole.length > layout.length || !slots.every(hasPanel),
  };
}
