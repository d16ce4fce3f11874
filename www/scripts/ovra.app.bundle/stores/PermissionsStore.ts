import PermissionsActions from '../actions/PermissionsActions';
import { createDocumentStore } from './createDocumentStore';

/** What the user may do, on which recorder. */
const PermissionsStore = createDocumentStore(
  'PermissionsStore',
  'permissions',
  PermissionsActions.loadStorageData,
);
export default PermissionsStore;
