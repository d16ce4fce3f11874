import { steadyNow } from '@brinmoor/chain';
import { type Clock, deviceClock } from '@brinmoor/recordings';
import * as KZWEB2 from '../../api-v2';
import { isRetrieving } from '../../api-v2/video/isRetrieving';
import ApplicationActions from '../actions/ApplicationActions';
import PanelActions, { type PanelSeek } from '../actions/PanelActions';
import SearchActions, {
  type CheckedSearch,
  type ReopenedSearch,
  type SearchReach,
  type SearchResult,
  type StartedSearch,
} from '../actions/SearchActions';
import ServerActions from '../actions/ServerActions';
import ServiceActions from '../actions/ServiceActions';
import { appFlux, StoreModel } from '../libs/appFlux';
import { type RequestStatusType, RequestStatusTypes } from '../libs/RequestStatusTypes';
import type { Finding } from '../libs/search/Coverage';
import { COLD_VIDEO } from '../libs/search/coldVideo';
import type { Metadata, MetadataType } from '../libs/search/Metadata';
import { dateTimeText, formatString } from '../libs/UiUtils';
import { PanelGroupTypes } from '../libs/video/PanelGroupTypes';
import type { ArchiveTarget } from '../types/ArchiveTarget';
import type { Camera } from '../types/Camera';
import { isCamera, type SearchItem } from '../types/SearchItem';
import { getServerKey, getServiceKey, isOwnedBy } from '../types/StoreUtils';
import { isLegacySearch } from './aggregators/isLegacySearch';
import ClockStore from './ClockStore';
import { whenSwitchedOff } from './owners';
import ServiceStore from './ServiceStore';

/** One of the recorder searches that make up a search: each widening of the span adds one. */
export type SearchIdEntry = {
  start: Date;
  end: Date;
  /** Null where nothing of the recorder was searched. */
  searchId: string | null;
  search: KZWEB2.Search | null;
  /** A value of `SearchStatusType`. */
  status: number;
};

type State = {
  items: readonly SearchItem[];
  metadata: Metadata | null;
  searchRequestState: RequestStatusType;
  reach: SearchReach;
  /** Whether the search was widened as far as it goes, and has found nothing to play. */
  hasGivenUp: boolean;
  /** When the user asked for it, by the clock of the recorder where that is ahead. */
  askedAt: Date | null;
  /** The same by `steadyNow`. */
  begunAt: number;
  /** The span that the timeline shows. */
  displayStart: Date | null;
  displayEnd: Date | null;
  metadataDisplay: boolean;
  speedSearch: boolean;
  speedSearchTime: Date | null;
  errorMessage: string | null;
  /** What the user has yet to be told, oldest first. */
  warnings: readonly string[];
  /** What is said only once of a search, and was. */
  saidWarnings: readonly string[];
  /** By which the user reads all its times. */
  clock: Clock;
  /** Where playback stands, or will stand as soon as the players are there. */
  time: Date | null;
  /** Where the players stand. */
  playerTime: Date | null;
  /** Whether an older web service is on its way to another time. Until then the players tell of the one before. */
  isSeeking: boolean;
  archiveTarget: ArchiveTarget | null;
  search: KZWEB2.Search | null;
  isContinousSearch: boolean;
  searchIds: readonly SearchIdEntry[];
  /** Why the recorder has stopped handing over what it has found. */
  retrievalFault: KZWEB2.SearchStatus | null;
  /** The search that takes the place of this one once it has answered. */
  successor: State | null;
};

const initialState: State = {
  items: [],
  metadata: null,
  searchRequestState: RequestStatusTypes.notRequested,
  reach: 'everywhere',
  hasGivenUp: false,
  askedAt: null,
  begunAt: 0,
  displayStart: null,
  displayEnd: null,
  metadataDisplay: false,
  speedSearch: false,
  speedSearchTime: null,
  errorMessage: null,
  warnings: [],
  saidWarnings: [],
  clock: deviceClock,
  time: null,
  playerTime: null,
  isSeeking: false,
  archiveTarget: null,
  search: null,
  isContinousSearch: false,
  searchIds: [],
  retrievalFault: null,
  successor: null,
};

const CLOUD_FAILURE = KZ.N_('An error occurred while searching the cloud archive.');

const { unknown, complete, errorSpace, errorUnknown } = KZWEB2.SearchStatusType;

