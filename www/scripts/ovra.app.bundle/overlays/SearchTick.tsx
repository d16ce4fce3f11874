/*
 * Shows whether a panel is among those chosen for a search, and changes that choice on a tap. The
 * tick is read from the group's selection in `PanelStore`; a tap goes through `decidePanelTap` and
 * ends in a panel action or a message, so the component keeps no state of its own.
 */
import ApplicationActions from '../actions/ApplicationActions';
import PanelActions from '../actions/PanelActions';
import { decidePanelTap, readSelection } from '../libs/search/liveSelection';
import { maxSearchPanelCount, maxSearchPanelCountNotification } from '../libs/search/SearchUtils';
import { useStores } from '../libs/useStores';
import { PanelSelectionTypes } from '../libs/video/PanelSelectionTypes';
import PanelStore from '../stores/PanelStore';
import type { LiveCamera } from '../types/LiveCamera';
import { PanelSelection } from './PanelSelection';

const selectionId = PanelSelectionTypes.search;

type SearchTickProps = LiveCamera & { groupId: string };

/** Lets the user choose the panel for a search. */
export function SearchTick({ groupId, ...panel }: SearchTickProps) {
  const { camera, slot } = panel;
  const isTicked = useStores(() => {
    const selection = PanelStore.getSelection(groupId, selectionId);
    const chosen = selection && readSelection(selection, PanelStore.getCameras(groupId)).panels;
    // Matched by slot, not by camera: another panel with the same camera doesn't tick this one.
    return chosen?.some((each) => each.slot === slot);
  });
  return (
    <PanelSelection
      name={camera.name}
      label={camera.server}
      selected={isTicked}
      onTap={() => tapPanel(groupId, panel)}
    />
  );
}

function tapPanel(id: string, panel: LiveCamera): void {
  // Read anew at the tap. If the selection has ended since the last drawing, the tap does nothing.
  const selection = PanelStore.getSelection(id, selectionId);
  if (!selection) return;
  const { slot } = panel;
  switch (decidePanelTap(selection, PanelStore.getCameras(id), panel, maxSearchPanelCount())) {
    case 'untick':
      PanelActions.removePanelSelection({ id, selectionId, slot });
      break;
    case 'tick':
      PanelActions.setPanelSelection({ id, selectionId, slot });
      break;
    case 'startAnew':
      // Sets the whole list of slots, where the cases above change a single one.
      PanelActions.setSelection({ id, selectionId, slots: [slot] });
      break;
    case 'refuse':
      ApplicationActions.setSnackbar({ message: maxSearchPanelCountNotification() });
  }
}
