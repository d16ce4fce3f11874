import { appFlux } from '../libs/appFlux';
import type { ClientView } from '../types/ClientView';

/** What can happen while a view of this device is composed. Its panels are those of the group `editView`. */
class EditViewPageActionSet {
  /** Forgets what was edited before. */
  clearEditView() {
    return null;
  }

  setEditViewName(name: string) {
    return name;
  }

  /** @param view as it is when the editing begins; a new one has no name */
  setEditViewTarget(view: ClientView) {
    return view;
  }

  /** Whether the panels have been given what the view holds. */
  setInitValue(isInitialized: boolean) {
    return isInitialized;
  }
}

const EditViewPageActions = appFlux.createActions(EditViewPageActionSet, 'EditViewPageActions');
export default EditViewPageActions;
