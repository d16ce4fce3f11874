import { mapValues, omit, uniqBy } from 'es-toolkit';
import * as KZWEB2 from '../../api-v2';
import EventMonitoringActions, { type EventContent } from '../actions/EventMonitoringActions';
import ServerActions from '../actions/ServerActions';
import TourActions, {
  type FetchedTours,
  type StartedTour,
  type TourPosition,
  type TourProgress,
} from '../actions/TourActions';
import { appFlux } from '../libs/appFlux';
import type { Copies } from '../libs/copies';
import { createTrees } from '../libs/createTrees';
import { type FolderTree, sortEntries, type TreeEntry } from '../libs/FolderTree';
import { alignFolderIds, type ByServerKey, mergeFolders } from '../libs/KZWEB2FolderUtil';
import { memoiseLast } from '../libs/memoiseLast';
import type { ListSortType } from '../libs/SortUtils';
import { getLiveId, isLiveAside, OWN_LIVE, PanelGroupTypes } from '../libs/video/PanelGroupTypes';
import { documentIn, idIn, type StoredDocument, textIn } from '../types/StoredDocument';
import { awaitRecorders } from './awaitRecorders';
import { forgetWithOwner, whenDisconnected } from './owners';
import { PersistedStoreModel } from './PersistedStoreModel';
import ViewStore from './ViewStore';
import { withListOf } from './withListOf';

type ActiveTour = {
  id: string;
  /** The recorder or web service whose tour and views are meant, where others may have different ones by the same names. */
  ownerKey?: string;
  /** Whether the user lets it play. */
  isPlaying: boolean;
  /** The step that is shown, by its place in the tour. */
  index: number;
  /** The step itself, where the tour has another one in its place by now, since a recorder has come or gone. */
  step?: KZWEB2.TourItem;
  /** The seconds for which it has been shown. */
  progress: number;
  /** Another number each time that the user has chosen a tour or a step, be it the one that is shown already. */
  choice: number;
  /** As it was last listed, where it was deleted or renamed meanwhile: whoever watches it hasn't ended it. */
  lost?: KZWEB2.Tour;
};

/** How earlier versions stored the live tour. */
type OlderTour = { name: string; folderId: number };

type State = {
  /** As the recorders have them. */
  tours: ByServerKey<KZWEB2.Tour>;
  /** Folders of the same path have the same id on all recorders. */
  folders: ByServerKey<KZWEB2.TourFolder>;
  nextFolderId: number;
  /**
   * By panel group. The recorders may yet have to list the tour, or have lost it. While event monitoring has the live
   * page, that of the user's own view stands under `OWN_LIVE`, be it none.
   */
  active: Readonly<Record<string, ActiveTour | undefined>>;
  /** How often the user has chosen a tour or a step. */
  choices: number;
  /** Whether all tours stand still, whatever the user has said. */
  isHeld: boolean;
  /** Plays as soon as a recorder lists it. */
  olderTour?: OlderTour;
};

const { live } = PanelGroupTypes;

