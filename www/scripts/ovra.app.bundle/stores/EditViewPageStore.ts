import EditViewPageActions from '../actions/EditViewPageActions';
import { appFlux, StoreModel } from '../libs/appFlux';
import type { ClientView } from '../types/ClientView';

type State = {
  name: string;
  editViewTarget: ClientView | undefined;
  isSaving: boolean;
};

const initialState: State = { name: '', editViewTarget: undefined, isSaving: false };

/** The view of this device that is being composed, apart from its panels. */
class EditViewPageStoreModel extends StoreModel<State> {
  constructor() {
    super(initialState);
    this.bindListeners({
      onBeginEditing: EditViewPageActions.beginEditing,
      onSetEditViewName: EditViewPageActions.setEditViewName,
      onSetSaving: EditViewPageActions.setSaving,
    });
  }

  onBeginEditing(editViewTarget: ClientView) {
    this.setState({ ...initialState, editViewTarget });
  }

  onSetEditViewName(name: string) {
    this.setState({ name });
  }

  onSetSaving(isSaving: boolean) {
    this.setState({ isSaving });
  }

  /** The name as it has been typed so far. */
  static getEditViewName(): string {
    return EditViewPageStore.getState().name;
  }

  /** The view as it was when the editing began. */
  static getEditViewTarget(): ClientView | undefined {
    return EditViewPageStore.getState().editViewTarget;
  }

  /** Whether the user has had it saved, and recorders have yet to answer. */
  static isSaving(): boolean {
    return EditViewPageStore.getState().isSaving;
  }
}

const EditViewPageStore = appFlux.createStore(EditViewPageStoreModel, 'EditViewPageStore');
export default EditViewPageStore;
