import { appFlux } from '../libs/appFlux';
import type { StoredDocument } from '../types/StoredDocument';

/** What can happen to views, the arrangements of cameras. */
class ViewActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }
}

const ViewActions = appFlux.createActions(ViewActionSet, 'ViewActions');
export default ViewActions;