/** The tours of the recorders, and those that are running. */
class TourStoreModel extends PersistedStoreModel<State> {
  constructor() {
    super(
      { tours: {}, folders: {}, nextFolderId: 0, active: {}, choices: 0, isHeld: false },
      TourStoreModel.storageKey,
      TourActions.loadStorageData,
    );
    this.bindListeners({
      onFetchToursSuccess: TourActions.fetchToursSuccess,
      onSetTour: TourActions.setTour,
      onPauseTour: TourActions.pauseTour,
      onResumeTour: TourActions.resumeTour,
      onHoldTours: TourActions.holdTours,
      onNextView: TourActions.nextView,
      onPreviousView: TourActions.previousView,
      onSetTourDisplayIndex: TourActions.setTourDisplayIndex,
      onUpdateTourProgress: TourActions.updateTourProgress,
      onRemoveTour: TourActions.removeTour,
      onSetRestoreAction: EventMonitoringActions.setRestoreAction,
      onShowEvent: EventMonitoringActions.showEvent,
      onRestoreLive: EventMonitoringActions.restoreLive,
    });
    whenDisconnected(this, () => this.#holdPaused()); // as long as the steps are known
    forgetWithOwner(this, 'tours', 'folders');
    awaitRecorders(this);
    for (const action of [
      ServerActions.disableServer,
      ServerActions.disconnectServer,
      ServerActions.performLogout,
    ]) {
      this.bindAction(action, () => this.#beginAnew());
    }
  }

  onLoadStorageData(document: StoredDocument) {
    const current = documentIn(document, 'current');
    const [id, name] = [textIn(current, 'id'), textIn(current, 'name')];
    const folderId = Number.parseInt(`${idIn(current, 'folderId')}`, 10);
    if (id) this.#start(live, id, textIn(current, 'ownerKey') || undefined);
    else if (name && !Number.isNaN(folderId)) this.setState({ olderTour: { name, folderId } });
    else this.preventChange();
  }

  /** Whoever holds the tours lets them go themselves. */
  override onResetAllData() {
    const { isHeld } = this.state;
    super.onResetAllData();
    this.setState({ isHeld });
  }

  onFetchToursSuccess({ server, tours, tourFolders }: FetchedTours) {
    const { state } = this;
    const nextFolderId = alignFolderIds(state.folders, tourFolders, state.nextFolderId);
    const before = getTrees();
    const steps = mapValues(state.active, (tour, id) => TourStore.getActiveTourItem(id) ?? tour?.step);
    this.setState({
      tours: withListOf(server, tours, state.tours),
      folders: withListOf(server, tourFolders, state.folders),
      nextFolderId,
    });
    this.#keepLost(before);
    this.#keepSteps(steps);
    const { olderTour } = state;
    const found = tours.find(
      ({ name, folder }) => name === olderTour?.name && (folder?.id ?? 0) === olderTour.folderId,
    );
    if (found) this.#start(getOwnLiveId(), getTree().getId(found));
  }

  #keepLost(before: ReturnType<typeof getTrees>) {
    const isLost = ({ id, ownerKey }: ActiveTour) =>
      before(ownerKey).find(id) && !TourStore.getTour(id, ownerKey);
    if (!Object.values(this.state.active).some((tour) => tour && isLost(tour))) return;
    const active = mapValues(this.state.active, (tour) =>
      tour && isLost(tour) ? { ...tour, lost: before(tour.ownerKey).find(tour.id) } : tour,
    );
    this.setState({ active });
  }

  /** Nobody sees a step end early, or under the name of another one, since a recorder has listed its part of the tour late. */
  #keepSteps(steps: Readonly<Record<string, KZWEB2.TourItem | undefined>>) {
    const active = mapValues(this.state.active, (tour, id) => {
      const { [id]: step } = steps;
      if (!tour || !step || (tour.isPlaying && !TourStore.getStepView(id, step.view))) return tour;
      const items = TourStore.getActiveTour(id)?.items ?? [];
      const place = items.findIndex(({ index, view }) => index === step.index && view === step.view);
      return place < 0 ? { ...tour, step } : { ...tour, step: undefined, index: place };
    });
    this.setState({ active });
  }

  onSetTour({ id, tour, itemId, ownerKey }: StartedTour) {
    if (!tour) return this.preventChange();
    this.#start(id, itemId || TourStore.generateHistoryName(tour), ownerKey);
  }

  onPauseTour(groupId: string) {
    this.#change(groupId, { isPlaying: false });
  }

  onResumeTour(groupId: string) {
    this.#change(groupId, { isPlaying: true });
  }

  onHoldTours(isHeld: boolean) {
    this.setState({ isHeld });
  }

  onNextView(groupId: string) {
    this.#step(groupId, 1);
  }

  onPreviousView(groupId: string) {
    this.#step(groupId, -1);
  }

  onSetTourDisplayIndex({ panelGroupId, index }: TourPosition) {
    this.#goTo(panelGroupId, index);
  }

  onUpdateTourProgress({ id, progress }: TourProgress) {
    this.#change(id, { progress });
  }

  onRemoveTour(groupId: string) {
    const isAwaited = groupId === live && this.state.olderTour !== undefined;
    if (!this.state.active[groupId] && !isAwaited) return this.preventChange();
    this.setState({ active: omit(this.state.active, [groupId]) });
    if (isAwaited) this.setState({ olderTour: undefined });
  }

  onSetRestoreAction() {
    if (isLiveAside(this.state.active)) return this.preventChange();
    const { [live]: own, ...others } = this.state.active;
    this.setState({ active: { ...others, [OWN_LIVE]: own } });
  }

  onShowEvent({ panels, tourId, ownerKey }: EventContent) {
    this.onSetRestoreAction();
    // An event with the target of the one before changes nothing, and so leaves its tour.
    if (panels || tourId) this.setState({ active: omit(this.state.active, [live]) });
    if (tourId) this.#start(live, tourId, ownerKey);
  }

  onRestoreLive() {
    if (!isLiveAside(this.state.active)) return this.preventChange();
    const { [OWN_LIVE]: own, ...others } = this.state.active;
    this.setState({ active: { ...others, [live]: own } });
  }

