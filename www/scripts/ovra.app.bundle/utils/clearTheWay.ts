import ApplicationActions from '../actions/ApplicationActions';
import PanelActions from '../actions/PanelActions';
import { stopMoves } from '../actions/ptzMoves';
import { PanelSelectionTypes } from '../libs/video/PanelSelectionTypes';
import { panelDrag } from '../libs/video/panelDrag';
import ApplicationStore from '../stores/ApplicationStore';
import PanelStore from '../stores/PanelStore';

/**
 * Ends what the user is doing with the panels of a group, since something else is about to be shown there: a tap or a
 * held button must not act on what it wasn't meant for.
 */
export function clearTheWay(groupId: string): void {
  panelDrag.end();
  const focus = PanelStore.getFocusCamera(groupId);
  if (focus) {
    stopMoves(focus.camera.key);
    PanelActions.setFocusCamera({ groupId });
  }
  if (ApplicationStore.getContextMenuDisplay()) ApplicationActions.setContextMenuDisplay(false);
  if (PanelStore.enableDnD()) PanelActions.setEnableDnD(false);
  if (PanelStore.getSelection(groupId, PanelSelectionTypes.search)) {
    PanelActions.removeSelection({ id: groupId, selectionId: PanelSelectionTypes.search });
  }
}
