import { partition } from 'es-toolkit';
import type * as KZWEB2 from '../../api-v2';
import { getRecorders } from '../../api-v2/server/listedRecorders';
import ApplicationActions, { type ConnectionReset } from '../actions/ApplicationActions';
import ServerActions, { type ServerLogin, type ServerSettings } from '../actions/ServerActions';
import ServiceActions, {
  type ChangedService,
  type FetchedAddresses,
  type FetchedServers,
  type SelectedAddress,
} from '../actions/ServiceActions';
import { appFlux } from '../libs/appFlux';
import { memoiseLast } from '../libs/memoiseLast';
import { type ListSortType, sortItems } from '../libs/SortUtils';
import { NativeSourceDenylist } from '../libs/video/NativeSourceDenylist';
import { type ServerLoginType, ServerLoginTypes } from '../types/ServerLoginTypes';
import { createDefaultServerUserData, type ServerUserData } from '../types/ServerUserData';
import type { StoredDocument } from '../types/StoredDocument';
import { getServerKey, getServiceKey, isServerKeyForService, withoutOwners } from '../types/StoreUtils';
import type { UsageStat } from '../types/UsageStat';
import { PersistedStoreModel } from './PersistedStoreModel';
import ServiceStore from './ServiceStore';
import { changeEntry, type Entries, findEntry } from './server/entries';
import { chooseOwnLogin, decideOnServers, followSettings } from './server/firstSight';
import { keepLogins } from './server/keepLogins';
import { readStoredServers, type StoredServer, toStoredServers } from './server/storedServers';

export type LoginInfo = {
  /** When the session was last opened or kept open. */
  time: Date;
  type: ServerLoginType;
};

type State = {
  servers: readonly KZWEB2.Server[];
  /** Also for recorders whose web service is not in use, or cannot be reached now. */
  userData: Entries;
  /** By server key: the sessions that a log-in has opened. */
  loginInfo: Readonly<Record<string, LoginInfo>>;
  /** By service key: the hardware addresses of the recorders that are slower through the relay. */
  relayThrottled: Readonly<Record<string, readonly string[]>>;
  /** Whether the page of recorders was opened from the menu, and not from the settings. */
  isMenu: boolean;
};

const initialState: State = {
  servers: [],
  userData: {},
  loginInfo: {},
  relayThrottled: {},
  isMenu: false,
};

/** The recorders behind the web services: one live object for each, and what the user decided about it. */
class ServerStoreModel extends PersistedStoreModel<State> {
  constructor() {
    super(initialState, ServerStoreModel.storageKey, ServerActions.loadStorageData);
    this.bindListeners({
      onEnableServer: ServerActions.enableServer,
      onDisableServer: ServerActions.disableServer,
      onDropServer: ServerActions.dropServer,
      onUpdateServerSettings: ServerActions.updateServerSettings,
      onPerformLogin: ServerActions.performLogin,
      onPerformLoginSuccess: ServerActions.performLoginSuccess,
      onPerformLogout: ServerActions.performLogout,
      onPerformKeepAliveSuccess: ServerActions.performKeepAliveSuccess,
      onSetIsMenuButton: ServerActions.setIsMenuButton,
      onAddressSelected: ServiceActions.performAddressSelectionSuccess,
      onFetchServersSuccess: ServiceActions.fetchServersSuccess,
      onFetchAddressesSuccess: ServiceActions.fetchAddressesSuccess,
      onSetServiceUserData: ServiceActions.setUserData,
      onDisableService: ServiceActions.disableService,
      onDeleteService: ServiceActions.deleteService,
      onResetConnection: ApplicationActions.resetConnection,
    });
    this.bindListeners({ onDisableServer: ServerActions.disconnectServer });
  }

  onEnableServer(server: KZWEB2.Server) {
    this.#changeUserData(server, (entry) => ({ ...entry, enabled: true }));
  }

  onDisableServer(server: KZWEB2.Server) {
    NativeSourceDenylist.clean(server);
    this.#changeUserData(server, (entry) => ({ ...entry, enabled: false }));
  }

  /** Its session ends with `performLogout`, once nobody works under it any more. */
  onDropServer(server: KZWEB2.Server) {
    this.setState({ servers: this.state.servers.filter((other) => other !== server) });
  }

  onUpdateServerSettings({ server, ...login }: ServerSettings) {
    const settings = ServiceStore.getUserData(server.service);
    this.#changeUserData(server, (entry) => chooseOwnLogin(entry, login, settings));
  }

  onPerformLogin({ server, loginType }: ServerLogin) {
    if (loginType === ServerLoginTypes.none) return this.preventChange();
    this.#forgetLoginInfo(server);
  }

