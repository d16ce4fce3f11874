import { appFlux } from '../libs/appFlux';
import type { UsedItem } from '../libs/HistoryItemTypes';
import type { StoredDocument } from '../types/StoredDocument';

/** What has been used lately and most: cameras, views, tours and the like. */
class HistoryActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }

  /** Counts one use of an item. */
  addItem(item: UsedItem) {
    return item;
  }
}

const HistoryActions = appFlux.createActions(HistoryActionSet, 'HistoryActions');
export default HistoryActions;
