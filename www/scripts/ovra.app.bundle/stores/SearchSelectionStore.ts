import { uniqWith } from 'es-toolkit';
import type * as KZWEB2 from '../../api-v2';
import { indexById } from '../../api-v2/server/find';
import SearchActions, { type SearchRequest, type SearchResult } from '../actions/SearchActions';
import SearchSelectionActions, {
  type InitialSearch,
  type SearchDate,
} from '../actions/SearchSelectionActions';
import ServerActions, { type FetchedCameras } from '../actions/ServerActions';
import ServiceActions from '../actions/ServiceActions';
import { appFlux } from '../libs/appFlux';
import {
  clientDateToGmtOffsetDate,
  getSelectionGmtOffset,
  gmtOffsetDateToClientDate,
} from '../libs/search/SearchUtils';
import { recorderCameraOf } from '../types/Camera';
import { isCamera, isCloudCopy, isSameItem, type SearchItem } from '../types/SearchItem';
import { documentsIn, flagIn, numberIn, type StoredDocument, textIn } from '../types/StoredDocument';
import { getServerKey, getServiceKey, isOwnedBy } from '../types/StoreUtils';
import { whenSwitchedOff } from './owners';
import { PersistedStoreModel } from './PersistedStoreModel';
import SearchStore from './SearchStore';

/** A previous search, as it is stored. */
export type SearchHistoryRecord = {
  /** The start of the selection in milliseconds since 1970, so with `useServerTime` no instant either. */
  start: number;
  useServerTime: boolean;
  items: readonly { name: string; key: string }[];
};

type State = {
  initialSearch: InitialSearch;
  searchDate: SearchDate;
  items: readonly SearchItem[];
  /** Newest first. */
  history: readonly SearchHistoryRecord[];
};

const MAX_HISTORY_ITEMS = 20;
const HOUR = 3_600_000;

function createInitialState(): State {
  const searchDate = { start: new Date(Date.now() - HOUR), useServerTime: false };
  return { initialSearch: { ...searchDate, items: [] }, searchDate, items: [], history: [] };
}

/** The search that is being set up or was made last, and those before it. */
class SearchSelectionStoreModel extends PersistedStoreModel<State> {
  /** What was chosen when the latest search began. */
  #searched: Pick<State, 'searchDate' | 'items'> | undefined;