const createEntry = (start: Date, end: Date, search: KZWEB2.Search | null): SearchIdEntry => {
  const searchId = search?.searchId || null;
  return { start, end, searchId, search, status: searchId ? unknown : complete };
};

/** What is known of a search before it has answered. */
const begin = ({ items, start, end, ...request }: StartedSearch): State => ({
  ...initialState,
  items,
  displayStart: start,
  displayEnd: end,
  askedAt: ClockStore.getLatest(items[0]?.serverKey),
  begunAt: steadyNow(),
  reach: request.reach ?? 'everywhere',
  time: request.playFrom ?? start,
  playerTime: start,
  clock: request.clock ?? deviceClock,
  archiveTarget: request.archiveTarget ?? null,
  searchRequestState: RequestStatusTypes.pending,
  warnings: request.isReduced ? [KZ._('Some sources were left out of this search.')] : [],
});

/** The one search for recorded video that is being made or played. Its dates are instants. */
class SearchStoreModel extends StoreModel<State> {
  constructor() {
    super(initialState);
    this.bindListeners({
      onGetSearch: SearchActions.getSearch,
      onSearchRetrieved: SearchActions.searchRetrieved,
      onArchiveRetrieved: SearchActions.archiveRetrieved,
      onSearchFailed: SearchActions.searchFailed,
      onSearchTimedOut: SearchActions.searchTimedOut,
      onGetStatusSuccess: SearchActions.getStatusSuccess,
      onSearchReopened: SearchActions.searchReopened,
      onSeekLegacySearchSuccess: SearchActions.seekLegacySearchSuccess,
      onSeekLegacySearchError: SearchActions.seekLegacySearchError,
      onClearSearch: SearchActions.clearSearch,
      onSeekToTime: PanelActions.seekToTime,
      onSetTime: SearchActions.setTime,
      onSetMetadataDisplay: SearchActions.setMetadataDisplay,
      onSetSearch: SearchActions.setSearch,
      onSetSearchRequestState: SearchActions.setSearchRequestState,
      onSetSpeedSearch: SearchActions.setSpeedSearch,
      onSetSpeedSearchTime: SearchActions.setSpeedSearchTime,
      onClearWarningMessage: SearchActions.clearWarningMessage,
      onClearErrorMessage: SearchActions.clearErrorMessage,
      recycle: ApplicationActions.resetAllData,
    });
    whenSwitchedOff(this, (ownerKeys) => this.#endWith(ownerKeys));
    this.bindAction(ServerActions.updateServerSettings, ({ server }) =>
      this.#endWith([getServerKey(server)]),
    );
    this.bindAction(ServiceActions.setUserData, ({ service }) => this.#endWith([getServiceKey(service)]));
  }

  onGetSearch(request: StartedSearch) {
    if (request.isContinousSearch) {
      const { start, end } = request;
      const { displayStart, displayEnd } = this.state;
      if (!SearchStore.isActive()) return this.preventChange();
      this.setState({
        displayStart: displayStart && displayStart < start ? displayStart : start,
        displayEnd: displayEnd && displayEnd > end ? displayEnd : end,
        errorMessage: null,
        speedSearch: false,
        isContinousSearch: true,
      });
      return;
    }
    const begun = begin(request);
    if (request.isSuccessor) {
      this.setState({
        successor: begun,
        time: begun.time,
        isSeeking: SearchStore.isLegacy(),
        speedSearch: false,
        errorMessage: null,
      });
    } else {
      this.#replaceWith(begun);
    }
  }

  onSearchRetrieved({ model, nvr: { search }, cloudArchive, ...result }: SearchResult) {
    const entry = createEntry(result.start, result.end, search);
    if (result.isContinousSearch) {
      const { metadata, searchIds } = this.state;
      if (!metadata) return this.preventChange();
      this.setState({
        metadata: model.joinedTo(metadata),
        searchIds: [...searchIds, entry],
        isContinousSearch: false,
      });
    } else {
      if (this.state.successor) this.#replaceWith(this.state.successor);
      this.setState({
        metadata: model,
        searchIds: [entry],
        search,
        archiveTarget: result.archiveTarget ?? null,
        ...(model.hasColdVideo && { searchRequestState: RequestStatusTypes.noResults }),
      });
    }
    if (!cloudArchive.success) this.#warnOnce(CLOUD_FAILURE);
    if (model.hasColdVideo) this.#warnOnce(COLD_VIDEO);
  }

  /** Nothing of the search before may show through this one, but for how its page is arranged. */
  #replaceWith(begun: State) {
    const { metadataDisplay } = this.state;
    this.setState({ ...begun, metadataDisplay });
  }

  onArchiveRetrieved(model: Metadata) {
    const { metadata } = this.state;
    if (!metadata) return this.preventChange();
    this.setState({ metadata: model.joinedTo(metadata), hasGivenUp: false });
    if (model.coverage.hasRefusal()) this.#warnOnce(CLOUD_FAILURE);
    if (model.hasColdVideo) this.#warnOnce(COLD_VIDEO);
  }

  onSearchReopened({ start, former, search, metadata, model }: ReopenedSearch) {
    const known = this.state.metadata;
    const entry = this.state.searchIds.find((one) => one.search === former.search && one.start === start);
    if (!known || !entry) return this.preventChange();
    this.#replaceEntry(entry, search);
    if (model) this.setState({ metadata: model.joinedTo(known), hasGivenUp: false });
    else this.setState({ metadata: known.withSession(metadata, former.metadata) });
  }

  /** What was found before stays, also where nothing more can be found. */
  onSearchFailed(reason: string) {
    const { successor, metadata, searchRequestState } = this.state;
    this.setState({ errorMessage: formatString(KZ._('The search has failed: {0}'), [reason]) });
    if (successor) this.#endSuccessor();
    else if (metadata) this.setState({ isContinousSearch: false });
    else this.setState({ searchRequestState: RequestStatusTypes.failed });
    if (metadata && searchRequestState === RequestStatusTypes.pending) this.#giveUp();
  }

  /** An older web service was on its way to the time of that search alone. */
  #endSuccessor() {
    if (this.state.successor) this.setState({ successor: null, isSeeking: false });
  }