  onPerformLoginSuccess({ server, loginType: type }: ServerLogin) {
    if (type === ServerLoginTypes.none) return this.preventChange();
    this.#keepLoginInfo(server, { time: new Date(), type });
  }

  /** Without waiting for the web service: whatever it answers, the session is not used any more. */
  onPerformLogout({ server }: ServerLogin) {
    server.forgetLogin();
    this.#forgetLoginInfo(server);
  }

  /** The answer may come after the log-out, which it must not undo. */
  onPerformKeepAliveSuccess(server: KZWEB2.Server) {
    const known = this.state.loginInfo[getServerKey(server)];
    if (!known) return this.preventChange();
    this.#keepLoginInfo(server, { ...known, time: new Date() });
  }

  onSetIsMenuButton(isMenu: boolean) {
    this.setState({ isMenu });
  }

  onAddressSelected({ service, ...told }: SelectedAddress) {
    const hasDefaultLogin = ServiceStore.getUserData(service)?.useDefaultCredentials === true;
    this.setState({ userData: keepLogins(this.state.userData, service, told, hasDefaultLogin) });
  }

  /** A recorder that is listed already stays the object that it is, with its session. One that isn't listed any more goes. */
  onFetchServersSuccess({ service, servers }: FetchedServers) {
    const recorders = getRecorders(servers);
    if (ServiceStore.findRenumbered(service, recorders).size > 0) return this.preventChange(); // it comes again
    const settings = ServiceStore.getUserData(service);
    const hasDefaultLogin = settings?.useDefaultCredentials === true;
    const entries = keepLogins(this.state.userData, service, { recorders }, hasDefaultLogin);
    const held = new Map(this.state.servers.map((server) => [getServerKey(server), server]));
    for (const server of servers) held.get(getServerKey(server))?.renew(server);
    const listed = new Set(servers.map((server) => getServerKey(server)));
    for (const [key, server] of held)
      if (isServerKeyForService(key, service) && !listed.has(key)) ServerActions.dropServer.defer(server);
    this.setState({
      servers: [...this.state.servers, ...servers.filter((server) => !held.has(getServerKey(server)))],
      userData: decideOnServers(entries, service, servers, settings),
    });
  }

  onFetchAddressesSuccess({ service, throttled }: FetchedAddresses) {
    this.setState({ relayThrottled: { ...this.state.relayThrottled, [getServiceKey(service)]: throttled } });
  }

  /** The recorders come back with the next list. What the user has switched off stays so after any other change. */
  onSetServiceUserData({ service, userData: { enableAllServers = false, authUsername } }: ChangedService) {
    this.waitFor(ServiceStore);
    const settings = ServiceStore.getUserData(service);
    const entries = Object.entries(this.state.userData).map(([key, entry]) => {
      if (!settings || !isServerKeyForService(key, service)) return [key, entry];
      const followed = followSettings(entry, { ...settings, enableAllServers });
      // Another user of the web service may see fewer recorders, and misses none of those.
      return [key, authUsername === undefined ? followed : { ...followed, listedName: '' }];
    });
    this.setState({ userData: Object.fromEntries(entries) });
    this.#removeServers([service]);
  }

  onDisableService(service: KZWEB2.Service) {
    this.#removeServers([service]);
  }

  onDeleteService(service: KZWEB2.Service) {
    const key = getServiceKey(service);
    this.setState({
      userData: withoutOwners(this.state.userData, key),
      relayThrottled: withoutOwners(this.state.relayThrottled, key),
    });
    this.#removeServers([service]);
  }

  onResetConnection({ enabledServices }: ConnectionReset) {
    if (!enabledServices) return this.preventChange();
    this.#removeServers(enabledServices);
  }

  onLoadStorageData(document: StoredDocument) {
    const userData = readStoredServers(document);
    if (Object.keys(userData).length === 0) return this.preventChange();
    this.setState({ userData });
  }

  /** Also a log-in that is under way opens no session after this. */
  override onResetAllData() {
    for (const server of this.state.servers) server.forgetLogin();
    super.onResetAllData();
  }

