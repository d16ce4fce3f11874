import type * as KZWEB2 from '../../api-v2';
import type { ItemId } from '../../api-v2/ItemId';
import { findById } from '../../api-v2/server/find';
import SecurityIntegrationsActions, { type FetchedSensors } from '../actions/SecurityIntegrationsActions';
import { appFlux } from '../libs/appFlux';
import { findParentSensor } from '../libs/SecurityIntegrationsUtils';
import type { StoredDocument } from '../types/StoredDocument';
import { getSecurityIntegrationDeviceKey, getServerKey, isOwnedBy } from '../types/StoreUtils';
import { forgetWithOwner } from './owners';
import { PersistedStoreModel } from './PersistedStoreModel';

type Sensor = KZWEB2.SecurityIntegrationsDeviceSensor;

type State = {
  /** By the key of their device. */
  sensors: Readonly<Record<string, readonly Sensor[]>>;
  /** The log-ins to devices that the user chose to keep, as they are stored. */
  document: StoredDocument;
};

/** The doors, zones and other sensors of access-control and intrusion devices. */
class SecurityIntegrationsStoreModel extends PersistedStoreModel<State> {
  constructor() {
    const { loadStorageData, fetchSensorsSuccess } = SecurityIntegrationsActions;
    super({ sensors: {}, document: {} }, SecurityIntegrationsStoreModel.storageKey, loadStorageData);
    this.bindListeners({ onFetchSensorsSuccess: fetchSensorsSuccess });
    forgetWithOwner(this, 'sensors');
  }

  onLoadStorageData(document: StoredDocument) {
    this.setState({ document });
  }

  onFetchSensorsSuccess({ device, sensors }: FetchedSensors) {
    this.setState({ sensors: { ...this.state.sensors, [getSecurityIntegrationDeviceKey(device)]: sensors } });
  }

  static readonly storageKey = 'securityIntegrations';
  static toStorageData(): StoredDocument {
    return SecurityIntegrationsStore.getState().document;
  }

  /** Nothing of the document is of use without its passwords. */
  static toExportData(includeCredentials = false): StoredDocument {
    return includeCredentials ? SecurityIntegrationsStore.toStorageData() : {};
  }

  static getSensorById(server: KZWEB2.Server, id: ItemId): Sensor | undefined {
    const own = Object.entries(SecurityIntegrationsStore.getState().sensors).flatMap(([key, sensors]) =>
      isOwnedBy(key, [getServerKey(server)]) ? sensors : [],
    );
    return findById(own, id);
  }

  /** Those of every device. */
  static getAllSensors(): readonly Sensor[] {
    return Object.values(SecurityIntegrationsStore.getState().sensors).flat();
  }

  /** The sensor that contains another, as a door contains its lock. */
  static findParentSensor(sensor: Sensor): Sensor | undefined {
    return findParentSensor(sensor, SecurityIntegrationsStore.getAllSensors());
  }
}

const SecurityIntegrationsStore = appFlux.createStore(
  SecurityIntegrationsStoreModel,
  'SecurityIntegrationsStore',
);
export default SecurityIntegrationsStore;
