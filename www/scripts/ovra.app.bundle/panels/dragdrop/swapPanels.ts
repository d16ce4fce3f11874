import PanelActions from '../../actions/PanelActions';
import type { PanelDragItem } from './PanelDragItem';

/** Lets two panels change places, with their zoom. One that is empty leaves the other's place free. */
export function swapPanels(dragged: PanelDragItem, target: PanelDragItem): void {
  const { id, slot } = dragged;
  if (slot === target.slot) return;
  PanelActions.deleteCamera({ id, slot });
  PanelActions.setCamera({ ...dragged, slot: target.slot });
  if (target.camera) PanelActions.setCamera({ ...target, slot });
}
