import { omit, uniqBy } from 'es-toolkit';
import * as KZWEB2 from '../../api-v2';
import type { ItemId } from '../../api-v2/ItemId';
import { findById } from '../../api-v2/server/find';
import ArchiveActions, { type FetchedArchiveTargets } from '../actions/ArchiveActions';
import CameraActions, {
  type CameraName,
  type CameraSpeed,
  type FetchedPresets,
  type KnownOsd,
  type OsdQuestion,
} from '../actions/CameraActions';
import { getListingState } from '../actions/listings';
import ServerActions, { type FetchedCameras, type FetchedStatus } from '../actions/ServerActions';
import ServiceActions, { type FetchedServers } from '../actions/ServiceActions';
import StatusActions from '../actions/StatusActions';
import { appFlux } from '../libs/appFlux';
import { memoiseLast } from '../libs/memoiseLast';
import { type RequestStatusType, RequestStatusTypes } from '../libs/RequestStatusTypes';
import type { ListSortType } from '../libs/SortUtils';
import { getMainStreams, getStreamsOf } from '../libs/video/mainStreams';
import type { OsdSettings } from '../libs/video/OSD';
import type { ArchiveCamera } from '../types/ArchiveCamera';
import { isInCloud } from '../types/ArchiveTarget';
import { Camera, getListedKey, recorderCameraOf, withoutCopyMark } from '../types/Camera';
import type { LiveCamera } from '../types/LiveCamera';
import type { StoredDocument } from '../types/StoredDocument';
import {
  getCameraKey,
  getServerKey,
  getServiceKey,
  serverKeyFromCameraKey,
  withoutOwners,
} from '../types/StoreUtils';
import { copyCameras, withCopies } from './camera/archiveCopies';
import { type ByServer, type CameraFilter, findStream, getCameraRecords } from './camera/cameraRecords';
import { withListedOsd } from './camera/listedOsd';
import { type StatusByCamera, withStatus } from './camera/status';
import {
  type CameraDocument,
  type CameraSettings,
  type KeptCameras,
  readCameraDocument,
  toCameraDocument,
} from './camera/storedCameras';
import { forgetWithOwner, whenUserLeaves, withoutUnlisted } from './owners';
import { PersistedStoreModel } from './PersistedStoreModel';
import ServerStore from './ServerStore';
import StatusStore from './StatusStore';
import { listPersonalKeys, withPersonal } from './server/personal';
import ViewStore from './ViewStore';
import { withListOf } from './withListOf';

type Presets = { request: RequestStatusType; presets?: readonly KZWEB2.PtzPreset[] };

type State = KeptCameras & {
  cameras: ByServer<KZWEB2.Camera>;
  /** Under which name each recorder has them, by its key: the recorder itself changes in place. */
  serverNames: Readonly<Record<string, string>>;
  /** The ids of the cloud targets that each recorder has listed. */
  cloudTargets: ByServer<number>;
  /** What the recorders have last reported of the cameras on the screen. */
  status: StatusByCamera;
  /** By camera key. */
  presets: Readonly<Record<string, Presets>>;
  /** How the last question about a camera's on-screen text has ended, by camera key. */
  osdRequests: Readonly<Record<string, RequestStatusType>>;
};

const initialState: State = {
  cameras: {},
  serverNames: {},
  archiveCameras: {},
  cloudTargets: {},
  status: {},
  presets: {},
  osdRequests: {},
  settings: {},
  osd: {},
};

/** The cameras of every recorder that has been asked for them, their cloud copies, and what was set for each. */
class CameraStoreModel extends PersistedStoreModel<State> {
  constructor() {
    super(initialState, CameraStoreModel.storageKey, CameraActions.loadStorageData);
    this.bindListeners({
      onFetchCamerasSuccess: ServerActions.fetchCamerasSuccess,
      onFetchStatusSuccess: ServerActions.fetchStatusSuccess,
      onUnsubscribeCamera: StatusActions.unsubscribeCamera,
      onFetchArchiveTargetsSuccess: ArchiveActions.fetchArchiveTargetsSuccess,
      onFetchServersSuccess: ServiceActions.fetchServersSuccess,
      onDeleteService: ServiceActions.deleteService,
      onGetPtzPresets: CameraActions.getPtzPresets,
      onGetPtzPresetsCompleted: CameraActions.getPtzPresetsCompleted,
      onGetPtzPresetsFailed: CameraActions.getPtzPresetsFailed,
      onSetPtzSpeed: CameraActions.setPtzSpeed,
      onSetDigitalPtzSpeed: CameraActions.setDigitalPtzSpeed,
      onSetCameraNameSuccess: CameraActions.setCameraNameSuccess,
      onGetOsdInfo: CameraActions.getOsdInfo,
      onGetOsdInfoFailed: CameraActions.getOsdInfoFailed,
      onOsdSuccess: CameraActions.osdSuccess,
    });
    forgetWithOwner(this, 'cameras', 'serverNames', 'cloudTargets', 'status', 'presets', 'osdRequests');
    whenUserLeaves(this, (ownerKeys) =>
      this.setState({ archiveCameras: withoutOwners(this.state.archiveCameras, ...ownerKeys) }),
    );
  }

