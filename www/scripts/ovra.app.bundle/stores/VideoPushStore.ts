import VideoPushActions from '../actions/VideoPushActions';
import { createDocumentStore } from './createDocumentStore';

/** This device as a display that others send video to. */
const VideoPushStore = createDocumentStore('VideoPushStore', 'videoPush', VideoPushActions.loadStorageData);
export default VideoPushStore;
