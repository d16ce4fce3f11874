import TourActions from '../actions/TourActions';
import { createDocumentStore } from './createDocumentStore';

/** The tours, and the one that is running. */
const TourStore = createDocumentStore('TourStore', 'tours', TourActions.loadStorageData);
export default TourStore;
