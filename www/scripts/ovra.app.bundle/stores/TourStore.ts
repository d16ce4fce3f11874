import type * as KZWEB2 from '../../api-v2';
import TourActions, { type StartedTour } from '../actions/TourActions';
import { appFlux } from '../libs/appFlux';
import { lateBound } from '../libs/lateBound';
import { PanelGroupTypes } from '../libs/PanelGroupTypes';
import { documentIn, type StoredDocument, textIn } from '../types/StoredDocument';
import { PersistedStoreModel } from './PersistedStoreModel';

/** Of the tour of an earlier run only the id is known. */
type ActiveTour = { id: string; tour?: KZWEB2.Tour; isPlaying: boolean };

type State = {
  /** By panel group. */
  active: Readonly<Record<string, ActiveTour>>;
};

/** The tours that are running. */
class TourStoreModel extends PersistedStoreModel<State> {
  constructor() {
    super({ active: {} }, TourStoreModel.storageKey, TourActions.loadStorageData);
    this.bindListeners({
      onSetTour: TourActions.setTour,
      onPauseTour: TourActions.pauseTour,
      onResumeTour: TourActions.resumeTour,
    });
  }

  onLoadStorageData(document: StoredDocument) {
    const id = textIn(documentIn(document, 'current'), 'id');
    this.setState({ active: id ? { [PanelGroupTypes.live]: { id, isPlaying: true } } : {} });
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

  static toExportData = (): StoredDocument => TourStore.toStorageData();

  static getActiveTour = (groupId: string): KZWEB2.Tour | undefined =>
    TourStore.getState().active[groupId]?.tour;
  static getActiveTourId = (groupId: string): string | undefined => TourStore.getState().active[groupId]?.id;
  static isTourPlaying = (groupId: string): boolean =>
    TourStore.getState().active[groupId]?.isPlaying ?? false;
}

const TourStore = appFlux.createStore(TourStoreModel, 'TourStore');
lateBound.TourStore = TourStore;
export default TourStore;
