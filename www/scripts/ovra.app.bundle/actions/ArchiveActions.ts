import { appFlux } from '../libs/appFlux';
import type { StoredDocument } from '../types/StoredDocument';

/** What can happen to the places where recorders keep old video. */
class ArchiveActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }
}

const ArchiveActions = appFlux.createActions(ArchiveActionSet, 'ArchiveActions');
export default ArchiveActions;
