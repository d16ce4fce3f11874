import { appFlux } from '../libs/appFlux';
import type { FormErrors, FormType, FormValues } from '../types/FormTypes';
import type { StoredDocument } from '../types/StoredDocument';

/** `selected` is a kind of list, such as "all", or the key of a recorder or of a web service. */
export type ListSelection = { id: string; selected: string };
export type NewForm = { id: FormType; data: FormValues };
/** A changed form is dirty unless it says otherwise. */
export type ChangedForm = NewForm & { errors: FormErrors; isDirty?: boolean };

/** What can happen to the looks of pages, lists and forms. */
class UiStateActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }

  setListSelection(selection: ListSelection) {
    return selection;
  }

  /** Names the gesture that is under way, so that no second one acts at the same time. */
  setActiveGesture(gesture: string) {
    return gesture;
  }

  deleteActiveGesture() {
    return {};
  }

  /** Gives the whole screen to the content of the page, or takes it back. */
  setFullScreen(isEnabled: boolean) {
    return isEnabled;
  }

  createForm(form: NewForm) {
    return form;
  }

  setForm(form: ChangedForm) {
    return form;
  }

  resetForm(form: NewForm) {
    return form;
  }

  clearForm(id: FormType) {
    return id;
  }
}

const UiStateActions = appFlux.createActions(UiStateActionSet, 'UiStateActions');
export default UiStateActions;
