/*
 * Carries changes to a panel group's corner menu, each action passing its argument on as it is.
 */
import { appFlux } from '../libs/appFlux';
import type { ActionMenuItemData } from '../types/ActionMenu';

export type SetItem = { panelGroup: string; item: ActionMenuItemData };
/**
 * The item to delete is named by its `order` within the group.
 */
export type DeletedItem = { panelGroup: string; order: number };

/** What the corner menu of a panel group offers. */
class ActionMenuActionSet {
  setItem(set: SetItem) {
    return set;
  }

  deleteItem(deleted: DeletedItem) {
    return deleted;
  }
}

const ActionMenuActions = appFlux.createActions(ActionMenuActionSet, 'ActionMenuActions');
export default ActionMenuActions;
