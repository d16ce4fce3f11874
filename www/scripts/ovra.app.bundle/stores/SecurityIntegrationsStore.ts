import SecurityIntegrationsActions from '../actions/SecurityIntegrationsActions';
import { createDocumentStore } from './createDocumentStore';

/** The log-ins to access-control and intrusion devices that the user chose to keep. */
const SecurityIntegrationsStore = createDocumentStore(
  'SecurityIntegrationsStore',
  'securityIntegrations',
  SecurityIntegrationsActions.loadStorageData,
  {
    needsCredentials: true,
  },
);
export default SecurityIntegrationsStore;