  #giveUp() {
    this.setState({ searchRequestState: RequestStatusTypes.noResults, hasGivenUp: true });
  }

  onSearchTimedOut() {
    const { reach, time, metadata, clock } = this.state;
    this.#giveUp();
    if (!metadata?.coverage.isComplete()) return; // the panels say who hasn't answered
    if (metadata.hasColdVideo) return this.#warn(KZ._(COLD_VIDEO));
    if (metadata.coverage.hasRefusal()) return; // and who refuses to
    const { start, end } = metadata.coverage.span;
    const edges = [reach === 'later' ? time : start, reach === 'earlier' ? time : end];
    const describe = (withSeconds: boolean) =>
      edges.map((edge) => edge && dateTimeText(edge, withSeconds, clock));
    const [first, last] = describe(false);
    const span = describe(first === last);
    this.#warn(formatString(KZ._('No recordings were found between {0} and {1}.'), span));
  }

  onGetStatusSuccess({ search, status }: CheckedSearch) {
    if (!status) return this.preventChange();
    const isWhole = status.status === unknown && !isRetrieving(status);
    const searchIds = this.state.searchIds.map((entry) =>
      entry.searchId === search.searchId ? { ...entry, status: isWhole ? complete : status.status } : entry,
    );
    const hasStopped = status.status === errorUnknown || status.status === errorSpace;
    const isCurrent = searchIds.some(({ searchId }) => searchId === search.searchId);
    this.setState({ searchIds, ...(hasStopped && isCurrent && { retrievalFault: status }) });
  }

  /** Takes the place of the one that was played. */
  onSeekLegacySearchSuccess(search: KZWEB2.Search) {
    const entry = this.state.searchIds.find((one) => one.search === this.state.search);
    if (entry) this.#replaceEntry(entry, search);
  }

  #replaceEntry(former: SearchIdEntry, search: KZWEB2.Search) {
    const { time } = this.state;
    const isPlayed = former.search
      ? former.search === this.state.search
      : time && SearchStore.getCurrentSearchIdObj(time) === former;
    const { start, end } = former;
    this.setState({
      searchIds: this.state.searchIds.map((entry) =>
        entry === former ? createEntry(start, end, search) : entry,
      ),
      ...(isPlayed && {
        search,
        playerTime: this.state.time,
        isSeeking: false,
      }),
    });
  }

  /** The picture has stayed. */
  onSeekLegacySearchError() {
    this.setState({ time: this.state.playerTime, isSeeking: false });
    this.#warn(KZ._('The recording cannot be played from the chosen time.'));
  }

  /** The timeline of the next search begins where this one stood. */
  onClearSearch() {
    const { displayStart, displayEnd, time, speedSearchTime } = this.state;
    this.setState({ ...initialState, displayStart, displayEnd, time, speedSearchTime });
  }

  /**
   * Nobody waits for the players to tell of it, so that no time before the seek shows up once more. It also ends a drag, in
   * the same turn, since every panel hears of each change. Who goes elsewhere needs no other search, and plays what there is.
   */
  onSeekToTime({ id, time }: PanelSeek) {
    if (id !== PanelGroupTypes.search || !SearchStore.isActive()) return this.preventChange();
    this.setState({
      time,
      speedSearch: false,
      isSeeking: SearchStore.isLegacy(),
      successor: null,
      ...(this.state.metadata?.isPlayable() && {
        searchRequestState: RequestStatusTypes.succeeded,
        hasGivenUp: false,
      }),
    });
  }

  /** Before something was found, the players can only tell of the search before this one, or of where this one begins. */
  onSetTime(told: Date) {
    const { metadata, isSeeking, time, hasGivenUp } = this.state;
    if (!metadata || hasGivenUp) return this.preventChange();
    const playerTime = time?.getTime() === told.getTime() ? time : told; // no other date for the same time
    this.setState({ playerTime, ...(!isSeeking && { time: playerTime }) });
  }

  onSetMetadataDisplay(metadataDisplay: boolean) {
    this.setState({ metadataDisplay });
  }

  onSetSearch(search: KZWEB2.Search | null) {
    this.setState({ search });
  }

  onSetSearchRequestState(searchRequestState: RequestStatusType) {
    this.setState({ searchRequestState });
  }

  /** It begins where playback stands. Who drags goes elsewhere, as with a seek: another search would take the time away from them. */
  onSetSpeedSearch(speedSearch: boolean) {
    if (speedSearch) this.#endSuccessor();
    this.setState({ speedSearch, ...(speedSearch && { speedSearchTime: this.state.time }) });
  }

  onSetSpeedSearchTime(speedSearchTime: Date) {
    this.setState({ speedSearchTime });
  }

  onClearWarningMessage() {
    this.setState({ warnings: this.state.warnings.slice(1) });
  }

  onClearErrorMessage() {
    this.setState({ errorMessage: null, retrievalFault: null });
  }

  /** The page tells the user. */
  #warn(text: string) {
    const { warnings } = this.state;
    this.setState({ warnings: warnings.includes(text) ? warnings : [...warnings, text] });
  }

  /** An extension mustn't repeat what the search has said. */
  #warnOnce(key: string) {
    const { saidWarnings } = this.state;
    if (saidWarnings.includes(key)) return;
    this.setState({ saidWarnings: [...saidWarnings, key] });
    this.#warn(KZ._(key));
  }

  /** All that is searched lies on one recorder, so the first item tells. */
  #endWith(ownerKeys: readonly string[]) {
    const [first] = this.state.items;
    if (!first || !isOwnedBy(first.serverKey, ownerKeys)) return this.preventChange();
    this.recycle();
  }

  static getItems(): readonly SearchItem[] {
    return SearchStore.getState().items;
  }

  /** Where playback stands. It changes several times a second: select it only where it is shown. */
  static getTime(): Date | null {
    return SearchStore.getState().time;
  }

  /** Whether the searched recorder is behind an older web service, which has to search anew for each seek. */
  static isLegacy(): boolean {
    return SearchStore.getItems().some((item) => isCamera(item) && isLegacySearch(item));
  }

  static isSeeking(): boolean {
    return SearchStore.getState().isSeeking;
  }

  /** Whether the players stand at a time, or are on their way there. */
  static isAt(time: Date): boolean {
    const { isSeeking, time: target, playerTime } = SearchStore.getState();
    return (isSeeking ? target : playerTime)?.getTime() === time.getTime();
  }

  static getSpeedSearch(): boolean {
    return SearchStore.getState().speedSearch;
  }

  static getSpeedSearchTime(): Date | null {
    return SearchStore.getState().speedSearchTime;
  }

  /** The time that the user sees: that of the drag while one is going on. */
  static getShownTime(): Date | null {
    return SearchStore.getSpeedSearch() ? SearchStore.getSpeedSearchTime() : SearchStore.getTime();
  }

  /** By which all times of the search are shown. */
  static getClock(): Clock {
    return SearchStore.getState().clock;
  }

  static getArchiveTarget(): ArchiveTarget | null {
    return SearchStore.getState().archiveTarget;
  }

  static getDisplayStart(): Date | null {
    return SearchStore.getState().displayStart;
  }

  static getDisplayEnd(): Date | null {
    return SearchStore.getState().displayEnd;
  }

  static getErrorMessage(): string | null {
    return SearchStore.getState().errorMessage;
  }

  /** The next one that the user has yet to be told. */
  static getWarningMessage(): string | null {
    return SearchStore.getState().warnings[0] ?? null;
  }

  static getMetadata(): Metadata | null {
    return SearchStore.getState().metadata;
  }

  static getMetadataDisplay(): boolean {
    return SearchStore.getState().metadataDisplay;
  }

  /** The recorder's id of the search that is played. */
  static getNvrSearchId(): string | null {
    return SearchStore.getState().search?.searchId || null;
  }

  static getSearch(): KZWEB2.Search | null {
    return SearchStore.getState().search;
  }

  static getSearchRequestState(): RequestStatusType {
    return SearchStore.getState().searchRequestState;
  }

  static getSearchIds(): readonly SearchIdEntry[] {
    return SearchStore.getState().searchIds;
  }

  /** Whether the web service is still fetching frames of the search that is played. Older ones can't tell. */
  static isRetrieving(): boolean {
    const { search, searchIds } = SearchStore.getState();
    const status = searchIds.find(({ searchId }) => searchId && searchId === search?.searchId)?.status;
    const service = search?.server?.service;
    const canTell = service && ServiceStore.apiMethodSupported(service, 'KZWEB2.Search.getStatus');
    return status === unknown && canTell === true;
  }

  /** Whether there is a search, be it one that has failed. */
  static isActive(): boolean {
    return SearchStore.getSearchRequestState() !== RequestStatusTypes.notRequested;
  }

  /** Whether it can be played and listed. Until then it is being widened, and would end with its page. */
  static isReady(): boolean {
    const { metadata, searchRequestState } = SearchStore.getState();
    return metadata !== null && searchRequestState !== RequestStatusTypes.pending;
  }

  /** Whether another search is being made that is to take its place. */
  static hasSuccessor(): boolean {
    return SearchStore.getState().successor !== null;
  }

  static hasGivenUp(): boolean {
    return SearchStore.getState().hasGivenUp;
  }

  static getAskedAt(): Date | null {
    return SearchStore.getState().askedAt;
  }

  static getBegunAt(): number {
    return SearchStore.getState().begunAt;
  }

  static getIsContinousSearch(): boolean {
    return SearchStore.getState().isContinousSearch;
  }

  static getRetrievalFault(): KZWEB2.SearchStatus | null {
    return SearchStore.getState().retrievalFault;
  }

  /** Which recorder search covers a time. Where two meet, it is the later one. */
  static getCurrentSearchIdObj(time: Date): SearchIdEntry | undefined {
    const { searchIds } = SearchStore.getState();
    return (
      searchIds.find(({ start, end }) => start <= time && time < end) ??
      searchIds.find(({ end }) => end.getTime() === time.getTime())
    );
  }

  static getReach(): SearchReach {
    return SearchStore.getState().reach;
  }

  /** What is known of the time that the user sees, for a camera or for all that was searched. */
  static getShownFinding(camera?: Camera): Finding {
    const time = SearchStore.getShownTime();
    return (time && SearchStore.getMetadata()?.getFinding(time, camera)) ?? 'notSearched';
  }

  /** The address of a single picture of a searched camera. */
  static getUrlForFrameAtTime(
    camera: Camera,
    time: Date,
    width: number,
    height: number,
    quality: number,
  ): string | undefined {
    return SearchStore.getMetadata()?.getFrameAddress(camera, time, { width, height, quality });
  }

  /** Why a camera was recording at a time. */
  static getMetadataEventTypesForTime(camera: Camera, time: Date): readonly MetadataType[] {
    return SearchStore.getMetadata()?.getTypesAt(camera, time) ?? [];
  }
}

const SearchStore = appFlux.createStore(SearchStoreModel, 'SearchStore');
export default SearchStore;
