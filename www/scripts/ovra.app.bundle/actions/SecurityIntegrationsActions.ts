import { appFlux } from '../libs/appFlux';
import type { StoredDocument } from '../types/StoredDocument';

/** What can happen to access-control and intrusion devices. */
class SecurityIntegrationsActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }
}

const SecurityIntegrationsActions = appFlux.createActions(
  SecurityIntegrationsActionSet,
  'SecurityIntegrationsActions',
);
export default SecurityIntegrationsActions;
