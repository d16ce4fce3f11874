import PanelActions from '../actions/PanelActions';
import { createDocumentStore } from './createDocumentStore';

/** What the video panels show. */
const PanelStore = createDocumentStore('PanelStore', 'panels', PanelActions.loadStorageData);
export default PanelStore;
