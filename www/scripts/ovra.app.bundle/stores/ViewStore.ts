import ViewActions from '../actions/ViewActions';
import { createDocumentStore } from './createDocumentStore';

/** The arrangements of cameras that are kept on this device. */
const ViewStore = createDocumentStore('ViewStore', 'views', ViewActions.loadStorageData);
export default ViewStore;
