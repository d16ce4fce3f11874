import { isEqual, omit, union } from 'es-toolkit';
import * as KZWEB2 from '../../api-v2';
import { findNewIds, getRecorders, type ListedRecorder } from '../../api-v2/server/listedRecorders';
import { isProven } from '../actions/proofs';
import ServiceActions, {
  type AddedService,
  type ChangedService,
  type DirectRequest,
  type FailedSearch,
  type FetchedAddresses,
  type FetchedFCMCapability,
  type FetchedServers,
  type KnownVersion,
  type NamedService,
  type RenumberedServers,
  type SelectedAddress,
} from '../actions/ServiceActions';
import { appFlux } from '../libs/appFlux';
import { isApiMethodSupported } from '../libs/connection/ApiSupportVersions';
import { isEnteredAddress, schemeOf } from '../libs/connection/enteredAddress';
import type { Place, SearchFailure, SoughtService } from '../libs/connection/findWebService';
import { getWaysIn, type Identity, judgeRecorders } from '../libs/connection/identity';
import { NetworkUtils } from '../libs/connection/NetworkUtils';
import { serviceRequiresAuth } from '../libs/connection/OvraUtils';
import { isBrowser } from '../libs/device/device';
import { AddressType } from '../types/AddressType';
import type { MigratedServices } from '../types/MigratedService';
import type { ServiceAddress } from '../types/ServiceAddress';
import type { ServiceUserData } from '../types/ServiceUserData';
import { isStoredDocument, type StoredDocument } from '../types/StoredDocument';
import { getServiceKey, withoutOwners } from '../types/StoreUtils';
import type { UsageStat } from '../types/UsageStat';
import { PersistedStoreModel } from './PersistedStoreModel';
import { isSameAddress, keepSecure, listAddresses, listPlaces } from './service/addressLists';
import { createService } from './service/createService';
import type { DetailsByService, ServiceDetails, ServiceUpdate } from './service/ServiceDetails';
import { restoreAddresses, toStoredService } from './service/storedAddresses';

type State = {
  services: readonly KZWEB2.Service[];
  /** By service key, as the next field. */
  userData: Readonly<Record<string, ServiceUserData>>;
  /** Also for web services that the settings have yet to hand over. */
  details: DetailsByService;
  /** The latest version of the web service that there is to install. */
  latestVersion: KZWEB2.ServiceVersion | undefined;
};

/** The web services that the user has added: one live object for each, what was decided and what was found out. */
class ServiceStoreModel extends PersistedStoreModel<State> {
  constructor() {
    super(
      { services: [], userData: {}, details: {}, latestVersion: undefined },
      ServiceStoreModel.storageKey,
      ServiceActions.loadStorageData,
    );
    this.bindListeners({
      onLoadMigratedData: ServiceActions.loadMigratedData,
      onAddService: ServiceActions.addService,
      onSetUserData: ServiceActions.setUserData,
      onSetName: ServiceActions.setName,
      onEnableService: ServiceActions.enableService,
      onDisableService: ServiceActions.disableService,
      onDeleteService: ServiceActions.deleteService,
    });
    this.bindListeners({
      onAddressSelected: ServiceActions.performAddressSelectionSuccess,
      onAddressSelectionFailed: ServiceActions.performAddressSelectionError,
      onFetchServersSuccess: ServiceActions.fetchServersSuccess,
      onRenumberServers: ServiceActions.renumberServers,
      onFetchAddressesSuccess: ServiceActions.fetchAddressesSuccess,
      onSetVersion: ServiceActions.setVersion,
      onExternalAuthLogin: ServiceActions.performExternalAuthLoginSuccess,
      onExternalAuthLogout: ServiceActions.performExternalAuthLogout,
      onFetchResourceKeySuccess: ServiceActions.fetchResourceKeySuccess,
      onFetchFCMCapabilitySuccess: ServiceActions.fetchFCMCapabilitySuccess,
      onKzFileInfoRetrieved: ServiceActions.kzFileInfoRetrieved,
      onDetermineCanUpdateDirectRequest: ServiceActions.determineCanUpdateDirectRequest,
      onCanUpdateDirectRequestDetermined: ServiceActions.canUpdateDirectRequestDetermined,
    });
  }

