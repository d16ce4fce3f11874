import type * as KZWEB2 from '../../api-v2';
import ServerActions from '../actions/ServerActions';
import ServiceActions, { type ChangedService, type FetchedServers } from '../actions/ServiceActions';
import { appFlux } from '../libs/appFlux';
import { DeviceUtils } from '../libs/DeviceUtils';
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
    super({ servers: [], userData: {} }, ServerStoreModel.storageKey, ServerActions.loadStorageData);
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

  static getServers(): readonly KZWEB2.Server[] {
    return ServerStore.getState().servers;
  }

  static getEnabledServers(): readonly KZWEB2.Server[] {
    return ServerStore.getServers().filter((server) => ServerStore.getUserData(server)?.enabled);
  }

  static getUserData(server: KZWEB2.Server): ServerUserData | undefined {
    return ServerStore.getState().userData[getServerKey(server)];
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
