import { intersection } from 'es-toolkit';
import type * as KZWEB2 from '../../api-v2';
import ApplicationActions, { type ConnectionReset } from '../actions/ApplicationActions';
import ArchiveActions, { type FetchedArchiveTargets } from '../actions/ArchiveActions';
import PermissionsActions from '../actions/PermissionsActions';
import ServerActions, { type ServerLogin } from '../actions/ServerActions';
import ServiceActions, { type ChangedService, type FetchedServers } from '../actions/ServiceActions';
import { appFlux } from '../libs/appFlux';
import { isInCloud } from '../types/ArchiveTarget';
import { flagsOf, type PermissionFlag } from '../types/Permission';
import { Permissions } from '../types/Permissions';
import { ServerPermissions } from '../types/ServerPermissions';
import { documentIn, documentsIn, type StoredDocument, textIn } from '../types/StoredDocument';
import { getServerKey, getServiceKey, withoutOwners } from '../types/StoreUtils';
import { whenUserLeaves, withoutUnlisted } from './owners';
import { PersistedStoreModel } from './PersistedStoreModel';
import ServerStore from './ServerStore';
import { withoutPersonal, withPersonal } from './server/personal';

type PermissionsByServer = Readonly<Record<string, ServerPermissions>>;

type State = {
  /** What any recorder allows, or its archive. */
  appPermissions: Permissions;
  /**
   * By server key: what each recorder has allowed with the last log-in. It holds until a log-out, or the next log-in: whoever
   * is talking when one request gets lost must be able to go on.
   */
  serverPermissions: PermissionsByServer;
  /** What may be searched while the recorder itself is out of reach, since the cloud has it, too. */
  archivePermissions: PermissionsByServer;
};

type StoredArchive = { serverKey: string; permissions: PermissionFlag[] };

/** What the user may do, on which recorder. */
class PermissionsStoreModel extends PersistedStoreModel<State> {
  constructor() {
    super(
      { appPermissions: new Permissions(), serverPermissions: {}, archivePermissions: {} },
      PermissionsStoreModel.storageKey,
      PermissionsActions.loadStorageData,
    );
    this.bindListeners({
      onPerformLoginSuccess: ServerActions.performLoginSuccess,
      onPerformLogout: ServerActions.performLogout,
      onResetInstanceData: ServerActions.resetInstanceData,
      onFetchServersSuccess: ServiceActions.fetchServersSuccess,
      onSetServiceUserData: ServiceActions.setUserData,
      onDisableService: ServiceActions.disableService,
      onDeleteService: ServiceActions.deleteService,
      onFetchArchiveTargetsSuccess: ArchiveActions.fetchArchiveTargetsSuccess,
      onResetConnection: ApplicationActions.resetConnection,
    });
    whenUserLeaves(this, (ownerKeys) =>
      this.#update({ archivePermissions: withoutOwners(this.state.archivePermissions, ...ownerKeys) }),
    );
  }

