import UiStateActions from '../actions/UiStateActions';
import { createDocumentStore } from './createDocumentStore';

/** What the lists and forms of the pages look like. */
const UiStateStore = createDocumentStore('UiStateStore', 'uiState', UiStateActions.loadStorageData);
export default UiStateStore;