  #start(groupId: string, id: string, ownerKey?: string) {
    const choices = this.state.choices + 1;
    const started = { id, ownerKey, isPlaying: true, index: 0, progress: 0, choice: choices };
    this.setState({ active: { ...this.state.active, [groupId]: started }, choices });
    if (groupId === live || groupId === OWN_LIVE) this.setState({ olderTour: undefined });
  }

  #step(groupId: string, direction: 1 | -1) {
    const choices = this.state.choices + 1;
    const neighbour = TourStore.getActiveTourDisplayIndex(groupId) + direction;
    this.#goTo(groupId, findStep(groupId, neighbour, direction), { choice: choices });
    this.setState({ choices });
  }

  /** Beyond either end the tour goes on at the other. */
  #goTo(groupId: string, index: number, fields?: Partial<ActiveTour>) {
    const last = (TourStore.getActiveTour(groupId)?.items.length ?? 0) - 1;
    if (last < 0) return this.preventChange();
    this.#change(groupId, { ...fields, step: undefined, index: index > last ? 0 : index < 0 ? last : index });
  }

  /** Whoever has paused a tour goes on watching that step, whatever the recorder that goes takes out of the tour. */
  #holdPaused() {
    const active = mapValues(this.state.active, (tour, id) =>
      tour && !tour.isPlaying ? { ...tour, step: TourStore.getActiveTourItem(id) ?? tour.step } : tour,
    );
    this.setState({ active });
  }

  /** The steps of a tour may be others without the recorder that goes. */
  #beginAnew() {
    const active = mapValues(this.state.active, (tour) => {
      if (!tour) return tour;
      return tour.isPlaying
        ? { ...omit(tour, ['lost', 'step']), index: 0, progress: 0 }
        : omit(tour, ['lost']);
    });
    this.setState({ active });
  }

  #change(groupId: string, fields: Partial<ActiveTour>) {
    const { active } = this.state;
    const tour = active[groupId];
    if (!tour) return this.preventChange();
    this.setState({ active: { ...active, [groupId]: { ...tour, ...fields } } });
  }

  static readonly storageKey = 'tours';

  static toStorageData(): StoredDocument {
    const { olderTour } = TourStore.getState();
    const { id, ownerKey } = TourStore.getState().active[getOwnLiveId()] ?? {};
    if (id) return { current: { id, ...(ownerKey && { ownerKey }) } };
    return olderTour ? { current: olderTour } : {};
  }

  static toExportData(): StoredDocument {
    return TourStore.toStorageData();
  }

  /** The tour's folders and name, by which it is known on every recorder. */
  static generateHistoryName(tour: KZWEB2.Tour): string {
    return getTree().getId(tour);
  }

  /** @param ownerKey the recorder or web service that is meant, if one is: others may have another tour of that name */
  static getTour(id: string, ownerKey?: string): KZWEB2.Tour | undefined {
    return getTree(ownerKey).find(id);
  }

  /** Each tour of the recorders once. The very same tree until one changes. */
  static getTree(): FolderTree<KZWEB2.Tour> {
    return getTree();
  }

  /** Those of all recorders, or as one of them means them. The very same records until one changes. */
  static getTours(ownerKey?: string): readonly KZWEB2.Tour[] {
    return getTree(ownerKey).items;
  }

  /** The same in their folders. */
  static getSortedTours(sort?: ListSortType): readonly TreeEntry<KZWEB2.Tour>[] {
    return sortTours(getTree(), sort);
  }

  /** The folders of all recorders, among which those of a tour are found by their ids. */
  static getFolders(): readonly KZWEB2.TourFolder[] {
    return mergeFolders(TourStore.getState().folders);
  }

  /** Nothing also while no recorder has listed the tour yet. */
  static getActiveTour(groupId: string): KZWEB2.Tour | undefined {
    const active = TourStore.getState().active[groupId];
    return active && (TourStore.getTour(active.id, active.ownerKey) ?? active.lost);
  }

  /**
   * The recorder or web service whose view a step means: one that has the tour, since others may have different views by the same
   * names. Nothing where only others have such a view, which an event never shows.
   */
  static getActiveTourOwner(
    groupId: string,
    view = TourStore.getActiveTourItem(groupId)?.view ?? '',
  ): string | undefined {
    const { active } = TourStore.getState();
    const ownerKey = active[groupId]?.ownerKey;
    if (groupId === live && isLiveAside(active)) return ownerKey;
    const tour = TourStore.getActiveTour(groupId);
    const keys = ownerKey ? [ownerKey] : tour ? getTree().getOwnerKeys(tour) : [];
    return (
      keys.find((key) => ViewStore.getTree().findPicked(view, key)) ??
      keys.find((key) => !ViewStore.getState().views[key] || ViewStore.getView(view, key))
    );
  }

  /** The view of a step, if some recorder has it. */
  static getStepView(groupId: string, view: string): KZWEB2.View | undefined {
    return ViewStore.getView(view, TourStore.getActiveTourOwner(groupId, view));
  }

  static getActiveTourId(groupId: string): string | undefined {
    return TourStore.getState().active[groupId]?.id;
  }

  static getActiveTourPlayState(groupId: string): boolean {
    const { active, isHeld } = TourStore.getState();
    return !isHeld && (active[groupId]?.isPlaying ?? false);
  }

  /** Whether the user has paused the tour. Only they let it go on. */
  static isActiveTourPaused(groupId: string): boolean {
    return TourStore.getState().active[groupId]?.isPlaying === false;
  }

  /** In seconds. */
  static getActiveTourProgress(groupId: string): number {
    return TourStore.getState().active[groupId]?.progress ?? 0;
  }

  /** The place of the step that is shown. A tour that has been listed anew may have become shorter. */
  static getActiveTourDisplayIndex(groupId: string): number {
    const index = TourStore.getState().active[groupId]?.index ?? 0;
    return TourStore.getActiveTour(groupId)?.items[index] ? index : 0;
  }

  /** Another number after each choice of the user: what was chosen is to be shown from its beginning. */
  static getActiveTourChoice(groupId: string): number | undefined {
    return TourStore.getState().active[groupId]?.choice;
  }

  /** The step that is shown. */
  static getActiveTourItem(groupId: string): KZWEB2.TourItem | undefined {
    const tour = TourStore.getActiveTour(groupId);
    const { step } = TourStore.getState().active[groupId] ?? {};
    return tour && (step ?? tour.items[TourStore.getActiveTourDisplayIndex(groupId)]);
  }

  /** The seconds for which the step is to be shown. */
  static getActiveTourDwell(groupId: string): number {
    return TourStore.getActiveTourItem(groupId)?.dwell ?? 0;
  }
}