  #changeUserData(server: KZWEB2.Server, change: (entry: ServerUserData) => ServerUserData) {
    this.setState({ userData: changeEntry(this.state.userData, server, change) });
  }

  #removeServers(services: readonly KZWEB2.Service[]) {
    const keys = services.map(getServiceKey);
    const [removed, servers] = partition(this.state.servers, ({ service }) =>
      keys.includes(getServiceKey(service)),
    );
    for (const server of removed) server.forgetLogin();
    this.setState({ servers, loginInfo: withoutOwners(this.state.loginInfo, ...keys) });
  }

  #keepLoginInfo(server: KZWEB2.Server, info: LoginInfo) {
    this.setState({ loginInfo: { ...this.state.loginInfo, [getServerKey(server)]: info } });
  }

  #forgetLoginInfo(server: KZWEB2.Server) {
    this.setState({ loginInfo: withoutOwners(this.state.loginInfo, getServerKey(server)) });
  }

  static readonly storageKey = 'servers';

  static toStorageData(): { servers: StoredServer[] } {
    return { servers: toStoredServers(ServerStore.getState().userData) };
  }

  static toExportData(includeCredentials = false): { servers: StoredServer[] } {
    const { servers } = ServerStore.toStorageData();
    if (includeCredentials) return { servers };
    return { servers: servers.map(({ credentials, ...server }) => server) };
  }

  /** Sorted by name; recorders of one name by that of their web service. */
  static getServers(sortType?: ListSortType): readonly KZWEB2.Server[] {
    return sortItems([...ServerStore.getState().servers], ['name', 'service.name', 'id'], sortType);
  }

  static getServersForService(service: KZWEB2.Service): readonly KZWEB2.Server[] {
    const key = getServiceKey(service);
    return ServerStore.getServers().filter((server) => getServiceKey(server.service) === key);
  }

  static getServerById(service: KZWEB2.Service, sessionId: string): KZWEB2.Server | undefined {
    return ServerStore.getServersForService(service).find((server) => server.sessionId === sessionId);
  }

  static getServerByKey(serverKey: string): KZWEB2.Server | undefined {
    return getByKey(ServerStore.getState().servers).get(serverKey);
  }

  static getEnabledServers(): readonly KZWEB2.Server[] {
    return ServerStore.getServers().filter(ServerStore.isEnabled);
  }

  /** The keys of those that the user has in use, listed or not. */
  static getEnabledKeys(): readonly string[] {
    return Object.entries(ServerStore.getState().userData).flatMap(([key, { enabled }]) =>
      enabled ? [key] : [],
    );
  }

  /** Whether the user has any recorder of a web service in use, listed or not. */
  static hasEnabledServer(service: KZWEB2.Service): boolean {
    return ServerStore.getEnabledKeys().some((key) => isServerKeyForService(key, service));
  }

  static isEnabled(server: KZWEB2.Server): boolean {
    return ServerStore.getUserData(server)?.enabled === true;
  }

  /** By its key, since it needn't be listed. One about which nothing is decided may be in use yet. */
  static isSwitchedOff(serverKey: string): boolean {
    return ServerStore.getState().userData[serverKey]?.enabled === false;
  }

  static getUserData(server: KZWEB2.Server): ServerUserData | undefined {
    return findEntry(ServerStore.getState().userData, server);
  }

  /** The serial numbers of the recorders of a web service, by key, as they were listed last. */
  static getListedSerials(service: KZWEB2.Service): ReadonlyMap<string, string> {
    const entries = Object.entries(ServerStore.getState().userData);
    return new Map(
      entries.flatMap(([key, { listedSerial }]) =>
        listedSerial && isServerKeyForService(key, service) ? [[key, listedSerial]] : [],
      ),
    );
  }

  /** There is some while a session is open that a log-in has opened. */
  static getLoginInfo(server: KZWEB2.Server): LoginInfo | undefined {
    return ServerStore.getState().loginInfo[getServerKey(server)];
  }

  /** Whether the recorder is slower while its web service is reached through the relay. */
  static isRelayThrottled({ service, macAddress }: KZWEB2.Server): boolean {
    const throttled = ServerStore.getState().relayThrottled[getServiceKey(service)] ?? [];
    return macAddress !== undefined && throttled.includes(macAddress);
  }

  static isMenu(): boolean {
    return ServerStore.getState().isMenu;
  }

  /** Whether a web service may be needed: false only when the user has switched off every recorder of it. */
  static checkMinServerEnabled(slug?: string): boolean {
    if (!slug) return true;
    const entries = Object.entries(ServerStore.getState().userData);
    const known = entries.filter(([key]) => isServerKeyForService(key, { slug }));
    return known.length === 0 || known.some(([, { enabled }]) => enabled);
  }

  static getUsageStats(server: KZWEB2.Server): UsageStat[] {
    const { enabled, loginType } = ServerStore.getUserData(server) ?? createDefaultServerUserData();
    return [
      { name: 'Enabled', value: enabled },
      { name: 'LoginType', value: loginType },
      { name: 'Serial', value: server.detailInfo?.serialNo ?? '' },
    ];
  }
}

const ServerStore = appFlux.createStore(ServerStoreModel, 'ServerStore');
export default ServerStore;

const getByKey = memoiseLast(
  (servers: readonly KZWEB2.Server[]) => new Map(servers.map((server) => [getServerKey(server), server])),
);
