import ApplicationActions from '../actions/ApplicationActions';
import PanelActions from '../actions/PanelActions';
import { decidePanelTap, readSelection } from '../libs/search/liveSelection';
import { maxSearchPanelCount, maxSearchPanelCountNotification } from '../libs/search/SearchUtils';
import { useStores } from '../libs/useStores';
import { PanelSelectionTypes } from '../libs/video/PanelSelectionTypes';
import PanelStore from '../stores/PanelStore';
import type { LiveCamera } from '../types/LiveCamera';
import type { OverlayProps } from './OverlayProps';
import { PanelSelection } from './PanelSelection';

const selectionId = PanelSelectionTypes.search;

/** Lets the user choose the panel for a search. */
export function CameraSearchSelection({ id = '', camera, slot = 0, children }: Partial<OverlayProps>) {
  const state = useStores(() => getState(id, slot));
  return (
    <>
      {camera && state !== 'hidden' && (
        <PanelSelection
          name={camera.name}
          label={camera.server}
          selected={state === 'ticked'}
          onTap={() => tapPanel(id, { camera, slot })}
        />
      )}
      {children}
    </>
  );
}

function getState(id: string, slot: number): 'hidden' | 'ticked' | 'unticked' {
  const selection = PanelStore.getSelection(id, selectionId);
  if (!selection) return 'hidden';
  const { panels } = readSelection(selection, PanelStore.getCameras(id));
  return panels.some((panel) => panel.slot === slot) ? 'ticked' : 'unticked';
}

function tapPanel(id: string, panel: LiveCamera): void {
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
      PanelActions.setSelection({ id, selectionId, slots: [slot] });
      break;
    case 'refuse':
      ApplicationActions.setSnackbar({ message: maxSearchPanelCountNotification() });
  }
}
