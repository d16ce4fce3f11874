import { omit } from 'es-toolkit';
import type * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import TourActions, { type FetchedTours, type StartedTour } from '../actions/TourActions';
import { appFlux } from '../libs/appFlux';
import { findByPathId, getPathId } from '../libs/KZWEB2FolderUtil';
import { PanelGroupTypes } from '../libs/video/PanelGroupTypes';
import { documentIn, type StoredDocument, textIn } from '../types/StoredDocument';
import { getServerKey } from '../types/StoreUtils';
import { forgetWithOwner } from './owners';
import { PersistedStoreModel } from './PersistedStoreModel';

/** Of the tour of an earlier run only the id is known. */
type ActiveTour = { id: string; tour?: KZWEB2.Tour; isPlaying: boolean };

type State = {
  /** By server key, as are the folders. */
  tours: Readonly<Record<string, readonly KZWEB2.Tour[]>>;
  folders: Readonly<Record<string, readonly KZWEB2.TourFolder[]>>;
  /** By panel group. */
  active: Readonly<Record<string, ActiveTour>>;
  /** While the menu of a panel is open: what it is about must not change meanwhile. */
  isHeld: boolean;
};

/** The tours of the recorders, and those that are running. */
class TourStoreModel extends PersistedStoreModel<State> {
  constructor() {
    super(
      { tours: {}, folders: {}, active: {}, isHeld: false },
      TourStoreModel.storageKey,
      TourActions.loadStorageData,
    );
    this.bindListeners({
      onFetchToursSuccess: TourActions.fetchToursSuccess,
      onSetTour: TourActions.setTour,
      onPauseTour: TourActions.pauseTour,
      onResumeTour: TourActions.resumeTour,
      onRemoveTour: TourActions.removeTour,
      onSetContextMenuDisplay: ApplicationActions.setContextMenuDisplay,
    });
    forgetWithOwner(this, 'tours', 'folders');
  }

  onLoadStorageData(document: StoredDocument) {
    const id = textIn(documentIn(document, 'current'), 'id');
    this.setState({ active: id ? { [PanelGroupTypes.live]: { id, isPlaying: true } } : {} });
  }

  onFetchToursSuccess({ server, tours, tourFolders }: FetchedTours) {
    const key = getServerKey(server);
    this.setState({
      tours: { ...this.state.tours, [key]: tours },
      folders: { ...this.state.folders, [key]: tourFolders },
    });
  }

  onSetTour({ id, tour, itemId }: StartedTour) {
    this.setState({ active: { ...this.state.active, [id]: { id: itemId, tour, isPlaying: true } } });
  }

  onPauseTour(groupId: string) {
    this.#setPlaying(groupId, false);
  }

  onResumeTour(groupId: string) {
    this.#setPlaying(groupId, true);
  }

  onRemoveTour(groupId: string) {
    if (!this.state.active[groupId]) return this.preventChange();
    this.setState({ active: omit(this.state.active, [groupId]) });
  }

  onSetContextMenuDisplay(isHeld: boolean) {
    this.setState({ isHeld });
  }

  #setPlaying(groupId: string, isPlaying: boolean) {
    const { active } = this.state;
    const running = active[groupId];
    if (!running) return this.preventChange();
    this.setState({ active: { ...active, [groupId]: { ...running, isPlaying } } });
  }

  static readonly storageKey = 'tours';

  static toStorageData(): StoredDocument {
    const id = TourStore.getActiveTourId(PanelGroupTypes.live);
    return id ? { current: { id } } : {};
  }

  static toExportData(): StoredDocument {
    return TourStore.toStorageData();
  }

  /** The tour's folders and name, by which it is known on every recorder. */
  static generateHistoryName(tour: KZWEB2.Tour): string {
    return getPathId(tour, TourStore.getState().folders);
  }

  static getTour(id: string): KZWEB2.Tour | undefined {
    const { tours, folders } = TourStore.getState();
    return findByPathId(tours, folders, id);
  }

  static getActiveTour(groupId: string): KZWEB2.Tour | undefined {
    return TourStore.getState().active[groupId]?.tour;
  }

  static getActiveTourId(groupId: string): string | undefined {
    return TourStore.getState().active[groupId]?.id;
  }

  static isTourPlaying(groupId: string): boolean {
    const { active, isHeld } = TourStore.getState();
    return !isHeld && (active[groupId]?.isPlaying ?? false);
  }
}

const TourStore = appFlux.createStore(TourStoreModel, 'TourStore');
export default TourStore;
