/*
 * Remembers which cameras, views, sounds, tours and other items are used, so that callers can ask
 * for those used last or most. Most listeners turn the payload of an action into a list of uses,
 * left empty where it does not count, and hand that to `#record`, which stamps the uses with one
 * time and sets the state. Loading a document and deleting a service replace the state without
 * adding a use. The readers go through `collect`, which sorts the remembered items and looks them
 * up among the live objects, so that the callers get objects and not history entries.
 */
import type * as KZWEB2 from '../../api-v2';
import CameraActions, { type CameraPreset } from '../actions/CameraActions';
import EventMonitoringActions, { type OpenedEvent } from '../actions/EventMonitoringActions';
import HistoryActions from '../actions/HistoryActions';
import PanelActions, { type AppliedView, type PanelAudio, type PanelCamera } from '../actions/PanelActions';
import SecurityIntegrationsActions, { type SensorAction } from '../actions/SecurityIntegrationsActions';
import ServiceActions from '../actions/ServiceActions';
import SoftTriggerActions, { type SwitchedSoftTrigger } from '../actions/SoftTriggerActions';
import TourActions, { type StartedTour } from '../actions/TourActions';
import { appFlux } from '../libs/appFlux';
import type { HistoryItemType, UsedItem } from '../libs/HistoryItemTypes';
import { PanelGroupTypes } from '../libs/video/PanelGroupTypes';
import { isScrollViewName } from '../libs/video/PanelGroupUtils';
import { type Camera, recorderCameraOf } from '../types/Camera';
import type { StoredDocument } from '../types/StoredDocument';
import { getServiceKey, isOwnedBy } from '../types/StoreUtils';
import type { ClientViewData, ViewData } from '../types/ViewData';
import EventMonitoringStore from './EventMonitoringStore';
import { findLiveObject, type LiveObjects } from './history/findLiveObject';
import { addUse, byLastUse, byUseCount, createHistory, type History, prune } from './history/History';
import { readStoredHistory, toStoredHistory } from './history/storedHistory';
import {
  getPickedUses,
  getPresetUses,
  getProfileUses,
  getSensorUses,
  getServerItemUses,
  toServiceItem,
} from './history/uses';
import PanelStore from './PanelStore';
import { PersistedStoreModel } from './PersistedStoreModel';
import TourStore from './TourStore';

const initialState = createHistory(undefined, () => []);

/** Other panel groups show what a search has found, or what somebody else has sent. */
const isLive = (groupId: string) => groupId === PanelGroupTypes.live;

/** The scroll view shows every camera, which says nothing about the user's liking. */
const isChosen = (groupId: string) => isLive(groupId) && !PanelStore.isScrollView();

/**
 * An entry without a camera, or with one that has no source camera on a recorder, becomes an empty
 * array, which `flatMap` drops. So the result may be shorter than the input, or empty.
 */
const getCameraUses = (cameras: readonly { camera?: Camera }[]): UsedItem[] =>
  cameras
    .flatMap(({ camera }) => (camera && recorderCameraOf(camera)?.sourceCamera) ?? [])
    .flatMap((source) => getServerItemUses('camera', source));

/** How often and how lately cameras, views, tours and the like were used. It learns that from the actions. */
class HistoryStoreModel extends PersistedStoreModel<History> {
  constructor() {
    // The load action goes to the base class together with the key, and is not bound below.
    super(initialState, HistoryStoreModel.storageKey, HistoryActions.loadStorageData);
    this.bindListeners({
      onAddItem: HistoryActions.addItem,
      onSetCamera: PanelActions.setCamera,
      onSetCameras: PanelActions.setCameras,
      onSetAudioInput: PanelActions.setAudioInput,
      onSetAudioOutput: PanelActions.setAudioOutput,
      onSetView: PanelActions.setView,
      onSetClientView: PanelActions.setClientView,
      onSetTour: TourActions.setTour,
      onRecallPtzPreset: CameraActions.recallPtzPreset,
      onSetActiveProfile: EventMonitoringActions.setActiveProfile,
      onOpenEvent: EventMonitoringActions.openEvent,
      onPerformSensorActionSuccess: SecurityIntegrationsActions.performSensorActionSuccess,
      onSetSoftTriggerState: SoftTriggerActions.setSoftTriggerState,
      onDeleteService: ServiceActions.deleteService,
    });
  }

  onLoadStorageData(document: StoredDocument) {
    // Pruned against the present time, since time has passed between storing and loading.
    this.setState(prune(readStoredHistory(document), Date.now()));
  }

  onAddItem(item: UsedItem) {
    this.#record([item]);
  }

  onSetCamera({ id, camera }: PanelCamera) {
    // Wrapped as a list of one, so that a single camera passes the same test of group and layout
    // as several.
    this.onSetCameras({ id, cameras: [{ camera }] });
  }

  onSetCameras({ id, cameras }: { id: string; cameras: readonly { camera?: Camera }[] }) {
    // The empty list makes `#record` leave the state as it is.
    this.#record(isChosen(id) ? getCameraUses(cameras) : []);
  }

  onSetAudioInput({ id, audioDevice }: PanelAudio) {
    this.#record(isChosen(id) ? getServerItemUses('audioDevice', audioDevice) : []);
  }

  onSetAudioOutput(change: PanelAudio) {
    this.onSetAudioInput(change);
  }