  onFetchCamerasSuccess({ server, cameras }: FetchedCameras) {
    this.#setCameras(server, cameras);
    const { osd } = this.state;
    const key = getServerKey(server);
    const listed = withListedOsd(osd[key], cameras);
    if (listed !== osd[key]) this.setState({ osd: { ...osd, [key]: listed } });
  }

  /** Most answers tell nothing new, and wake nobody. */
  onFetchStatusSuccess({ server, status, tellsCameras }: FetchedStatus) {
    if (!tellsCameras) return this.preventChange();
    this.setState({ status: withStatus(this.state.status, server, status) });
  }

  /** Nobody would hear that it is no longer true. */
  onUnsubscribeCamera(camera: KZWEB2.Camera) {
    this.waitFor(StatusStore);
    const key = getCameraKey(camera);
    const isWatched = StatusStore.getCameraSubscriptions().some(({ item }) => getCameraKey(item) === key);
    if (isWatched || !this.state.status[key]) return this.preventChange();
    this.setState({ status: omit(this.state.status, [key]) });
  }

  onFetchArchiveTargetsSuccess({ server, targets }: FetchedArchiveTargets) {
    const serverKey = getServerKey(server);
    const targetIds = targets.filter(isInCloud).map(({ id }) => id);
    this.setState({ cloudTargets: { ...this.state.cloudTargets, [serverKey]: targetIds } });
    this.#copyCameras(server);
  }

  /** A recorder may have gone, or have got another name. */
  onFetchServersSuccess(fetched: FetchedServers) {
    this.waitFor(ServerStore);
    this.setState({ archiveCameras: withoutUnlisted(this.state.archiveCameras, fetched) });
    for (const server of ServerStore.getServersForService(fetched.service)) {
      const { [getServerKey(server)]: name = server.name } = this.state.serverNames;
      if (name !== server.name) this.#setCameras(server, [...CameraStore.getSourceCameras(server)]);
    }
  }

  onDeleteService(service: KZWEB2.Service) {
    const key = getServiceKey(service);
    this.setState({
      settings: withoutOwners(this.state.settings, key),
      osd: withoutOwners(this.state.osd, key),
    });
  }

  onGetPtzPresets(camera: Camera) {
    if (!recorderCameraOf(camera)) return this.preventChange();
    this.#followPresets(camera, { request: RequestStatusTypes.pending });
  }

  onGetPtzPresetsCompleted({ camera, presets }: FetchedPresets) {
    this.#followPresets(camera, { request: RequestStatusTypes.succeeded, presets });
  }

  onGetPtzPresetsFailed(camera: Camera) {
    this.#followPresets(camera, { request: RequestStatusTypes.failed });
  }

  onSetPtzSpeed({ camera, speed }: CameraSpeed) {
    this.#set(camera, { ptz: { speed } });
  }

  onSetDigitalPtzSpeed({ camera, speed }: CameraSpeed) {
    this.#set(camera.sourceCamera, { digitalPtz: { speed } });
  }

  onSetCameraNameSuccess({ camera: { key, serverKey }, name }: CameraName) {
    const source = CameraStore.getSourceCameraByKey(key);
    if (!source) return this.preventChange();
    source.name = name;
    const { cameras } = this.state;
    this.setState({ cameras: { ...cameras, [serverKey]: [...(cameras[serverKey] ?? [])] } });
  }

  onGetOsdInfo({ camera }: OsdQuestion) {
    this.#followOsd(getCameraKey(camera.sourceCamera), RequestStatusTypes.pending);
  }

  onGetOsdInfoFailed(camera: KZWEB2.Camera) {
    this.#followOsd(getCameraKey(camera.sourceCamera), RequestStatusTypes.failed);
  }

  onOsdSuccess({ osd, key }: KnownOsd) {
    const known = this.state.osd;
    const serverKey = serverKeyFromCameraKey(key);
    this.setState({ osd: { ...known, [serverKey]: { ...known[serverKey], [key]: osd } } });
    this.#followOsd(key, RequestStatusTypes.succeeded);
  }

