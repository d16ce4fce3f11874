import type * as KZWEB2 from '../../api-v2';
import type { ItemId } from '../../api-v2/ItemId';
import { findById } from '../../api-v2/server/find';
import CameraActions, { type FetchedPresets } from '../actions/CameraActions';
import ServerActions, { type FetchedCameras } from '../actions/ServerActions';
import { appFlux } from '../libs/appFlux';
import type { ListSortType } from '../libs/SortUtils';
import { Camera } from '../types/Camera';
import type { StoredDocument } from '../types/StoredDocument';
import { getServerKey } from '../types/StoreUtils';
import { forgetWithOwner } from './owners';
import { PersistedStoreModel } from './PersistedStoreModel';

type State = {
  /** By server key. */
  cameras: Readonly<Record<string, readonly KZWEB2.Camera[]>>;
  /** By camera key. */
  presets: Readonly<Record<string, readonly KZWEB2.PtzPreset[]>>;
  /** What the user has set for each camera, as it is stored. */
  document: StoredDocument;
};

/** What to leave out of a list of cameras. */
export type CameraFilter = {
  /** Disabled cameras. The first stream that is not takes the place of its camera. */
  disabled?: boolean;
  /** Cloud copies. */
  archive?: boolean;
};

/** The cameras of every recorder that has been asked for them. */
class CameraStoreModel extends PersistedStoreModel<State> {
  constructor() {
    super(
      { cameras: {}, presets: {}, document: {} },
      CameraStoreModel.storageKey,
      CameraActions.loadStorageData,
    );
    this.bindListeners({
      onFetchCamerasSuccess: ServerActions.fetchCamerasSuccess,
      onGetPtzPresetsCompleted: CameraActions.getPtzPresetsCompleted,
    });
    forgetWithOwner(this, 'cameras', 'presets');
  }

  onFetchCamerasSuccess({ server, cameras }: FetchedCameras) {
    this.setState({ cameras: { ...this.state.cameras, [getServerKey(server)]: cameras } });
  }

  onGetPtzPresetsCompleted({ camera, presets }: FetchedPresets) {
    this.setState({ presets: { ...this.state.presets, [camera.key]: presets } });
  }

  onLoadStorageData(document: StoredDocument) {
    this.setState({ document });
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

  /** Those of every recorder. */
  static getAllSourceCameras(): readonly KZWEB2.Camera[] {
    return Object.values(CameraStore.getState().cameras).flat();
  }

  static getSourceCameras(server: KZWEB2.Server, filter: CameraFilter = {}): readonly KZWEB2.Camera[] {
    const cameras = CameraStore.getState().cameras[getServerKey(server)] ?? [];
    return filter.disabled ? cameras.filter(({ disabled }) => !disabled) : cameras;
  }

  /** One entry for each camera, with its further streams as children. */
  static getCameras(_sort?: ListSortType, filter: CameraFilter = {}): readonly Camera[] {
    return CameraStore.getAllSourceCameras()
      .filter(({ disabled }) => !(filter.disabled && disabled))
      .map((camera) => new Camera(camera));
  }

  static getSourceCameraById(server: KZWEB2.Server, id: ItemId): KZWEB2.Camera | undefined {
    return findById(CameraStore.getSourceCameras(server), id);
  }

  /** There are none before they were fetched. */
  static getPtzPresets({ key }: Camera): readonly KZWEB2.PtzPreset[] | undefined {
    return CameraStore.getState().presets[key];
  }
}

const CameraStore = appFlux.createStore(CameraStoreModel, 'CameraStore');
export default CameraStore;