  constructor() {
    super(createInitialState(), SearchSelectionStoreModel.storageKey, SearchSelectionActions.loadStorageData);
    this.bindListeners({
      onSetInitialSearch: SearchSelectionActions.setInitialSearch,
      onApplyInitialSearch: SearchSelectionActions.applyInitialSearch,
      onAddItem: SearchSelectionActions.addItem,
      onRemoveItem: SearchSelectionActions.removeItem,
      onSetItems: SearchSelectionActions.setItems,
      onSetSearchDate: SearchSelectionActions.setSearchDate,
      onRecordHistory: SearchSelectionActions.recordHistory,
      onClearHistory: SearchSelectionActions.clearHistory,
      onGetSearch: SearchActions.getSearch,
      onSearchRetrieved: SearchActions.searchRetrieved,
      onDeleteService: ServiceActions.deleteService,
    });
    this.bindAction(ServerActions.fetchCamerasSuccess, (fetched) => this.#followList(fetched));
    whenSwitchedOff(this, (ownerKeys) => this.#leave(ownerKeys));
    this.bindAction(ServerActions.updateServerSettings, ({ server }) => this.#leave([getServerKey(server)]));
    this.bindAction(ServiceActions.setUserData, ({ service }) => this.#leave([getServiceKey(service)]));
  }

  onLoadStorageData(document: StoredDocument) {
    const history = documentsIn(document, 'history').flatMap((record) => readRecord(record) ?? []);
    this.setState({ history: history.slice(0, MAX_HISTORY_ITEMS) });
  }

  onSetInitialSearch(initialSearch: InitialSearch) {
    this.#beginWith(initialSearch);
  }

  onApplyInitialSearch() {
    this.#beginWith(this.state.initialSearch);
  }

  onAddItem(item: SearchItem) {
    this.setState({ items: [...this.state.items, item] });
  }

  onRemoveItem(removed: SearchItem) {
    this.#keepItems((item) => !isSameItem(item, removed));
  }

  onSetItems(items: readonly SearchItem[]) {
    this.setState({ items });
  }

  onSetSearchDate(searchDate: SearchDate) {
    this.setState({ searchDate });
  }

  /** A search that was made before keeps its place. */
  onRecordHistory() {
    const { searchDate, items, history } = this.state;
    const record: SearchHistoryRecord = {
      start: searchDate.start.getTime(),
      useServerTime: searchDate.useServerTime,
      items: items.map(({ name, key }) => ({ name, key })),
    };
    if (history.some((known) => isSameSearch(known, record))) return this.preventChange();
    this.setState({ history: [record, ...history].slice(0, MAX_HISTORY_ITEMS) });
  }

  onClearHistory() {
    this.setState({ history: [] });
  }

  onGetSearch({ isContinousSearch }: SearchRequest) {
    if (!isContinousSearch) this.#searched = this.state;
    this.preventChange();
  }

  /**
   * What was searched is what the user finds on the way back, by the clock that the search shows, unless the next search
   * is being set up already.
   */
  onSearchRetrieved({ start, items, isContinousSearch }: SearchResult) {
    if (isContinousSearch) return this.preventChange();
    const { searchDate, items: chosen } = this.state;
    const useServerTime = SearchStore.getSearchGmtOffset() !== undefined;
    const gmtOffset = getSelectionGmtOffset({ items, useServerTime });
    const initialSearch = {
      start: clientDateToGmtOffsetDate(start, gmtOffset),
      useServerTime,
      items: uniqWith(items, isSameItem), // several views of one camera were searched as that camera
    };
    const before = this.#searched ?? this.state;
    const isChanged = before.searchDate !== searchDate || before.items !== chosen;
    if (isChanged) this.setState({ initialSearch });
    else this.#beginWith(initialSearch);
  }

  /** Here the copies in the cloud go as well. */
  onDeleteService(service: KZWEB2.Service) {
    this.#keepItems(({ serverKey }) => !isOwnedBy(serverKey, [getServiceKey(service)]));
  }

  #beginWith(initialSearch: InitialSearch) {
    const { start, useServerTime, items } = initialSearch;
    this.setState({ initialSearch, searchDate: { start, useServerTime }, items });
  }

  /** What a recorder or a web service holds can't be searched without it, but a copy in the cloud can. */
  #leave(ownerKeys: readonly string[]) {
    this.#keepItems((item) => isCloudCopy(item) || !isOwnedBy(item.serverKey, ownerKeys));
  }

  /** No search finds anything of a camera that was deleted. */
  #followList({ server, cameras }: FetchedCameras) {
    const serverKey = getServerKey(server);
    const isListed = indexById(cameras);
    this.#keepItems((item) => {
      const source = isCamera(item) && item.serverKey === serverKey && recorderCameraOf(item);
      return !source || isListed(source.sourceCamera.id) !== undefined;
    });
  }

  #keepItems(isKept: (item: SearchItem) => boolean) {
    const items = this.state.items.filter(isKept);
    if (items.length === this.state.items.length) return this.preventChange();
    this.setState({ items });
  }

  static readonly storageKey = 'searchSelection';

  static toStorageData(): StoredDocument {
    return { history: SearchSelectionStore.getHistory() };
  }

  static toExportData(): StoredDocument {
    return SearchSelectionStore.toStorageData();
  }

  /** What is to be searched, in the order in which it was chosen. */
  static getItems(): readonly SearchItem[] {
    return SearchSelectionStore.getState().items;
  }

  static getSearchDate(): SearchDate {
    return SearchSelectionStore.getState().searchDate;
  }

  /** The recorder's offset in hours in which the start is meant; nothing for the time of this device. */
  static getGmtOffset(): number | undefined {
    const { items, searchDate } = SearchSelectionStore.getState();
    return getSelectionGmtOffset({ items, useServerTime: searchDate.useServerTime });
  }

  /** The instant at which the search is to begin. */
  static getStart(): Date {
    return gmtOffsetDateToClientDate(
      SearchSelectionStore.getSearchDate().start,
      SearchSelectionStore.getGmtOffset(),
    );
  }

  /** Whether nothing was chosen yet, and there is nothing to come back to either. */
  static isUntouched(): boolean {
    const { items, initialSearch } = SearchSelectionStore.getState();
    return items.length === 0 && initialSearch.items.length === 0;
  }

  static getHistory(): readonly SearchHistoryRecord[] {
    return SearchSelectionStore.getState().history;
  }
}

const SearchSelectionStore = appFlux.createStore(SearchSelectionStoreModel, 'SearchSelectionStore');
export default SearchSelectionStore;

const isSameSearch = (known: SearchHistoryRecord, { start, useServerTime, items }: SearchHistoryRecord) =>
  known.start === start &&
  known.useServerTime === useServerTime &&
  known.items.length === items.length &&
  known.items.every(({ key }) => items.some((item) => item.key === key));

/** Nothing for a damaged record. */
function readRecord(document: StoredDocument): SearchHistoryRecord | undefined {
  const start = numberIn(document, 'start');
  const items = documentsIn(document, 'items')
    .map((item) => ({ name: textIn(item, 'name'), key: textIn(item, 'key') }))
    .filter(({ key }) => key !== '');
  const isDate = start !== undefined && !Number.isNaN(new Date(start).getTime());
  return isDate && items.length > 0
    ? { start, useServerTime: flagIn(document, 'useServerTime'), items }
    : undefined;
}
