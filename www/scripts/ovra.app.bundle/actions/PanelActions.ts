import type { PlaybackState } from '@brinmoor/renderer';
import type * as KZWEB2 from '../../api-v2';
import { appFlux } from '../libs/appFlux';
import type { Camera } from '../types/Camera';
import type { LiveCamera } from '../types/LiveCamera';
import type { StoredDocument } from '../types/StoredDocument';
import type { ClientViewData, ViewData } from '../types/ViewData';

/** A view as it was put on a panel group. */
export type AppliedView<Data = ViewData | ClientViewData> = Data & {
  /** Whether panels were left out, since the device cannot show as many. */
  isReduced: boolean;
};

export type PanelLayout = {
  /** The panel group. */
  id: string;
  layout: KZWEB2.Layout;
};

// In each of these, `id` is the panel group.
export type PanelCameras = { id: string; cameras: readonly LiveCamera[] };
/** Without a slot the next free one is taken. Without a camera the slot is emptied. */
export type PanelCamera = { id: string } & Partial<Pick<LiveCamera, 'camera' | 'slot' | 'roi'>>;
export type PanelAudio = { id: string; audioDevice: KZWEB2.AudioDevice };
export type PanelSelection = { id: string; selectionId: string };
export type PanelSpeed = { id: string; speed: number };
export type PanelPlaybackState = { id: string; slot: number; playbackState: PlaybackState };

/** Without a camera the group shows all its panels again. */
export type PanelFocus = { groupId: string; camera?: Camera; slot?: number };

/** What can happen to a group of video panels. */
class PanelActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }

  /** Shows a recorder's view. */
  setView(data: ViewData) {
    return show(data);
  }

  /** Shows a view that is kept on this device. */
  setClientView(data: ClientViewData): AppliedView<ClientViewData> {
    // What comes back at the start must not pass for the user's choice: the panel store fits it in by itself.
    return data.isRestore ? { isReduced: false, ...data } : show(data);
  }

  /** Arranges the panels of a group in another way. */
  setLayout(change: PanelLayout) {
    return change;
  }

  setCamera(change: PanelCamera) {
    return change;
  }

  setCameras(change: PanelCameras) {
    return change;
  }

  /** Lets one panel fill its group. */
  setFocusCamera(focus: PanelFocus) {
    return focus;
  }

  /** Chooses what the user hears with a group. */
  setAudioInput(change: PanelAudio) {
    return change;
  }

  removeAudioInput(groupId: string) {
    return groupId;
  }

  /** Chooses where the user's voice goes. */
  setAudioOutput(change: PanelAudio) {
    return change;
  }

  /** Begins a choice among the panels, as for a search. */
  setSelection(selection: PanelSelection) {
    return selection;
  }

  removeSelection(selection: PanelSelection) {
    return selection;
  }

  /** 1 plays, 0 stops. */
  setPlaybackSpeed(id: string, speed: number): PanelSpeed {
    return { id, speed };
  }

  setPanelPlaybackState(id: string, slot: number, playbackState: PlaybackState): PanelPlaybackState {
    return { id, slot, playbackState };
  }

  /** Shows or hides the bar of what belongs to the cameras, which lies over the live scroll view. */
  setShowAssociationBar(isShown: boolean) {
    return isShown;
  }
}

const PanelActions = appFlux.createActions(PanelActionSet, 'PanelActions');
export default PanelActions;

/** Has a panel group take a view's layout, cameras and sound. No view is cut down to the device yet. */
function show<Data extends ViewData | ClientViewData>(data: Data): AppliedView<Data> {
  const { id, layout, cameras, audio } = data;
  PanelActions.setLayout.defer({ id, layout });
  PanelActions.setCameras.defer({ id, cameras });
  if (audio) PanelActions.setAudioInput.defer({ id, audioDevice: audio.source });
  else PanelActions.removeAudioInput.defer(id);
  return { isReduced: false, ...data };
}
