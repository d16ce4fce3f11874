import { Clock, Moment } from '@brinmoor/recordings';
import SearchActions, { isNewSearch, type SearchRequest } from '../actions/SearchActions';
import SearchSelectionActions, {
  type InitialSearch,
  type SearchDate,
} from '../actions/SearchSelectionActions';
import { appFlux } from '../libs/appFlux';
import { getSelectionClock, USUAL_START } from '../libs/search/SearchUtils';
import { withoutCopyMark } from '../types/Camera';
import { isSameItem, type KeptItem, keepItem, type SearchItem } from '../types/SearchItem';
import { documentsIn, flagIn, numberIn, type StoredDocument, textIn } from '../types/StoredDocument';
import { findListedItem, isStillThere } from './aggregators/listedItems';
import { awaitRecorders } from './awaitRecorders';
import { PersistedStoreModel } from './PersistedStoreModel';

/** An item of a previous search. Those that were stored by earlier versions don't say of which type they are. */
export type PreviousItem = Omit<KeptItem, 'itemType'> & Partial<KeptItem>;

export type PreviousSearch = {
  /** Of those that were stored by earlier versions, with `useServerTime` only the digits are known: they count as picked. */
  start: Moment;
  useServerTime: boolean;
  items: readonly PreviousItem[];
};

type State = {
  initialSearch: InitialSearch;
  searchDate: SearchDate;
  items: readonly KeptItem[];
  /** Newest first. */
  history: readonly PreviousSearch[];
};

const MAX_HISTORY_ITEMS = 20;

const searchDate: SearchDate = { start: USUAL_START, useServerTime: false };
const initialState: State = {
  initialSearch: { ...searchDate, items: [] },
  searchDate,
  items: [],
  history: [],
};

/** The search that is being set up, and those that were made before. */
class SearchSelectionStoreModel extends PersistedStoreModel<State> {
  constructor() {
    super(initialState, SearchSelectionStoreModel.storageKey, SearchSelectionActions.loadStorageData);
    this.bindListeners({
      onSetInitialSearch: SearchSelectionActions.setInitialSearch,
      onTakeOverSearch: SearchSelectionActions.takeOverSearch,
      onApplyInitialSearch: SearchSelectionActions.applyInitialSearch,
      onAddItem: SearchSelectionActions.addItem,
      onRemoveItem: SearchSelectionActions.removeItem,
      onSetItems: SearchSelectionActions.setItems,
      onSetSearchDate: SearchSelectionActions.setSearchDate,
      onRecordHistory: SearchSelectionActions.recordHistory,
      onClearHistory: SearchSelectionActions.clearHistory,
      onGetSearch: SearchActions.getSearch,
    });
    awaitRecorders(this);
  }

  onLoadStorageData(document: StoredDocument) {
    const history = documentsIn(document, 'history').flatMap((record) => readRecord(record) ?? []);
    this.setState({ history: history.slice(0, MAX_HISTORY_ITEMS) });
  }

  onSetInitialSearch({ items, ...date }: InitialSearch) {
    this.#beginWith({ ...date, items: items.map(keepItem) });
  }

  /** What is still the same object as at the beginning is unchanged. */
  onTakeOverSearch({ items, ...date }: InitialSearch) {
    const { initialSearch, ...changed } = this.state;
    this.#beginWith({ ...date, items: items.map(keepItem) });
    if (changed.items !== initialSearch.items) this.setState({ items: changed.items });
    if (changed.searchDate.start !== initialSearch.start) this.setState({ searchDate: changed.searchDate });
  }

  onApplyInitialSearch() {
    this.#beginWith(this.state.initialSearch);
  }

  onAddItem(item: KeptItem) {
    this.setState({ items: [...SearchSelectionStore.getChosen(), keepItem(item)] });
  }

  onRemoveItem(item: KeptItem) {
    const removed = keepItem(item);
    this.setState({ items: this.state.items.filter((kept) => !isSameItem(kept, removed)) });
  }

  onSetItems(items: readonly KeptItem[]) {
    this.setState({ items: items.map(keepItem) });
  }

  onSetSearchDate(searchDate: SearchDate) {
    this.setState({ searchDate });
  }

  /** A search that was made before keeps its place. */
  onRecordHistory(start: Moment) {
    const { history } = this.state;
    const useServerTime = start.clock.isOfRecorder;
    const record = { start, useServerTime, items: SearchSelectionStore.getChosen() };
    if (history.some((known) => isSameSearch(known, record))) return this.preventChange();
    this.setState({ history: [record, ...history].slice(0, MAX_HISTORY_ITEMS) });
  }

