import type * as KZWEB2 from '../../api-v2';
import ServerActions from '../actions/ServerActions';
import ServiceActions, { type ChangedService, type FetchedServers } from '../actions/ServiceActions';
import { appFlux } from '../libs/appFlux';
import { DeviceUtils } from '../libs/DeviceUtils';
import { type ListSortType, sortItems } from '../libs/SortUtils';
import { getServerKey, getServiceKey } from '../libs/StoreUtils';
import { withoutPrefix } from '../libs/withoutPrefix';
import { type ServerLoginType, ServerLoginTypes } from '../types/ServerLoginTypes';
import type { ServerUserData } from '../types/ServerUserData';
import { documentIn, documentsIn, flagIn, type StoredDocument, textIn } from '../types/StoredDocument';
import type { UsageStat } from '../types/UsageStat';
import { PersistedStoreModel } from './PersistedStoreModel';
import ServiceStore from './ServiceStore';

type State = {
  servers: readonly KZWEB2.Server[];
  /** By server key; also for recorders whose web service cannot be reached now. */
  userData: Readonly<Record<string, ServerUserData>>;
  /** By server key: the sessions that a log-in has opened. */
  loginInfo: Readonly<Record<string, LoginInfo>>;
  /** By service key: the hardware addresses of the recorders that are slower through the relay. */
  relayThrottled: Readonly<Record<string, readonly string[]>>;
  /** The keys of recorders whose session was found ended, once for each time. */
  invalidSessionServers: readonly string[];
  /** Whether the page of recorders was opened from the menu, and not from the settings. */
  isMenu: boolean;
};

export type LoginInfo = {
  /** When the session was last opened or kept open. */
  time: Date;
  type: ServerLoginType;
};

type StoredServer = {
  serverKey: string;
  enabled: boolean;
  loginType?: ServerLoginType;
  credentials?: { username: string; password: string };
};

const UNDECIDED: ServerUserData = {
  enabled: false,
  username: '',
  password: '',
  loginType: ServerLoginTypes.notSet,
};

/** The recorders behind the web services: one live object for each, and what the user decided about it. */
class ServerStoreModel extends PersistedStoreModel<State> {
  constructor() {
    super(
      {
        servers: [],
        userData: {},
        loginInfo: {},
        relayThrottled: {},
        invalidSessionServers: [],
        isMenu: false,
      },
      ServerStoreModel.storageKey,
      ServerActions.loadStorageData,
    );
    this.bindListeners({
      onFetchServersSuccess: ServiceActions.fetchServersSuccess,
      onEnableServer: ServerActions.enableServer,
      onDisableServer: ServerActions.disableServer,
      onSetServiceUserData: ServiceActions.setUserData,
      onDisableService: ServiceActions.disableService,
      onDeleteService: ServiceActions.deleteService,
    });
  }

  onFetchServersSuccess({ service, servers }: FetchedServers) {
    // A recorder that comes for the first time is in use at once when there is nothing to choose.
    const enabled = servers.length === 1 || ServiceStore.getUserData(service)?.enableAllServers === true;
    const atFirst = servers.map((server) => [getServerKey(server), { ...UNDECIDED, enabled }]);
    this.setState({
      servers: [...this.#serversOfOthers(service), ...servers],
      userData: { ...Object.fromEntries(atFirst), ...this.state.userData },
    });
  }

  onEnableServer(server: KZWEB2.Server) {
    this.#setEnabled(server, true);
  }

  onDisableServer(server: KZWEB2.Server) {
    this.#setEnabled(server, false);
  }

  /** The recorders come back with the next list. */
  onSetServiceUserData({ service }: ChangedService) {
    this.onDisableService(service);
  }

  onDisableService(service: KZWEB2.Service) {
    this.setState({ servers: this.#serversOfOthers(service) });
  }

  onDeleteService(service: KZWEB2.Service) {
    this.setState({
      servers: this.#serversOfOthers(service),
      userData: withoutPrefix(this.state.userData, getServiceKey(service)),
    });
  }

  onLoadStorageData(document: StoredDocument) {
    const servers = documentsIn(document, 'servers');
    if (servers.length === 0) return this.preventChange();
    this.setState({
      userData: Object.fromEntries(
        servers.map((stored) => [textIn(stored, 'serverKey'), readUserData(stored)]),
      ),
    });
  }

  #serversOfOthers(service: KZWEB2.Service) {
    const key = getServiceKey(service);
    return this.state.servers.filter((server) => getServiceKey(server.service) !== key);
  }

  #setEnabled(server: KZWEB2.Server, enabled: boolean) {
    const key = getServerKey(server);
    const known = this.state.userData[key] ?? UNDECIDED;
    this.setState({ userData: { ...this.state.userData, [key]: { ...known, enabled } } });
  }

  static readonly storageKey = 'servers';

  static toStorageData(): { servers: StoredServer[] } {
    const entries = Object.entries(ServerStore.getState().userData);
    return { servers: entries.map(([serverKey, userData]) => toStoredServer(serverKey, userData)) };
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
    return ServerStore.getServers().find((server) => getServerKey(server) === serverKey);
  }

  static getEnabledServers(): readonly KZWEB2.Server[] {
    return ServerStore.getServers().filter((server) => ServerStore.getUserData(server)?.enabled);
  }

  static getUserData(server: KZWEB2.Server): ServerUserData | undefined {
    const { userData } = ServerStore.getState();
    return userData[getServerKey(server)] ?? userData[getServerKey(server, true)];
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

  static getInvalidSessionServers(): readonly string[] {
    return ServerStore.getState().invalidSessionServers;
  }

  static isMenu(): boolean {
    return ServerStore.getState().isMenu;
  }

  /** Whether a web service may be needed: false only when the user has switched off every recorder of it. */
  static checkMinServerEnabled(slug?: string): boolean {
    const known = Object.entries(ServerStore.getState().userData).filter(([key]) =>
      key.startsWith(`${slug}/`),
    );
    return !slug || known.length === 0 || known.some(([, { enabled }]) => enabled);
  }

  static getUsageStats(server: KZWEB2.Server): UsageStat[] {
    const { enabled, loginType } = ServerStore.getUserData(server) ?? UNDECIDED;
    return [
      { name: 'Enabled', value: enabled },
      { name: 'LoginType', value: loginType },
      { name: 'Serial', value: server.detailInfo?.serialNo ?? '' },
    ];
  }
}

function readUserData(stored: StoredDocument): ServerUserData {
  const credentials = documentIn(stored, 'credentials');
  const loginType = Object.values(ServerLoginTypes).find((type) => type === stored.loginType);
  return {
    enabled: flagIn(stored, 'enabled'),
    username: textIn(credentials, 'username'),
    password: textIn(credentials, 'password'),
    loginType: loginType ?? ServerLoginTypes.notSet,
  };
}

/** A desktop browser is told nothing of log-ins: others may sit down at it. */
function toStoredServer(
  serverKey: string,
  { enabled, loginType, username, password }: ServerUserData,
): StoredServer {
  if (DeviceUtils.isBrowser()) return { serverKey, enabled };
  return {
    serverKey,
    enabled,
    ...(loginType !== ServerLoginTypes.notSet && { loginType }),
    ...(username && password && { credentials: { username, password } }),
  };
}

const ServerStore = appFlux.createStore(ServerStoreModel, 'ServerStore');
export default ServerStore;
