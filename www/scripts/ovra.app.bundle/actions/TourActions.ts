import { appFlux } from '../libs/appFlux';
import type { StoredDocument } from '../types/StoredDocument';

/** What can happen to tours, the views that follow one another. */
class TourActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }
}

const TourActions = appFlux.createActions(TourActionSet, 'TourActions');
export default TourActions;
