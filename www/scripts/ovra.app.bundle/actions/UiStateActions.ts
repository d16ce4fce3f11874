import { appFlux } from '../libs/appFlux';
import type { StoredDocument } from '../types/StoredDocument';

/** What can happen to the looks of pages, lists and forms. */
class UiStateActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }

  /** Gives the whole screen to the content of the page, or takes it back. */
  setFullScreen(isEnabled: boolean) {
    return isEnabled;
  }
}

const UiStateActions = appFlux.createActions(UiStateActionSet, 'UiStateActions');
export default UiStateActions;
