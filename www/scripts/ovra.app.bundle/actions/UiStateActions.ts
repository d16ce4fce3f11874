import { appFlux } from '../libs/appFlux';
import type { StoredDocument } from '../types/StoredDocument';

/** What the lists and forms of the pages look like. */
class UiStateActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }
}

const UiStateActions = appFlux.createActions(UiStateActionSet, 'UiStateActions');
export default UiStateActions;
