import HistoryActions from '../actions/HistoryActions';
import { createDocumentStore } from './createDocumentStore';

/** How often and how lately cameras, views, tours and the like were used. */
const HistoryStore = createDocumentStore('HistoryStore', 'history', HistoryActions.loadStorageData);
export default HistoryStore;