const TourStore = appFlux.createStore(TourStoreModel, 'TourStore');
export default TourStore;

/**
 * The first step of a group's tour whose view some recorder has. If none has any, it is the first one that was looked at. Beyond either end
 * the tour goes on at the other.
 *
 * @param start where to look first
 */
export function findStep(groupId: string, start: number, direction: 1 | -1 = 1): number {
  const { items = [] } = TourStore.getActiveTour(groupId) ?? {};
  const { length } = items;
  const places = items.map((_, offset) => (start + direction * offset + 2 * length) % length);
  return places.find((place) => TourStore.getStepView(groupId, items[place]?.view ?? '')) ?? places[0] ?? 0;
}

/** The group of the user's own live tour, wherever that is. */
const getOwnLiveId = () => getLiveId(TourStore.getState().active);

/** Of a tour that several recorders have, each adds the steps whose numbers are missing on those before it. */
const mergeTours = (copies: Copies<KZWEB2.Tour>): KZWEB2.Tour => {
  const [{ name, folder, description, service }] = copies;
  const items = uniqBy(
    copies.flatMap((tour) => tour.items),
    ({ index }) => index,
  );
  const ordered = items.toSorted((one, other) => one.index - other.index);
  return new KZWEB2.Tour(name, folder, ordered, description, service);
};

/** The steps, each with the name of its view, and with that view itself: sites that were set up alike name theirs alike. */
const listSteps = ({ items }: KZWEB2.Tour, serverKey: string) =>
  items.flatMap(({ index, view }): [place: unknown, content: unknown][] => {
    const found = ViewStore.getTree().findPicked(view, serverKey);
    return [[index, view], ...(found ? [[`view of ${index}`, found] as [string, KZWEB2.View]] : [])];
  });

const buildTrees = memoiseLast(
  (tours: State['tours'], folders: State['folders'], _views: ByServerKey<KZWEB2.View>) =>
    createTrees(tours, folders, listSteps, mergeTours),
);

const getTrees = () => {
  const { tours, folders } = TourStore.getState();
  return buildTrees(tours, folders, ViewStore.getState().views);
};

const getTree = (ownerKey?: string) => getTrees()(ownerKey);

const sortTours = memoiseLast((tree: FolderTree<KZWEB2.Tour>, sort?: ListSortType) =>
  sortEntries(tree.getEntries(), sort),
);
