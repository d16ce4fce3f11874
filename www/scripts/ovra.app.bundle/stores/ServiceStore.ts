import * as KZWEB2 from '../../api-v2';
import ServiceActions, {
  type AddedService,
  type ChangedService,
  type MigratedServices,
} from '../actions/ServiceActions';
import { appFlux } from '../libs/appFlux';
import { createService } from '../libs/createService';
import { getServiceKey } from '../libs/StoreUtils';
import { withoutPrefix } from '../libs/withoutPrefix';
import type { ServiceUserData } from '../types/ServiceUserData';
import { documentIn, documentsIn, type StoredDocument, textIn } from '../types/StoredDocument';
import type { UsageStat } from '../types/UsageStat';
import { PersistedStoreModel } from './PersistedStoreModel';

type State = {
  services: readonly KZWEB2.Service[];
  /** By service key, as the next field. */
  userData: Readonly<Record<string, ServiceUserData>>;
  /** Where each web service was reached, as it is stored: the list of web services itself is kept elsewhere. */
  addresses: Readonly<Record<string, StoredDocument>>;
  /** The latest version of the web service that there is to install. */
  latestVersion: KZWEB2.ServiceVersion | undefined;
};

/** The web services that the user has added: one live object for each, and what was decided about it. */
class ServiceStoreModel extends PersistedStoreModel<State> {
  constructor() {
    super(
      { services: [], userData: {}, addresses: {}, latestVersion: undefined },
      ServiceStoreModel.storageKey,
      ServiceActions.loadStorageData,
    );
    this.bindListeners({
      onLoadMigratedData: ServiceActions.loadMigratedData,
      onAddService: ServiceActions.addService,
      onSetUserData: ServiceActions.setUserData,
      onEnableService: ServiceActions.enableService,
      onDisableService: ServiceActions.disableService,
      onDeleteService: ServiceActions.deleteService,
      onKzFileInfoRetrieved: ServiceActions.kzFileInfoRetrieved,
    });
  }

  onLoadMigratedData({ services, updateVersion }: MigratedServices) {
    const added = services.map(createService);
    const latestVersion = new KZWEB2.ServiceVersion();
    this.setState({
      services: added.map(({ service }) => service),
      userData: Object.fromEntries(added.map(({ userData }) => [userData.slug, userData])),
      ...(updateVersion && latestVersion.populateFromString(updateVersion) && { latestVersion }),
    });
  }

  onAddService({ service, userData }: AddedService) {
    this.setState({
      services: [...this.state.services, service],
      userData: { ...this.state.userData, [getServiceKey(service)]: userData },
    });
  }

  onSetUserData({ service, userData }: ChangedService) {
    const known = this.state.userData[getServiceKey(service)];
    if (!known) return this.preventChange();
    const changed = { ...known, ...userData };
    service.name = changed.name;
    service.setUrl(changed.enteredUrl);
    this.#keepUserData(service, changed);
  }

  onEnableService(service: KZWEB2.Service) {
    this.#setEnabled(service, true);
  }

  onDisableService(service: KZWEB2.Service) {
    this.#setEnabled(service, false);
  }

  onDeleteService(service: KZWEB2.Service) {
    const key = getServiceKey(service);
    this.setState({
      services: this.state.services.filter((other) => getServiceKey(other) !== key),
      userData: withoutPrefix(this.state.userData, key),
      addresses: withoutPrefix(this.state.addresses, key),
    });
  }

  onKzFileInfoRetrieved(latestVersion: KZWEB2.ServiceVersion) {
    this.setState({ latestVersion });
  }

  onLoadStorageData(document: StoredDocument) {
    const services = documentsIn(document, 'services');
    this.setState({ addresses: Object.fromEntries(services.map((entry) => [textIn(entry, 'slug'), entry])) });
  }

  #setEnabled(service: KZWEB2.Service, enabled: boolean) {
    const known = this.state.userData[getServiceKey(service)];
    if (!known) return this.preventChange();
    this.#keepUserData(service, { ...known, enabled });
  }

  #keepUserData(service: KZWEB2.Service, userData: ServiceUserData) {
    this.setState({ userData: { ...this.state.userData, [getServiceKey(service)]: userData } });
  }

  static readonly storageKey = 'services';

  static toStorageData(): { services: StoredDocument[] } {
    const { services, addresses } = ServiceStore.getState();
    return { services: services.map(({ slug }) => ({ ...addresses[slug], slug })) };
  }

  /** Only documents of earlier versions hold log-ins. */
  static toExportData(includeCredentials = false): { services: StoredDocument[] } {
    const { services } = ServiceStore.toStorageData();
    if (includeCredentials) return { services };
    return { services: services.map(({ auth, defaultCredentials, ...service }) => service) };
  }

  static getServices(): readonly KZWEB2.Service[] {
    return ServiceStore.getState().services;
  }

  static getEnabledServices(): readonly KZWEB2.Service[] {
    return ServiceStore.getServices().filter((service) => ServiceStore.getUserData(service)?.enabled);
  }

  static getService(slug: string): KZWEB2.Service | undefined {
    return ServiceStore.getServices().find((service) => service.slug === slug);
  }

  static getUserData(service: KZWEB2.Service): ServiceUserData | undefined {
    return ServiceStore.getState().userData[getServiceKey(service)];
  }

  static getUsageStats(serviceKey: string): UsageStat[] {
    const addresses = documentIn(ServiceStore.getState().addresses[serviceKey] ?? {}, 'addresses');
    return [
      { name: 'Version', value: '' }, // not asked for yet
      { name: 'RelayEnabled', value: Boolean(addresses.relay) },
      { name: 'DomainSpecified', value: Boolean(addresses.external) },
    ];
  }
}

const ServiceStore = appFlux.createStore(ServiceStoreModel, 'ServiceStore');
export default ServiceStore;