  onClearHistory() {
    this.setState({ history: [] });
  }

  /** Whatever was changed until now is searched, or was given up for another search. */
  onGetSearch(request: SearchRequest) {
    if (!isNewSearch(request)) return this.preventChange();
    const { searchDate, items } = this.state;
    this.setState({ initialSearch: { ...searchDate, items } });
  }

  #beginWith(initialSearch: InitialSearch) {
    const { start, useServerTime, items } = initialSearch;
    this.setState({ initialSearch, searchDate: { start, useServerTime }, items });
  }

  static readonly storageKey = 'searchSelection';

  static toStorageData(): StoredDocument {
    return { history: SearchSelectionStore.getHistory().map(toDocument) };
  }

  static toExportData(): StoredDocument {
    return SearchSelectionStore.toStorageData();
  }

  /** What is to be searched, in the order in which it was chosen, also while its recorder is away. */
  static getChosen(): readonly KeptItem[] {
    return SearchSelectionStore.getState().items.filter(isStillThere);
  }

  /** The same as it is listed now, which is what can be searched of it. */
  static getItems(items = SearchSelectionStore.getState().items): readonly SearchItem[] {
    return items.flatMap((item) => findListedItem(item) ?? []);
  }

  static getSearchDate(): SearchDate {
    return SearchSelectionStore.getState().searchDate;
  }

  /** Where the search is to begin, by the clock that goes with what is to be searched. */
  static getStart(
    { start, useServerTime } = SearchSelectionStore.getSearchDate(),
    items = SearchSelectionStore.getItems(),
  ): Moment {
    const moment = typeof start === 'number' ? new Moment(new Date(Date.now() - start)) : start;
    return moment.on(getSelectionClock({ items, useServerTime }));
  }

  /** What "Reset" leads back to: the last search, if there was one. */
  static getInitialSearch(): { items: readonly SearchItem[]; start: Moment } {
    const { initialSearch } = SearchSelectionStore.getState();
    const items = SearchSelectionStore.getItems(initialSearch.items);
    return { items, start: SearchSelectionStore.getStart(initialSearch, items) };
  }

  /** Whether nothing was chosen yet, nor another start, and there is nothing to come back to either. */
  static isUntouched(): boolean {
    const { items, initialSearch, searchDate } = SearchSelectionStore.getState();
    return searchDate.start === initialSearch.start && ![...items, ...initialSearch.items].some(isStillThere);
  }

  static getHistory(): readonly PreviousSearch[] {
    return SearchSelectionStore.getState().history;
  }
}

const SearchSelectionStore = appFlux.createStore(SearchSelectionStoreModel, 'SearchSelectionStore');
export default SearchSelectionStore;

type NewRecord = PreviousSearch & { items: readonly KeptItem[] };

const isSameSearch = (known: PreviousSearch, { start, useServerTime, items }: NewRecord) =>
  known.start.on(start.clock).instant.getTime() === start.instant.getTime() &&
  known.useServerTime === useServerTime &&
  known.items.length === items.length &&
  known.items.every(({ key, itemType }) =>
    items.some((item) => item.key === key && item.itemType === (itemType ?? item.itemType)),
  );

/** Earlier versions have stored no `gmtOffset`, and with `useServerTime` a start that this device's clock reads as the recorder's did. */
const toDocument = ({ start: { instant, clock, isPicked }, ...search }: PreviousSearch): StoredDocument => ({
  ...search,
  start: instant.getTime(),
  ...(!isPicked && { gmtOffset: clock.offset ?? null }),
});

/** Nothing for a damaged record. */
function readRecord(document: StoredDocument): PreviousSearch | undefined {
  const instant = new Date(numberIn(document, 'start') ?? Number.NaN);
  const clock = new Clock(numberIn(document, 'gmtOffset'));
  const items = documentsIn(document, 'items')
    .map(readItem)
    .filter(({ key }) => key !== '');
  if (Number.isNaN(instant.getTime()) || items.length === 0) return undefined;
  const start = new Moment(instant, clock, !('gmtOffset' in document));
  return { start, useServerTime: flagIn(document, 'useServerTime'), items };
}

function readItem(item: StoredDocument): PreviousItem {
  const itemType = (['camera', 'audio'] as const).find((type) => type === item.itemType);
  const key = withoutCopyMark(textIn(item, 'key'));
  return { name: textIn(item, 'name'), key, ...(itemType && { itemType }) };
}
