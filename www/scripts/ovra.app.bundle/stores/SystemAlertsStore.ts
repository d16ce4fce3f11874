import SystemAlertsActions from '../actions/SystemAlertsActions';
import { createDocumentStore } from './createDocumentStore';

/** What the user should know about the system itself. */
const SystemAlertsStore = createDocumentStore(
  'SystemAlertsStore',
  'systemAlerts',
  SystemAlertsActions.loadStorageData,
);
export default SystemAlertsStore;
