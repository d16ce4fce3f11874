/*
 * Keeps the choices made in lists, the active gesture, the full-screen flag and the contents of
 * forms, of which only the list choices outlive a restart. Actions reach the handlers through the
 * bindings made in the constructor, and the handlers put new objects in place of the old ones
 * instead of changing them. The static getters read from the single instance created at the end.
 * When owners are given up, list choices that belong to them fall back to 'all'.
 */
import { mapValues, omit } from 'es-toolkit';
import UiStateActions, {
  type ChangedForm,
  type ListSelection,
  type NewForm,
} from '../actions/UiStateActions';
import { appFlux } from '../libs/appFlux';
import type { FormErrors, FormRecord, FormType, FormValues } from '../types/FormTypes';
import { documentIn, type StoredDocument } from '../types/StoredDocument';
import { isOwnedBy } from '../types/StoreUtils';
import { whenGivenUp } from './owners';
import { PersistedStoreModel } from './PersistedStoreModel';

type UiState = {
  /** By list id. A list without an entry shows all. */
  listSelection: Readonly<Record<string, string>>;
  gesture: string | undefined;
  fullscreen: boolean;
  form: Readonly<Partial<Record<FormType, FormRecord>>>;
};

const ALL = 'all';
/**
 * Handed out for every form without an entry, so the same object is shared by all readers and must
 * not be changed in place.
 */
const NO_FORM: FormRecord = { data: {}, errors: {}, isDirty: false };

/** What pages, lists and forms look like. */
class UiStateStoreModel extends PersistedStoreModel<UiState> {
  constructor() {
    super(
      { listSelection: {}, gesture: undefined, fullscreen: false, form: {} },
      UiStateStoreModel.storageKey,
      UiStateActions.loadStorageData,
    );
    this.bindListeners({
      onSetListSelection: UiStateActions.setListSelection,
      onSetActiveGesture: UiStateActions.setActiveGesture,
      onDeleteActiveGesture: UiStateActions.deleteActiveGesture,
      onSetFullScreen: UiStateActions.setFullScreen,
      onNewForm: UiStateActions.createForm,
      onSetForm: UiStateActions.setForm,
      onClearForm: UiStateActions.clearForm,
    });
    // A second call, because one object literal can hold the key `onNewForm` only once. Creating
    // and resetting a form thus do the same.
    this.bindListeners({ onNewForm: UiStateActions.resetForm });
    whenGivenUp(this, (ownerKeys) => this.#showAllInPlaceOf(ownerKeys));
  }

  /**
   * Replaces the whole selection. Entries that aren't strings are dropped one by one: { cameras:
   * 'live', doors: 5 } becomes { cameras: 'live' }.
   */
  onLoadStorageData(document: StoredDocument) {
    const stored = Object.entries(documentIn(document, 'listSelection'));
    const selections = stored.filter((entry): entry is [string, string] => typeof entry[1] === 'string');
    this.setState({ listSelection: Object.fromEntries(selections) });
  }

  onSetListSelection({ id, selected }: ListSelection) {
    this.setState({ listSelection: { ...this.state.listSelection, [id]: selected } });
  }

  onSetActiveGesture(gesture: string) {
    this.setState({ gesture });
  }

  onDeleteActiveGesture() {
    this.setState({ gesture: undefined });
  }

  onSetFullScreen(fullscreen: boolean) {
    this.setState({ fullscreen });
  }

  /**
   * `NO_FORM` brings an explicit `isDirty: false`; without it the default in `onSetForm` would
   * make a new form dirty at once.
   */
  onNewForm({ id, data }: NewForm) {
    this.onSetForm({ ...NO_FORM, id, data });
  }

  /**
   * Puts a new record in place of the old one without merging, so callers pass all the data and
   * errors that are to remain.
   */
  onSetForm({ id, data, errors, isDirty = true }: ChangedForm) {
    this.setState({ form: { ...this.state.form, [id]: { data, errors, isDirty } } });
  }

  onClearForm(id: FormType) {
    this.setState({ form: omit(this.state.form, [id]) });
  }

  /**
   * Keeps the entry and changes only its value: once the recorder of 'k3/1/' is given up, { gate:
   * 'k3/1/', yard: 'k3/12/' } becomes { gate: 'all', yard: 'k3/12/' }.
   */
  #showAllInPlaceOf(ownerKeys: readonly string[]) {
    const { listSelection } = this.state;
    this.setState({
      listSelection: mapValues(listSelection, (selected) =>
        isOwnedBy(selected, ownerKeys) ? ALL : selected,
      ),
    });
  }

  static readonly storageKey = 'uiState';

  /** No form, which may hold a password, and no full screen, under which the next start could not be steered. */
  static toStorageData(): StoredDocument {
    return { listSelection: UiStateStore.getState().listSelection };
  }

  static toExportData(): StoredDocument {
    return UiStateStore.toStorageData();
  }

  /**
   * Gives undefined for a list in which nothing was chosen yet, which callers have to treat like
   * 'all'.
   */
  static getListSelection(id: string): string | undefined {
    return UiStateStore.getState().listSelection[id];
  }

  static getFullScreen(): boolean {
    return UiStateStore.getState().fullscreen;
  }

  /** An empty one until the form is created. */
  static getForm(id: FormType): FormRecord {
    return UiStateStore.getState().form[id] ?? NO_FORM;
  }

  static getFormData(id: FormType): FormValues {
    return UiStateStore.getForm(id).data;
  }

  static getFormErrors(id: FormType): FormErrors {
    return UiStateStore.getForm(id).errors;
  }
}

/**
 * The static methods above refer to this constant, so they can be called only once this line has
 * run.
 */
const UiStateStore = appFlux.createStore(UiStateStoreModel, 'UiStateStore');
export default UiStateStore;