  onPerformLoginSuccess({ server }: ServerLogin) {
    const permissions = ServerPermissions.fromServer(server);
    this.#update({
      serverPermissions: { ...this.state.serverPermissions, [permissions.serverKey]: permissions },
    });
  }

  onPerformLogout({ server }: ServerLogin) {
    this.#removeServers(getServerKey(server));
  }

  onResetInstanceData(server: KZWEB2.Server) {
    this.#removeServers(getServerKey(server));
  }

  /** An archive goes with its recorder. What a recorder allows without a log-in is told by the list alone. */
  onFetchServersSuccess(fetched: FetchedServers) {
    this.waitFor(ServerStore);
    const { serverPermissions } = this.state;
    const archivePermissions = withoutUnlisted(this.state.archivePermissions, fetched);
    const changed = ServerStore.getServersForService(fetched.service).filter((server) =>
      serverPermissions[getServerKey(server)]?.differFrom(ServerPermissions.fromServer(server)),
    );
    if (changed.length === 0 && archivePermissions === this.state.archivePermissions)
      return this.preventChange();
    const archived = changed.filter((server) => getServerKey(server) in archivePermissions);
    this.#update({
      serverPermissions: { ...serverPermissions, ...byServer(changed, ServerPermissions.fromServer) },
      archivePermissions: { ...archivePermissions, ...byServer(archived, searchPermissionsOf) },
    });
  }

  onSetServiceUserData({ service }: ChangedService) {
    this.#removeServers(getServiceKey(service));
  }

  onDisableService(service: KZWEB2.Service) {
    this.#removeServers(getServiceKey(service));
  }

  onDeleteService(service: KZWEB2.Service) {
    this.#removeServers(getServiceKey(service));
  }

  onFetchArchiveTargetsSuccess({ server, targets }: FetchedArchiveTargets) {
    const serverKey = getServerKey(server);
    const others = withoutOwners(this.state.archivePermissions, serverKey);
    const isSearchable = targets.some((target) => isInCloud(target) && target.config.search.enabled);
    this.#update({
      archivePermissions: isSearchable ? { ...others, [serverKey]: searchPermissionsOf(server) } : others,
    });
  }

  onResetConnection({ enabledServices }: ConnectionReset) {
    if (!enabledServices) return this.preventChange();
    this.#removeServers(...enabledServices.map(getServiceKey));
  }

  onLoadStorageData(document: StoredDocument) {
    const archivePermissions = readArchives(document);
    if (!archivePermissions) return this.preventChange();
    this.#update({ archivePermissions: withPersonal(archivePermissions, this.state.archivePermissions) });
  }

  /** The recorders are logged in to anew, with what the backup has brought. */
  override onApplyRestoreData(backup: StoredDocument) {
    const archivePermissions = readArchives(documentIn(backup, PermissionsStoreModel.storageKey));
    this.#update({ serverPermissions: {}, ...(archivePermissions && { archivePermissions }) });
  }

  /** @param ownerKeys those of recorders, or of web services with all their recorders */
  #removeServers(...ownerKeys: readonly string[]) {
    this.#update({ serverPermissions: withoutOwners(this.state.serverPermissions, ...ownerKeys) });
  }

  #update(changed: Partial<Omit<State, 'appPermissions'>>) {
    const { serverPermissions, archivePermissions } = { ...this.state, ...changed };
    this.setState({
      ...changed,
      appPermissions: generateAppPermissions(archivePermissions, serverPermissions),
    });
  }

  static readonly storageKey = 'permissions';

  static toStorageData(): { archives: StoredArchive[] } {
    const archives = Object.values(withoutPersonal(PermissionsStore.getState().archivePermissions));
    return {
      archives: archives.map((set) => ({ serverKey: set.serverKey, permissions: set.getPermissions() })),
    };
  }

  static toExportData(): { archives: StoredArchive[] } {
    return PermissionsStore.toStorageData();
  }

  static getAppPermissions(): Permissions {
    return PermissionsStore.getState().appPermissions;
  }

  /** What a recorder allows; nothing while nobody is logged in to it. To ask about an item there is `may`. */
  static getServerPermissions(serverKey: string): ServerPermissions | undefined {
    return PermissionsStore.getState().serverPermissions[serverKey];
  }

  /** What may be done with the copies that the cloud has of a recorder's cameras. */
  static getArchivePermissions(serverKey: string): ServerPermissions | undefined {
    return PermissionsStore.getState().archivePermissions[serverKey];
  }
}

/** Everything that any of the sets allows. */
function generateAppPermissions(...sets: readonly PermissionsByServer[]): Permissions {
  const all = new Permissions();
  for (const permissions of sets.flatMap((byServer) => Object.values(byServer))) {
    if (all.hasFullPermissions()) break;
    all.mergePermissions(permissions);
  }
  return all;
}

function searchPermissionsOf(server: KZWEB2.Server): ServerPermissions {
  const flags = ServerPermissions.fromServer(server).getPermissions();
  return new ServerPermissions(getServerKey(server), intersection(flags, flagsOf('search')));
}

const byServer = (
  servers: readonly KZWEB2.Server[],
  read: (server: KZWEB2.Server) => ServerPermissions,
): PermissionsByServer => Object.fromEntries(servers.map((server) => [getServerKey(server), read(server)]));

/** Nothing when the document doesn't speak of archives. */
function readArchives(document: StoredDocument): PermissionsByServer | undefined {
  if (!Array.isArray(document.archives)) return undefined;
  const archives = documentsIn(document, 'archives').map((stored) => {
    const serverKey = textIn(stored, 'serverKey');
    const flags = Array.isArray(stored.permissions) ? stored.permissions : [];
    return [serverKey, new ServerPermissions(serverKey, intersection(flags, flagsOf()))] as const;
  });
  return Object.fromEntries(archives);
}

const PermissionsStore = appFlux.createStore(PermissionsStoreModel, 'PermissionsStore');
export default PermissionsStore;
