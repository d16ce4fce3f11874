import SearchSelectionActions, {
  type InitialSearch,
  type SearchDate,
} from '../actions/SearchSelectionActions';
import { appFlux } from '../libs/appFlux';
import { anHourAgo, getSelectionGmtOffset, gmtOffsetDateToClientDate } from '../libs/search/SearchUtils';
import { isSameItem, type KeptItem, type SearchItem } from '../types/SearchItem';
import { documentsIn, flagIn, numberIn, type StoredDocument, textIn } from '../types/StoredDocument';
import { findListedItem, isStillThere } from './aggregators/listedItems';
import { PersistedStoreModel } from './PersistedStoreModel';

/** An item of a previous search. Those that were stored by earlier versions don't say of which type they are. */
export type PreviousItem = Omit<KeptItem, 'itemType'> & Partial<KeptItem>;

/** A previous search, as it is stored. */
export type SearchHistoryRecord = {
  /** The start of the selection in milliseconds since 1970, so with `useServerTime` no instant either. */
  start: number;
  useServerTime: boolean;
  items: readonly PreviousItem[];
};

type State = {
  initialSearch: InitialSearch;
  searchDate: SearchDate;
  items: readonly KeptItem[];
  /** Newest first. */
  history: readonly SearchHistoryRecord[];
};

const MAX_HISTORY_ITEMS = 20;

function createInitialState(): State {
  const searchDate = { start: anHourAgo(), useServerTime: false };
  return { initialSearch: { ...searchDate, items: [] }, searchDate, items: [], history: [] };
}

/** The search that is being set up, and those that were made before. */
class SearchSelectionStoreModel extends PersistedStoreModel<State> {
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
    });
  }

  onLoadStorageData(document: StoredDocument) {
    const history = documentsIn(document, 'history').flatMap((record) => readRecord(record) ?? []);
    this.setState({ history: history.slice(0, MAX_HISTORY_ITEMS) });
  }

  onSetInitialSearch({ items, ...date }: InitialSearch) {
    this.#beginWith({ ...date, items: items.map(keep) });
  }

  onApplyInitialSearch() {
    this.#beginWith(this.state.initialSearch);
  }

  onAddItem(item: KeptItem) {
    this.setState({ items: [...SearchSelectionStore.getChosen(), keep(item)] });
  }

  onRemoveItem(removed: KeptItem) {
    this.setState({ items: this.state.items.filter((item) => !isSameItem(item, removed)) });
  }

  onSetItems(items: readonly KeptItem[]) {
    this.setState({ items: items.map(keep) });
  }

  onSetSearchDate(searchDate: SearchDate) {
    this.setState({ searchDate });
  }

  /** A search that was made before keeps its place. */
  onRecordHistory() {
    const { searchDate, history } = this.state;
    const record = {
      start: searchDate.start.getTime(),
      useServerTime: searchDate.useServerTime,
      items: SearchSelectionStore.getChosen(),
    };
    if (history.some((known) => isSameSearch(known, record))) return this.preventChange();
    this.setState({ history: [record, ...history].slice(0, MAX_HISTORY_ITEMS) });
  }

  onClearHistory() {
    this.setState({ history: [] });
  }

  #beginWith(initialSearch: InitialSearch) {
    const { start, useServerTime, items } = initialSearch;
    this.setState({ initialSearch, searchDate: { start, useServerTime }, items });
  }

  static readonly storageKey = 'searchSelection';

  static toStorageData(): StoredDocument {
    return { history: SearchSelectionStore.getHistory() };
  }

  static toExportData(): StoredDocument {
    return SearchSelectionStore.toStorageData();
  }

  /** What is to be searched, in the order in which it was chosen, also while its recorder is away. */
  static getChosen(): readonly KeptItem[] {
    return SearchSelectionStore.getState().items.filter(isStillThere);
  }

  /** The same as it is listed now, which is what can be searched of it. */
  static getItems(): readonly SearchItem[] {
    return SearchSelectionStore.getState().items.flatMap((item) => findListedItem(item) ?? []);
  }

  static getSearchDate(): SearchDate {
    return SearchSelectionStore.getState().searchDate;
  }

  /** The recorder's offset in hours in which the start is meant; nothing for the time of this device. */
  static getGmtOffset(): number | undefined {
    const { useServerTime } = SearchSelectionStore.getSearchDate();
    return getSelectionGmtOffset({ items: SearchSelectionStore.getItems(), useServerTime });
  }

  /** The instant at which the search is to begin. */
  static getStart(): Date {
    return gmtOffsetDateToClientDate(
      SearchSelectionStore.getSearchDate().start,
      SearchSelectionStore.getGmtOffset(),
    );
  }

  /** Whether nothing was chosen yet, nor another start, and there is nothing to come back to either. */
  static isUntouched(): boolean {
    const { items, initialSearch, searchDate } = SearchSelectionStore.getState();
    return searchDate.start === initialSearch.start && ![...items, ...initialSearch.items].some(isStillThere);
  }

  static getHistory(): readonly SearchHistoryRecord[] {
    return SearchSelectionStore.getState().history;
  }
}

const SearchSelectionStore = appFlux.createStore(SearchSelectionStoreModel, 'SearchSelectionStore');
export default SearchSelectionStore;

const keep = ({ itemType, key, name }: KeptItem): KeptItem => ({ itemType, key, name });

type NewRecord = SearchHistoryRecord & { items: readonly KeptItem[] };

const isSameSearch = (known: SearchHistoryRecord, { start, useServerTime, items }: NewRecord) =>
  known.start === start &&
  known.useServerTime === useServerTime &&
  known.items.length === items.length &&
  known.items.every(({ key, itemType }) =>
    items.some((item) => item.key === key && item.itemType === (itemType ?? item.itemType)),
  );

/** Nothing for a damaged record. */
function readRecord(document: StoredDocument): SearchHistoryRecord | undefined {
  const start = numberIn(document, 'start');
  const items = documentsIn(document, 'items')
    .map(readItem)
    .filter(({ key }) => key !== '');
  const isDate = start !== undefined && !Number.isNaN(new Date(start).getTime());
  return isDate && items.length > 0
    ? { start, useServerTime: flagIn(document, 'useServerTime'), items }
    : undefined;
}

function readItem(item: StoredDocument): PreviousItem {
  const itemType = (['camera', 'audio'] as const).find((type) => type === item.itemType);
  return { name: textIn(item, 'name'), key: textIn(item, 'key'), ...(itemType && { itemType }) };
}