  /** What a tour shows is not the user's choice, and on a wall it would soon outnumber all that is. */
  onSetView(data: AppliedView<ViewData>) {
    // This comes before anything is recorded, so the cameras and the sound of a tour's view do not
    // count either.
    if (TourStore.getActiveTourId(data.id) !== undefined) return this.preventChange();
    // With `||`, an empty `historyName` gives way to the name of the view, just as a missing one
    // does.
    this.#recordView(data, getPickedUses('view', data.historyName || data.view.name, data));
  }

  onSetClientView(data: AppliedView<ClientViewData>) {
    this.#recordView(data, [toServiceItem('clientView', data.view.name)]);
  }

  onSetTour(started: StartedTour) {
    const { id, tour, itemId } = started;
    // A payload without a tour, or for a group other than the live one, records nothing. Without
    // an `itemId` the tour goes by a name generated from it.
    const uses =
      isLive(id) && tour ? getPickedUses('tour', itemId || TourStore.generateHistoryName(tour), started) : [];
    this.#record(uses);
  }

  onRecallPtzPreset(recalled: CameraPreset) {
    this.#record(getPresetUses(recalled));
  }

  onSetActiveProfile(profile: KZWEB2.EventMonitorProfile) {
    this.#record(getProfileUses(profile));
  }

  /** That runs its profile as well, unless another one runs. */
  onOpenEvent({ event }: OpenedEvent) {
    // The profile that runs wins over the one linked to the event. With A linked and none running,
    // `running` is A, and A is counted. With B running, A differs from it and nothing is counted.
    // An event without a profile counts nothing.
    const profile = event.eventLink?.profile;
    const running = EventMonitoringStore.getActiveProfileName() ?? profile?.name;
    this.#record(profile && profile.name === running ? getProfileUses(profile) : []);
  }

  onPerformSensorActionSuccess({ sensor }: SensorAction) {
    this.#record(getSensorUses(sensor));
  }

  onSetSoftTriggerState({ softTrigger }: SwitchedSoftTrigger) {
    this.#record(getServerItemUses('softTrigger', softTrigger));
  }

  onDeleteService(service: KZWEB2.Service) {
    // Builds the history anew, list by list, without the items whose key belongs to the service.
    // The prune time comes from the history pruned here, not from the older state.
    const history = prune(this.state, Date.now());
    const isKept = ({ key }: UsedItem) => !isOwnedBy(key, [getServiceKey(service)]);
    this.setState(createHistory(history.lastPruneTime, (itemType) => history[itemType].filter(isKept)));
  }

  #recordView({ id, layout, cameras, audio }: AppliedView, uses: readonly UsedItem[]) {
    // Goes by the layout in the payload, not by `PanelStore.isScrollView()`, so the answer does
    // not depend on whether that store has handled the same action yet. In a scroll view the view
    // itself still counts, but its cameras and sound do not.
    const content = isScrollViewName(layout.name)
      ? []
      : [...getCameraUses(cameras), ...(audio ? getServerItemUses('audioDevice', audio.source) : [])];
    this.#record(isLive(id) ? [...uses, ...content] : []);
  }

  #record(uses: readonly UsedItem[]) {
    // Without a use there is no pruning either, and listeners are not told of a change.
    if (uses.length === 0) return this.preventChange();
    const now = Date.now();
    // Prunes once, then adds the uses one after the other. They share `now`, so a view and its
    // cameras count as used at the same moment.
    this.setState(uses.reduce((history, used) => addUse(history, used, now), prune(this.state, now)));
  }

  static readonly storageKey = 'history';
  static toStorageData(): StoredDocument {
    return toStoredHistory(HistoryStore.getState());
  }

  static toExportData(): StoredDocument {
    return HistoryStore.toStorageData();
  }

  /** What was used last comes first. What no longer exists is left out, and does not count towards `max`. */
  static recentlyUsedItems<Kind extends HistoryItemType>(
    kinds: Kind | readonly Kind[],
    max?: number,
  ): LiveObjects[Kind][] {
    return collect(kinds, byLastUse, max);
  }

  /** What was used most comes first; of equals, those of the kind that is named first. */
  static mostUsedItems<Kind extends HistoryItemType>(
    kinds: Kind | readonly Kind[],
    max?: number,
  ): LiveObjects[Kind][] {
    return collect(kinds, byUseCount, max);
  }
}

const HistoryStore = appFlux.createStore(HistoryStoreModel, 'HistoryStore');
export default HistoryStore;

function collect<Kind extends HistoryItemType>(
  kinds: Kind | readonly Kind[],
  compare: typeof byLastUse,
  max = Number.POSITIVE_INFINITY,
): LiveObjects[Kind][] {
  const history: History = HistoryStore.getState();
  const asked: readonly Kind[] = typeof kinds === 'string' ? [kinds] : kinds;
  // `flatMap` keeps the order in which the kinds were asked for, and the sort is stable, so items
  // that compare as equal stay in that order.
  const ordered = asked
    .flatMap((kind) => history[kind].map((item) => ({ kind, item })))
    .sort((one, other) => compare(one.item, other.item));

  // A set, since a view or a tour that several recorders share is remembered for more than one.
  const found = new Set<LiveObjects[Kind]>();
  for (const { kind, item } of ordered) {
    // Counts the objects found, not the items tried. With a `max` of 2 and the first of four items
    // gone, the second and the third are returned and the fourth is not looked up.
    if (found.size >= max) break;
    const object = findLiveObject(kind, item);
    if (object) found.add(object);
  }
  return [...found];
}