  /** A web service that is held already keeps its object, and the address in use unless the user has changed it. */
  onLoadMigratedData({ services, updateVersion }: MigratedServices) {
    const loaded = services.map(createService).map(({ service, userData }) => {
      const held = ServiceStore.getService(service.slug);
      if (!held) return { service, userData };
      if (ServiceStore.getUserData(held)?.enteredUrl !== userData.enteredUrl) this.#enterAnew(held, userData);
      held.name = userData.name;
      return { service: held, userData };
    });
    const latestVersion = new KZWEB2.ServiceVersion();
    this.setState({
      services: loaded.map(({ service }) => service),
      userData: Object.fromEntries(loaded.map(({ userData }) => [userData.slug, userData])),
      ...(updateVersion && latestVersion.populateFromString(updateVersion) && { latestVersion }),
    });
  }

  onAddService({ service, userData }: AddedService) {
    const key = getServiceKey(service);
    this.setState({
      services: [...this.state.services.filter(({ slug }) => slug !== key), service],
      userData: { ...this.state.userData, [key]: userData },
    });
    if (!userData.unknownProtocol) this.#keepEnteredAddress(service);
  }

  onSetUserData({ service, userData }: ChangedService) {
    const known = ServiceStore.getUserData(service);
    if (!known) return this.preventChange();
    const changed = { ...known, ...userData };
    service.name = changed.name;
    if (userData.enteredUrl === undefined) this.#forgetLogin(service);
    else this.#enterAnew(service, changed);
    this.#decide(service, changed);
  }

  onSetName({ service, name }: NamedService) {
    service.name = name;
    this.#decide(service, { name });
  }

  onEnableService(service: KZWEB2.Service) {
    this.#decide(service, { enabled: true });
  }

  onDisableService(service: KZWEB2.Service) {
    this.#decide(service, { enabled: false });
  }

  onDeleteService(service: KZWEB2.Service) {
    const key = getServiceKey(service);
    this.setState({
      services: this.state.services.filter(({ slug }) => slug !== key),
      userData: withoutOwners(this.state.userData, key),
      details: withoutOwners(this.state.details, key),
    });
  }

