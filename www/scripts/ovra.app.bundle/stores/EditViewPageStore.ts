import EditViewPageActions from '../actions/EditViewPageActions';
import { appFlux, StoreModel } from '../libs/appFlux';
import type { ClientView } from '../types/ClientView';

type State = {
  name: string;
  editViewTarget: ClientView | undefined;
  initialized: boolean;
};

const initialState: State = { name: '', editViewTarget: undefined, initialized: false };

/** The view of this device that is being composed, apart from its panels. */
class EditViewPageStoreModel extends StoreModel<State> {
  constructor() {
    super(initialState);
    this.bindListeners({
      onClearEditView: EditViewPageActions.clearEditView,
      onSetEditViewName: EditViewPageActions.setEditViewName,
      onSetEditViewTarget: EditViewPageActions.setEditViewTarget,
      onSetInitValue: EditViewPageActions.setInitValue,
    });
  }

  onClearEditView() {
    if (!this.state.editViewTarget) return this.preventChange();
    this.setState(initialState);
  }

  onSetEditViewName(name: string) {
    this.setState({ name });
  }

  onSetEditViewTarget(editViewTarget: ClientView) {
    this.setState({ editViewTarget });
  }

  onSetInitValue(initialized: boolean) {
    this.setState({ initialized });
  }

  /** The name as it has been typed so far. */
  static getEditViewName(): string {
    return EditViewPageStore.getState().name;
  }

  /** The view as it was when the editing began. */
  static getEditViewTarget(): ClientView | undefined {
    return EditViewPageStore.getState().editViewTarget;
  }

  static getInitValue(): boolean {
    return EditViewPageStore.getState().initialized;
  }
}

const EditViewPageStore = appFlux.createStore(EditViewPageStoreModel, 'EditViewPageStore');
export default EditViewPageStore;
