/*
 * Ties a checkbox row to the sound part of a group's search. The tick is derived from the
 * selection and the cameras of the group, and a tap writes the toggled selection back through
 * PanelActions. No state is kept here, so the row changes once new values arrive.
 */
import type * as KZWEB2 from '../../api-v2';
import PanelActions from '../actions/PanelActions';
import { type LiveSelection, readSelection, toggleAudio } from '../libs/search/liveSelection';
import { useStores } from '../libs/useStores';
import { PanelSelectionTypes } from '../libs/video/PanelSelectionTypes';
import PanelStore from '../stores/PanelStore';
import { AudioSelection } from './AudioSelection';

type AudioSearchSelectionProps = {
  /** What is heard with the group. */
  audioDevice: KZWEB2.AudioDevice;
  groupId: string;
  selection: LiveSelection;
};

/** Lets the user search the sound as well. */
export function AudioSearchSelection({ audioDevice, groupId, selection }: AudioSearchSelectionProps) {
  const isSelected = useStores(
    () => readSelection(selection, PanelStore.getCameras(groupId)).audio !== undefined,
  );
  // The cameras are read again at the tap, so the toggle works with those that the group has then,
  // not with those of the last drawing.
  return (
    <AudioSelection
      audioDevice={audioDevice}
      selected={isSelected}
      onTap={() =>
        PanelActions.setSelection({
          id: groupId,
          selectionId: PanelSelectionTypes.search,
          ...toggleAudio(selection, PanelStore.getCameras(groupId), audioDevice),
        })
      }
    />
  );
}