  onAddressSelected({ service, address, type, recorders = [], doubtful }: SelectedAddress) {
    service.setUrl(address);
    this.#decide(service, { unknownProtocol: false });
    const isSecure = schemeOf(address) === 'https' && type !== AddressType.relay; // that one always is
    const hidesRecorders = doubtful !== undefined && recorders.length === 0; // until a log-in, from now on
    this.#learn(service, {
      lastAddress: NetworkUtils.serviceToNetworkAddress(service),
      addressType: type,
      searchFailure: undefined,
      ...(hidesRecorders ? { recorders } : withRecorders(service, recorders)),
      ...(isSecure && { secureAddresses: union(detailsOf(service).secureAddresses ?? [], [address]) }),
    });
    if (isEnteredAddress(address, ServiceStore.getEnteredUrl(service))) this.#keepEnteredAddress(service);
  }

  onAddressSelectionFailed({ service, reason }: FailedSearch) {
    this.#learn(service, { searchFailure: reason });
  }

  /**
   * What is listed only after a log-in can't tell whom to log in to. A site may exchange one recorder after the other while nobody
   * looks for it: so a list from which the web service is known counts as well.
   */
  onFetchServersSuccess({ service, servers }: FetchedServers) {
    const listed = getRecorders(servers);
    const isOwn =
      !detailsOf(service).recorders ||
      isProven(service) ||
      judgeRecorders(identityOf(service), listed) === 'right';
    if (isOwn && !serviceRequiresAuth(service)) this.#hear(service, withRecorders(service, listed));
    else this.preventChange();
  }

  onRenumberServers({ service, ids }: RenumberedServers) {
    const { recorders, formerRecorders } = detailsOf(service);
    const renumber = (known?: readonly ListedRecorder[]) =>
      known?.map((each) => ({ ...each, id: ids.get(each.id) ?? each.id }));
    this.#learn(service, { recorders: renumber(recorders), formerRecorders: renumber(formerRecorders) });
  }

  /** Nobody has noticed before that the user has entered the address of the relay. */
  onFetchAddressesSuccess({ service, addresses }: FetchedAddresses) {
    const { relay } = addresses;
    const isRelay = relay !== null && service.url().includes(relay.hostname);
    const known = detailsOf(service);
    if (known.addresses && !isProven(service)) return this.preventChange();
    this.#hear(service, {
      addresses: schemeOf(service.url()) === 'https' ? addresses : keepSecure(addresses, known),
      ...(isRelay && { addressType: AddressType.relay }),
    });
  }

  onSetVersion({ service, currentVersion, latestVersion }: KnownVersion) {
    const update = {
      ...ServiceStore.getUpdateInfo(service),
      version: this.state.latestVersion ?? latestVersion,
    };
    this.#hear(service, { version: currentVersion, update });
    // The client library would ask by itself, and without an answer send no log-in along.
    service.setVersion(currentVersion, latestVersion);
  }

  onExternalAuthLogin(service: KZWEB2.Service) {
    this.#learn(service, { auth: { loggedIn: true } });
  }

  onExternalAuthLogout(service: KZWEB2.Service) {
    this.#learn(service, { auth: { loggedIn: false } });
  }

  onFetchResourceKeySuccess(service: KZWEB2.Service) {
    this.#learn(service, { resourceKeyTime: Date.now() });
  }

  onFetchFCMCapabilitySuccess({ service, capable }: FetchedFCMCapability) {
    this.#hear(service, { fcmCapability: capable });
  }

  /** What a web service has said about itself counts for more. */
  onKzFileInfoRetrieved(latestVersion: KZWEB2.ServiceVersion) {
    this.setState({ latestVersion });
    for (const service of this.state.services) {
      const update = ServiceStore.getUpdateInfo(service);
      this.#learn(service, { update: { ...update, version: update?.version ?? latestVersion } });
    }
  }

  onDetermineCanUpdateDirectRequest(service: KZWEB2.Service) {
    const { version } = ServiceStore.getUpdateInfo(service) ?? {};
    this.#learn(service, { update: { version } });
  }

  onCanUpdateDirectRequestDetermined({ service, canDirectRequest }: DirectRequest) {
    this.#learn(service, { update: { ...ServiceStore.getUpdateInfo(service), canDirectRequest } });
  }

  /** Announces nothing: written again before the settings hand over the web services, the document would be empty. */
  onLoadStorageData(document: StoredDocument) {
    this.setState({ details: restoreAddresses(this.state.details, document) });
    this.changeSilently();
  }

  override onApplyRestoreData(backup: StoredDocument) {
    const own = backup[ServiceStoreModel.storageKey];
    if (!isStoredDocument(own)) return this.preventChange();
    this.setState({ details: restoreAddresses(this.state.details, own) });
  }

  #decide(service: KZWEB2.Service, decision: Partial<ServiceUserData>) {
    const key = getServiceKey(service);
    const known = this.state.userData[key];
    if (!known) return this.preventChange();
    this.setState({ userData: { ...this.state.userData, [key]: { ...known, ...decision } } });
  }

  /** What a web service says of itself with each new connection is seldom news. */
  #hear(service: KZWEB2.Service, told: ServiceDetails) {
    const known = detailsOf(service);
    if (isEqual({ ...known, ...told }, known)) this.preventChange();
    else this.#learn(service, told);
  }

  #learn(service: KZWEB2.Service, news: ServiceDetails) {
    const key = getServiceKey(service);
    const details = { ...this.state.details[key], ...news };
    this.setState({ details: { ...this.state.details, [key]: details } });
  }

  /** Goes back to the address that the user has entered. What was found out with the old settings counts no longer. */
  #enterAnew(service: KZWEB2.Service, { enteredUrl, unknownProtocol }: ServiceUserData) {
    const before = ServiceStore.getEnteredUrl(service);
    const isElsewhere = !isSameAddress(addressOf(before), addressOf(enteredUrl));
    if (isElsewhere) service.changeHost(enteredUrl);
    else service.setUrl(enteredUrl);

    // What is known of addresses may belong to another web service. The same recorders may lie behind it, under other ids.
    const { fcmCapability, formerRecorders, recorders = formerRecorders } = detailsOf(service);
    const kept: ServiceDetails = { fcmCapability, formerRecorders: recorders };
    this.setState({ details: { ...this.state.details, [getServiceKey(service)]: kept } });
    if (!unknownProtocol) this.#keepEnteredAddress(service);
  }

  /** It is still the same web service, and the new password may go to no other. */
  #forgetLogin(service: KZWEB2.Service) {
    const { auth, resourceKeyTime, version, update, addressType, ...kept } = detailsOf(service);
    this.setState({ details: { ...this.state.details, [getServiceKey(service)]: kept } });
  }

  #keepEnteredAddress(service: KZWEB2.Service) {
    this.#learn(service, { originalAddress: NetworkUtils.serviceToNetworkAddress(service) });
  }

  static readonly storageKey = 'services';

  /** What was learnt about addresses. The web services themselves are kept with the settings. */
  static toStorageData(): { services: StoredDocument[] } {
    const { services, details } = ServiceStore.getState();
    return { services: services.map(({ slug }) => toStoredService(slug, details[slug] ?? {})) };
  }

  /** The same with and without credentials: there are none in it. */
  static toExportData(_includeCredentials = false): { services: StoredDocument[] } {
    return ServiceStore.toStorageData();
  }

  static getServices(): readonly KZWEB2.Service[] {
    return ServiceStore.getState().services;
  }

  static getEnabledServices(): readonly KZWEB2.Service[] {
    return ServiceStore.getServices().filter(ServiceStore.isEnabled);
  }

  static isEnabled(service: KZWEB2.Service): boolean {
    return ServiceStore.getUserData(service)?.enabled === true;
  }

  static getService(key: string): KZWEB2.Service | undefined {
    return ServiceStore.getServices().find((service) => getServiceKey(service) === key);
  }

  static getUserData(service: KZWEB2.Service): ServiceUserData | undefined {
    return ServiceStore.getState().userData[getServiceKey(service)];
  }

  /** The address as the user typed it. Nothing that is found out changes it. */
  static getEnteredUrl(service: KZWEB2.Service): string {
    return ServiceStore.getUserData(service)?.enteredUrl ?? '';
  }

  static getVersion(service: KZWEB2.Service): KZWEB2.ServiceVersion | undefined {
    return detailsOf(service).version;
  }

  static getUpdateInfo(service: KZWEB2.Service): ServiceUpdate | undefined {
    return detailsOf(service).update;
  }

  /** The version that there is to install of a web service, given by its key. */
  static getLatestVersion(key: string): KZWEB2.ServiceVersion | undefined {
    const service = ServiceStore.getService(key);
    return service && ServiceStore.getUpdateInfo(service)?.version;
  }

  static getAddressType(service: KZWEB2.Service): AddressType | undefined {
    return detailsOf(service).addressType;
  }

  static getAddresses(service: KZWEB2.Service): KZWEB2.ServiceAddresses | undefined {
    return detailsOf(service).addresses;
  }

  static getOriginalAddress(service: KZWEB2.Service): ServiceAddress | undefined {
    return detailsOf(service).originalAddress;
  }

  static getLastAddress(service: KZWEB2.Service): ServiceAddress | undefined {
    return detailsOf(service).lastAddress;
  }

  /** The state of the log-in to the web service itself. */
  static getAuthState(service: KZWEB2.Service): { loggedIn: boolean } | undefined {
    return detailsOf(service).auth;
  }

  static getResourceKeyTime(service: KZWEB2.Service): number | undefined {
    return detailsOf(service).resourceKeyTime;
  }

  /** Which web services deliver push notifications, by service key, as far as known. */
  static getFCMCapability(): Record<string, boolean> {
    const entries = Object.entries(ServiceStore.getState().details);
    return Object.fromEntries(
      entries.flatMap(([key, details]) => {
        const isCapable = getFCMCapability(details);
        return isCapable === undefined ? [] : [[key, isCapable]];
      }),
    );
  }

  static getServiceFCMCapability(service: KZWEB2.Service): boolean {
    return getFCMCapability(detailsOf(service)) ?? false;
  }

  /** All that helps to find a web service. A desktop browser stays at the address that its page has come from. */
  static getSoughtService(service: KZWEB2.Service): SoughtService {
    const details = detailsOf(service);
    const enteredUrl = ServiceStore.getEnteredUrl(service);
    if (isBrowser()) return listPlaces(omit(details, ['addresses']), enteredUrl); // whoever answers there has sent the page
    const known = identityOf(service);
    const isKnown = Object.values(known).some(({ length }) => length > 0);
    return { ...listPlaces(details, enteredUrl), ...(isKnown && { known }) };
  }

  /** The recorders that a web service lists under other ids than before: the new ones by the old ones. */
  static findRenumbered(
    service: KZWEB2.Service,
    listed: readonly ListedRecorder[],
  ): ReadonlyMap<string, string> {
    return findNewIds(ServiceStore.getKnownRecorders(service), listed);
  }

  /** The recorders of a web service, also while it doesn't list them. Of one that wants a log-in for that, none may be known. */
  static getKnownRecorders(service: KZWEB2.Service): readonly ListedRecorder[] {
    const { formerRecorders = [], recorders = formerRecorders } = detailsOf(service);
    return recorders;
  }

  /** The addresses that are known of a web service, the best first. */
  static getAddressList(service: KZWEB2.Service): Place {
    return listAddresses(detailsOf(service), ServiceStore.getEnteredUrl(service));
  }

  /** Why a web service wasn't found the last time. */
  static getSearchFailure(service: KZWEB2.Service): SearchFailure | undefined {
    return detailsOf(service).searchFailure;
  }

  /** Whether a web service can do what `ApiSupportVersions` names. Yes, unless it is known to be too old. */
  static apiMethodSupported(service: KZWEB2.Service, name: string): boolean {
    return isApiMethodSupported(ServiceStore.getVersion(service), name);
  }

  static apiMethodSupportedAny(name: string): boolean {
    return ServiceStore.getServices().some((service) => ServiceStore.apiMethodSupported(service, name));
  }

  static getUsageStats(serviceKey: string): UsageStat[] {
    const { version, addresses } = ServiceStore.getState().details[serviceKey] ?? {};
    return [
      { name: 'Version', value: version?.toString() ?? '' },
      { name: 'RelayEnabled', value: Boolean(addresses?.relay) },
      { name: 'DomainSpecified', value: Boolean(addresses?.external) },
    ];
  }
}

