import type * as KZWEB2 from '../../api-v2';
import CameraActions from '../actions/CameraActions';
import ServerActions, { type FetchedCameras } from '../actions/ServerActions';
import ServiceActions, { type ChangedService } from '../actions/ServiceActions';
import { appFlux } from '../libs/appFlux';
import { getServerKey, getServiceKey, withoutOwners } from '../libs/StoreUtils';
import type { StoredDocument } from '../types/StoredDocument';
import { PersistedStoreModel } from './PersistedStoreModel';

type State = {
  /** By server key. */
  cameras: Readonly<Record<string, readonly KZWEB2.Camera[]>>;
  /** What the user has set for each camera, as it is stored. */
  document: StoredDocument;
};

/** The cameras of every recorder that has been asked for them. */
class CameraStoreModel extends PersistedStoreModel<State> {
  constructor() {
    super({ cameras: {}, document: {} }, CameraStoreModel.storageKey, CameraActions.loadStorageData);
    this.bindListeners({
      onFetchCamerasSuccess: ServerActions.fetchCamerasSuccess,
      onDisableServer: ServerActions.disableServer,
      onSetServiceUserData: ServiceActions.setUserData,
      onDisableService: ServiceActions.disableService,
      onDeleteService: ServiceActions.deleteService,
    });
  }

  onFetchCamerasSuccess({ server, cameras }: FetchedCameras) {
    this.setState({ cameras: { ...this.state.cameras, [getServerKey(server)]: cameras } });
  }

  onDisableServer(server: KZWEB2.Server) {
    this.#removeCameras(getServerKey(server));
  }

  onSetServiceUserData({ service }: ChangedService) {
    this.#removeCameras(getServiceKey(service));
  }

  onDisableService(service: KZWEB2.Service) {
    this.#removeCameras(getServiceKey(service));
  }

  onDeleteService(service: KZWEB2.Service) {
    this.#removeCameras(getServiceKey(service));
  }

  onLoadStorageData(document: StoredDocument) {
    this.setState({ document });
  }

  /** Removes what a web service or a recorder has brought. */
  #removeCameras(ownerKey: string) {
    this.updateState({ cameras: withoutOwners(this.state.cameras, ownerKey) });
  }

  static readonly storageKey = 'cameras';

  static toStorageData(): StoredDocument {
    return CameraStore.getState().document;
  }

  /** The cameras of an archive are of no use without its log-in. */
  static toExportData(includeCredentials = false): StoredDocument {
    const { archiveCameras, ...others } = CameraStore.toStorageData();
    return includeCredentials ? { ...others, archiveCameras } : others;
  }

  static getCameras(): readonly KZWEB2.Camera[] {
    return Object.values(CameraStore.getState().cameras).flat();
  }

  static getCamerasForServer(server: KZWEB2.Server): readonly KZWEB2.Camera[] {
    return CameraStore.getState().cameras[getServerKey(server)] ?? [];
  }
}

const CameraStore = appFlux.createStore(CameraStoreModel, 'CameraStore');
export default CameraStore;
