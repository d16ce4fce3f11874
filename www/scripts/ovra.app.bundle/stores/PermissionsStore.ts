import PermissionsActions from '../actions/PermissionsActions';
import { appFlux } from '../libs/appFlux';
import { Permissions } from '../types/Permissions';
import type { ServerPermissions } from '../types/ServerPermissions';
import type { StoredDocument } from '../types/StoredDocument';
import { PersistedStoreModel } from './PersistedStoreModel';

type PermissionsByServer = Readonly<Record<string, ServerPermissions>>;

type State = {
  /** What any recorder allows. */
  appPermissions: Permissions;
  /** By server key, as the next field: what each recorder has allowed at its last log-in. */
  serverPermissions: PermissionsByServer;
  /** What may be searched without the recorder, in the archive that it fills. */
  archivePermissions: PermissionsByServer;
};

/** What the user may do, on which recorder. */
class PermissionsStoreModel extends PersistedStoreModel<State> {
  constructor() {
    super(
      { appPermissions: new Permissions(), serverPermissions: {}, archivePermissions: {} },
      PermissionsStoreModel.storageKey,
      PermissionsActions.loadStorageData,
    );
  }

  onLoadStorageData(_document: StoredDocument) {
    this.preventChange();
  }

  static readonly storageKey = 'permissions';

  static toStorageData() {
    return {};
  }

  static toExportData() {
    return PermissionsStore.toStorageData();
  }

  static getAppPermissions(): Permissions {
    return PermissionsStore.getState().appPermissions;
  }

  /** Nothing for a recorder that nobody is logged in to. */
  static getServerPermissions(serverKey: string): ServerPermissions | undefined {
    return PermissionsStore.getState().serverPermissions[serverKey];
  }
}

const PermissionsStore = appFlux.createStore(PermissionsStoreModel, 'PermissionsStore');
export default PermissionsStore;