const ServiceStore = appFlux.createStore(ServiceStoreModel, 'ServiceStore');
export default ServiceStore;

const addressOf = (enteredUrl: string) =>
  NetworkUtils.serviceToNetworkAddress(new KZWEB2.Service(enteredUrl));

const detailsOf = (service: KZWEB2.Service): ServiceDetails =>
  ServiceStore.getState().details[getServiceKey(service)] ?? {};

function identityOf(service: KZWEB2.Service): Identity {
  const { recorders = [], secureAddresses = [], addresses, lastAddress } = detailsOf(service);
  const last = lastAddress ? [NetworkUtils.buildAddressString(lastAddress)] : []; // which may be the relay
  return {
    recorders,
    waysIn: getWaysIn(addresses),
    secureAddresses: union(secureAddresses, last).filter(
      (address) => schemeOf(address) === 'https' && !NetworkUtils.isPrivate(address),
    ),
  };
}

/**
 * What is known with a list of recorders. One that is missing there may only be off, unless another one has its place. Nothing is
 * learnt while what belongs to them is filed under other ids.
 */
function withRecorders(
  service: KZWEB2.Service,
  listed: readonly ListedRecorder[],
): Pick<ServiceDetails, 'recorders' | 'formerRecorders'> {
  if (listed.length === 0 || ServiceStore.findRenumbered(service, listed).size > 0) return {};
  const { formerRecorders = [], recorders } = detailsOf(service);
  const isSameSite = judgeRecorders({ recorders: formerRecorders, waysIn: [] }, listed) === 'right';
  const known = recorders ?? (isSameSite ? formerRecorders : []);
  const missing = known.filter(({ id, serial }) =>
    listed.every((each) => each.id !== id && each.serial !== serial),
  );
  return { recorders: [...listed, ...missing], formerRecorders: undefined };
}

/** Until a web service has said whether it delivers push notifications, its version tells. */
const getFCMCapability = ({ fcmCapability, version }: ServiceDetails): boolean | undefined =>
  fcmCapability ?? (version && isApiMethodSupported(version, 'KZWEB2.Service.getCapabilites'));
