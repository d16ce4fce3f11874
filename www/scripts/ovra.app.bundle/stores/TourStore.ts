import { mapValues, omit, union, uniqBy } from 'es-toolkit';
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
import { createTree } from '../libs/createTree';
import { type FolderTree, sortEntries, type TreeEntry } from '../libs/FolderTree';
import { alignFolderIds, type ByServerKey, mergeFolders } from '../libs/KZWEB2FolderUtil';
import { memoiseLast } from '../libs/memoiseLast';
import type { ListSortType } from '../libs/SortUtils';
import { getLiveId, isLiveAside, OWN_LIVE, PanelGroupTypes } from '../libs/video/PanelGroupTypes';
import { documentIn, idIn, type StoredDocument, textIn, textsIn } from '../types/StoredDocument';
import { awaitRecorders } from './awaitRecorders';
import { forgetWithOwner, whenDisconnected } from './owners';
import { PersistedStoreModel } from './PersistedStoreModel';
import ViewStore from './ViewStore';
import { withListOf } from './withListOf';

type ActiveTour = {
  id: string;
  /** The recorders or the web service whose tour and views are meant, since others may have different ones by the same names. */
  ownerKeys: readonly string[];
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
    whenDisconnected(this, () => this.#prepareLoss()); // as long as the steps are known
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
    if (id) this.#start(live, id, textsIn(current, 'ownerKeys'));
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
    const before = getTree();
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

  #keepLost(before: FolderTree<KZWEB2.Tour>) {
    const active = mapValues(this.state.active, (tour) => {
      const lost = tour && !findTour(tour) && findTour(tour, before);
      return lost ? { ...tour, lost } : tour;
    });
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

  onSetTour({ id, tour, itemId, ownerKeys }: StartedTour) {
    if (!tour) return this.preventChange();
    this.#start(id, itemId || TourStore.generateHistoryName(tour), ownerKeys);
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

  onShowEvent({ panels, tourId, ownerKeys }: EventContent) {
    this.onSetRestoreAction();
    // An event with the target of the one before changes nothing, and so leaves its tour.
    if (panels || tourId) this.setState({ active: omit(this.state.active, [live]) });
    if (tourId) this.#start(live, tourId, ownerKeys);
  }

  onRestoreLive() {
    if (!isLiveAside(this.state.active)) return this.preventChange();
    const { [OWN_LIVE]: own, ...others } = this.state.active;
    this.setState({ active: { ...others, [live]: own } });
  }

  #start(groupId: string, id: string, ownerKeys: readonly string[] = []) {
    const choices = this.state.choices + 1;
    const started = { id, ownerKeys, isPlaying: true, index: 0, progress: 0, choice: choices };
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

  /**
   * A tour goes on with those who share it by now, without the recorder that goes. Whoever has paused it goes on watching that step,
   * whatever that takes out of the tour.
   */
  #prepareLoss() {
    const active = mapValues(this.state.active, (tour, id) => {
      if (!tour) return tour;
      const away = tour.ownerKeys.filter((key) => !this.state.tours[key]);
      const ownerKeys = tour.ownerKeys.length > 0 ? union(listOwners(tour), away) : [];
      return {
        ...tour,
        ownerKeys,
        ...(!tour.isPlaying && { step: TourStore.getActiveTourItem(id) ?? tour.step }),
      };
    });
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
    const { id, ownerKeys } = TourStore.getState().active[getOwnLiveId()] ?? {};
    if (id) return { current: { id, ownerKeys } };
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
    return ownerKey ? getTree().findNear(id, [ownerKey]) : getTree().find(id);
  }

  /** Each tour of the recorders once. The very same tree until one changes. */
  static getTree(): FolderTree<KZWEB2.Tour> {
    return getTree();
  }

  /** Those of all recorders. The very same records until one changes. */
  static getTours(): readonly KZWEB2.Tour[] {
    return getTree().items;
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
    return active && (findTour(active) ?? active.lost);
  }

  /**
   * The view of a step, if some recorder has it: rather one that has the tour, since others may have different views by the same names.
   * An event shows none of others.
   */
  static getStepView(groupId: string, view: string): KZWEB2.View | undefined {
    const { active } = TourStore.getState();
    const { [groupId]: tour } = active;
    const owners = tour ? listOwners(tour) : [];
    const found = ViewStore.getTree().findNear(view, owners);
    const isAwaited = owners.some((key) => !ViewStore.getState().views[key]);
    if (found || isAwaited || (groupId === live && isLiveAside(active))) return found;
    return ViewStore.getView(view);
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

/**
 * The steps, each with the name of its view, and with that view itself where there are several by that name: sites that were set up alike
 * name theirs alike.
 */
const listSteps = ({ items }: KZWEB2.Tour, serverKey: string) =>
  items.flatMap(({ index, view }) => {
    const views = ViewStore.getTree();
    const found = views.find(view, [serverKey]);
    const hasNamesakes = found && views.getNamesakes(found).length > 0;
    return [[index, view] as const, ...(hasNamesakes ? [[`view of ${index}`, found] as const] : [])];
  });

const buildTree = memoiseLast(
  (tours: State['tours'], folders: State['folders'], _views: ByServerKey<KZWEB2.View>) =>
    createTree(tours, folders, listSteps, mergeTours),
);

const getTree = () => {
  const { tours, folders } = TourStore.getState();
  return buildTree(tours, folders, ViewStore.getState().views);
};

const findTour = ({ id, ownerKeys }: ActiveTour, tree = getTree()) => tree.find(id, ownerKeys);

/** The recorders that share a tour, or those that had it. */
function listOwners(active: ActiveTour): readonly string[] {
  const tour = findTour(active);
  return tour ? getTree().getOwnerKeys(tour) : active.ownerKeys;
}

const sortTours = memoiseLast((tree: FolderTree<KZWEB2.Tour>, sort?: ListSortType) =>
  sortEntries(tree.getEntries(), sort),
);
