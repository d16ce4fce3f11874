import PanelActions, { type PanelSlot } from '../actions/PanelActions';
import TourActions from '../actions/TourActions';
import PanelStore from '../stores/PanelStore';

/** Empties a panel, unless there is nothing in it. A camera that is missing gives up its place. */
export function clearPanel({ id, slot }: PanelSlot): void {
  if (!PanelStore.isSlotTaken(id, slot)) return;
  TourActions.removeTour(id); // it would fill the panel again
  PanelActions.deleteCamera({ id, slot });
}
