import ArchiveActions from '../actions/ArchiveActions';
import { createDocumentStore } from './createDocumentStore';

/** Where recorders keep old video. Each place is reached by a log-in of its own. */
const ArchiveStore = createDocumentStore('ArchiveStore', 'archive', ArchiveActions.loadStorageData, {
  needsCredentials: true,
});
export default ArchiveStore;
