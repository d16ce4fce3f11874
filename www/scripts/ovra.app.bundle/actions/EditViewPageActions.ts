import { appFlux } from '../libs/appFlux';
import type { ClientView } from '../types/ClientView';

/** What can happen while a view of this device is composed. Its panels are those of the group `editView`. */
class EditViewPageActionSet {
  /** @param view as it is kept; a new one has no name */
  beginEditing(view: ClientView) {
    return view;
  }

  setEditViewName(name: string) {
    return name;
  }

  /** Whether the view is being saved. */
  setSaving(isSaving: boolean) {
    return isSaving;
  }
}

const EditViewPageActions = appFlux.createActions(EditViewPageActionSet, 'EditViewPageActions');
export default EditViewPageActions;
