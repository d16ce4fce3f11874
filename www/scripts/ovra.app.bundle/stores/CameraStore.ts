import type * as KZWEB2 from '../../api-v2';
import type { ItemId } from '../../api-v2/ItemId';
import { findById } from '../../api-v2/server/find';
import CameraActions, { type FetchedPresets } from '../actions/CameraActions';
import ServerActions, { type FetchedCameras, type FetchedStatus } from '../actions/ServerActions';
import { appFlux } from '../libs/appFlux';
import type { ListSortType } from '../libs/SortUtils';
import type { ArchiveCamera } from '../types/ArchiveCamera';
import type { Camera } from '../types/Camera';
import type { StoredDocument } from '../types/StoredDocument';
import { getServerKey } from '../types/StoreUtils';
import { type ByServer, type CameraFilter, getCameraLists } from './camera/cameraLists';
import { type StatusByCamera, withStatus } from './camera/status';
import { forgetWithOwner } from './owners';
import { PersistedStoreModel } from './PersistedStoreModel';

type State = {
  cameras: ByServer<KZWEB2.Camera>;
  archiveCameras: ByServer<ArchiveCamera>;
  /** What the recorders have last reported of the cameras on the screen. */
  status: StatusByCamera;
  /** By camera key. */
  presets: Readonly<Record<string, readonly KZWEB2.PtzPreset[]>>;
  /** What the user has set for each camera, as it is stored. */
  document: StoredDocument;
};

/** The cameras of every recorder that has been asked for them. */
class CameraStoreModel extends PersistedStoreModel<State> {
  constructor() {
    super(
      { cameras: {}, archiveCameras: {}, status: {}, presets: {}, document: {} },
      CameraStoreModel.storageKey,
      CameraActions.loadStorageData,
    );
    this.bindListeners({
      onFetchCamerasSuccess: ServerActions.fetchCamerasSuccess,
      onFetchStatusSuccess: ServerActions.fetchStatusSuccess,
      onGetPtzPresetsCompleted: CameraActions.getPtzPresetsCompleted,
    });
    forgetWithOwner(this, 'cameras', 'status', 'presets');
  }

  onFetchCamerasSuccess({ server, cameras }: FetchedCameras) {
    this.setState({ cameras: { ...this.state.cameras, [getServerKey(server)]: cameras } });
  }

  /** Most answers tell nothing new, and wake nobody. */
  onFetchStatusSuccess({ server, status }: FetchedStatus) {
    this.setState({ status: withStatus(this.state.status, server, status) });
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

  /**
   * One entry for each camera, with its further streams and cloud copies as children. Select it as it is: it is the
   * very same list until a camera has come, gone or got another name, whatever else changes in the store.
   */
  static getCameras(sort?: ListSortType, filter: CameraFilter = {}): readonly Camera[] {
    const { cameras, archiveCameras } = CameraStore.getState();
    return getCameraLists(cameras, archiveCameras)(sort, filter);
  }

  static getSourceCameraById(server: KZWEB2.Server, id: ItemId): KZWEB2.Camera | undefined {
    return findById(CameraStore.getSourceCameras(server), id);
  }

  /**
   * What the recorder last reported, if the camera is watched: the very same record until motion or loss of video
   * begins or ends.
   */
  static getStatus({ key }: Camera): KZWEB2.StatusCameraItem | undefined {
    return CameraStore.getState().status[key];
  }

  /** There are none before they were fetched. */
  static getPtzPresets({ key }: Camera): readonly KZWEB2.PtzPreset[] | undefined {
    return CameraStore.getState().presets[key];
  }
}

const CameraStore = appFlux.createStore(CameraStoreModel, 'CameraStore');
export default CameraStore;