  onLoadStorageData(document: StoredDocument) {
    const { archiveCameras, ...others } = readCameraDocument(document);
    this.setState({ ...others, archiveCameras: withPersonal(archiveCameras, this.state.archiveCameras) });
  }

  #setCameras(server: KZWEB2.Server, listed: readonly KZWEB2.Camera[]) {
    const { cameras, serverNames } = this.state;
    const serverKey = getServerKey(server);
    this.setState({
      cameras: withListOf(server, listed, cameras),
      serverNames: { ...serverNames, [serverKey]: server.name },
    });
    this.#copyCameras(server);
  }

  /** Until a recorder has listed its cameras for certain, the copies stay that are known from an earlier run. */
  #copyCameras(server: KZWEB2.Server) {
    const { cameras, cloudTargets, archiveCameras } = this.state;
    const serverKey = getServerKey(server);
    const { [serverKey]: listed } = cameras;
    const { [serverKey]: targetIds } = cloudTargets;
    if (!targetIds) return;
    const known = archiveCameras[serverKey] ?? [];
    const isEmptyDoubted = getListingState(server, ServerActions.fetchCameras) === 'doubted';
    const copies =
      listed && (listed.length > 0 || !isEmptyDoubted)
        ? copyCameras(listed, targetIds)
        : known.filter(({ targetId }) => targetIds.includes(targetId));
    this.setState({ archiveCameras: withCopies(archiveCameras, serverKey, copies) });
  }

  #followPresets(camera: Camera, news: Presets) {
    const { presets } = this.state;
    const key = getListedKey(camera);
    this.setState({ presets: { ...presets, [key]: { ...presets[key], ...news } } });
  }

  #followOsd(key: string, request: RequestStatusType) {
    this.setState({ osdRequests: { ...this.state.osdRequests, [key]: request } });
  }

  #set(camera: KZWEB2.Camera, speeds: CameraSettings) {
    const key = getCameraKey(camera);
    const { settings } = this.state;
    this.setState({ settings: { ...settings, [key]: { ...settings[key], ...speeds } } });
  }

  static readonly storageKey = 'cameras';

  /** The very same document until something in it has changed: at a large site it has millions of characters. */
  static toStorageData(): CameraDocument {
    const { settings, archiveCameras, osd } = CameraStore.getState();
    return getDocument(settings, archiveCameras, osd, listPersonalKeys());
  }

  /** The cameras of an archive are of no use without its log-in. */
  static toExportData(includeCredentials = false): Partial<CameraDocument> {
    const { archiveCameras, ...others } = CameraStore.toStorageData();
    return includeCredentials ? { ...others, archiveCameras } : others;
  }

  /**
   * One entry for each camera, with its further streams and cloud copies as children. Select it as it is: it is the
   * very same list until a camera has come, gone or got another name, whatever else changes in the store.
   */
  static getCameras(sortType?: ListSortType, filter: CameraFilter = {}): readonly Camera[] {
    return getRecords().list({ sortType, ...filter });
  }

  /** A camera with its cloud copy, but without its further streams. Stays the very same one as long as `getCameras`. */
  static getCameraByKey(key: string): Camera | undefined {
    return getRecords().find(key);
  }

  /** Those of every recorder: the very same list until a recorder has listed its cameras anew. */
  static getAllSourceCameras(): readonly KZWEB2.Camera[] {
    return flatten(CameraStore.getState().cameras);
  }

  static getSourceCameras(server: KZWEB2.Server, filter: CameraFilter = {}): readonly KZWEB2.Camera[] {
    const cameras = CameraStore.getState().cameras[getServerKey(server)] ?? [];
    return filter.disabled ? cameras.filter(({ disabled }) => !disabled) : cameras;
  }

  /** Whoever names a main stream that the user may not see gets the one that stands for it. */
  static getSourceCameraById(server: KZWEB2.Server, id: ItemId): KZWEB2.Camera | undefined {
    const streams = CameraStore.getSourceCameras(server);
    return findById(streams, id) ?? getMainStreams(streams).get(`${id}`);
  }

  static getSourceCameraByKey(key: string): KZWEB2.Camera | undefined {
    return findStream(CameraStore.getState().cameras[serverKeyFromCameraKey(key)], key);
  }

  /** The copies of a camera, one on each cloud that its recorder lists. */
  static getCopies(camera: Camera): readonly ArchiveCamera[] {
    const key = withoutCopyMark(getListedKey(camera));
    return (CameraStore.getState().archiveCameras[camera.serverKey] ?? []).filter((copy) => copy.key === key);
  }

  /** All streams of the device to which a stream belongs, itself included. */
  static getSiblingStreams({ server, parentId }: KZWEB2.Camera): readonly KZWEB2.Camera[] {
    return getStreamsOf(CameraStore.getSourceCameras(server), parentId);
  }

  /**
   * Those of a view's cameras that are known, each with its panel. The first one for a panel has it, also while its recorder has
   * yet to list its cameras.
   */
  static getCamerasForView(view: KZWEB2.View): LiveCamera[] {
    const candidates = view.items.flatMap((item) => {
      const { type, serverInstance, id } = item;
      if (type !== KZWEB2.Camera || !serverInstance) return [];
      const source = CameraStore.getSourceCameraById(serverInstance, id);
      const isListed = CameraStore.getState().cameras[getServerKey(serverInstance)] !== undefined;
      return source || !isListed ? { item, source } : [];
    });
    return uniqBy(candidates, ({ item }) => item.slotIndex).flatMap(({ item, source }) => {
      const { slotIndex: slot, digitalPtzType: kind } = item;
      if (!source) return [];
      if (!kind || kind === KZWEB2.digitalPtzTypes.normal) return { camera: new Camera(source), slot };
      // Each recorder keeps a position for each panel of its own view. A smaller device may give the panels other numbers.
      const start = { view: ViewStore.findRecordersView(item) ?? view, slotIndex: slot };
      return { camera: new Camera(source), slot, digitalPtzView: new KZWEB2.DigitalPtzView(kind, start) };
    });
  }

  /**
   * What the recorder last reported, if the camera is watched: the very same record until motion or loss of video
   * begins or ends. A digital-PTZ view has the status of its camera, since recorders report none for a view.
   */
  static getStatus(camera: Camera): KZWEB2.StatusCameraItem | undefined {
    return CameraStore.getState().status[getListedKey(camera)];
  }

  /**
   * Whether there is video of a camera now: as its recorder has last reported, or as it has listed the camera while nobody
   * watches that. A cloud copy always has some.
   */
  static hasVideo(camera: Camera): boolean {
    const source = recorderCameraOf(camera)?.sourceCamera;
    if (!source) return true;
    const status = CameraStore.getStatus(camera);
    return !source.disabled && (status ? !status.loss : source.video);
  }

  /** There are none before they were fetched. A digital-PTZ view has those of its camera. */
  static getPtzPresets(camera: Camera): readonly KZWEB2.PtzPreset[] | undefined {
    return CameraStore.getState().presets[getListedKey(camera)]?.presets;
  }

  /** How far the last request for a camera's presets has come. */
  static getPtzPresetsStatus(camera: Camera): RequestStatusType {
    return CameraStore.getState().presets[getListedKey(camera)]?.request ?? RequestStatusTypes.notRequested;
  }

  /** What the user has set, as the next one. */
  static getPtzSpeed(camera: KZWEB2.Camera): number | undefined {
    return CameraStore.getState().settings[getCameraKey(camera)]?.ptz?.speed;
  }

  /** All digital-PTZ views of a camera share one. */
  static getDigitalPtzSpeed({ sourceCamera }: KZWEB2.Camera): number | undefined {
    return CameraStore.getState().settings[getCameraKey(sourceCamera)]?.digitalPtz?.speed;
  }

  /** A digital-PTZ view and a cloud copy show the text of their camera. */
  static getOsdForCamera(camera: Camera): OsdSettings | undefined {
    const key = getOsdKey(camera);
    return CameraStore.getState().osd[serverKeyFromCameraKey(key)]?.[key];
  }

  /** How far the last request for a camera's on-screen text has come. */
  static getOsdStatus(camera: Camera): RequestStatusType {
    return CameraStore.getState().osdRequests[getOsdKey(camera)] ?? RequestStatusTypes.notRequested;
  }
}

const CameraStore = appFlux.createStore(CameraStoreModel, 'CameraStore');
export default CameraStore;

const getOsdKey = (camera: Camera): string => withoutCopyMark(getListedKey(camera));

const flatten = memoiseLast((cameras: State['cameras']): readonly KZWEB2.Camera[] =>
  Object.values(cameras).flat(),
);

const getDocument = memoiseLast(
  (
    settings: State['settings'],
    archiveCameras: State['archiveCameras'],
    osd: State['osd'],
    personalKeys: readonly string[],
  ) => toCameraDocument({ settings, archiveCameras: withoutOwners(archiveCameras, ...personalKeys), osd }),
);

function getRecords() {
  const { cameras, archiveCameras } = CameraStore.getState();
  return getCameraRecords(cameras, archiveCameras);
}
