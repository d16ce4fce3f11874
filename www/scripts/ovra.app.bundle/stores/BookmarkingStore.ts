import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import BookmarkingActions, { type FetchedCases } from '../actions/BookmarkingActions';
import { appFlux, StoreModel } from '../libs/appFlux';
import { memoiseLast } from '../libs/memoiseLast';
import { getServerKey } from '../types/StoreUtils';
import { forgetWithOwner } from './owners';

type State = {
  /** By server key. They never change. */
  cases: Readonly<Record<string, readonly KZWEB2.Case[]>>;
};

/** The cases that gather bookmarks. One that is about a person has the key by which analytic rules know them. */
class BookmarkingStoreModel extends StoreModel<State> {
  constructor() {
    super({ cases: {} });
    this.bindListeners({
      onFetchCasesSuccess: BookmarkingActions.fetchCasesSuccess,
      onResetAllData: ApplicationActions.resetAllData,
    });
    forgetWithOwner(this, 'cases');
  }

  onFetchCasesSuccess({ server, cases }: FetchedCases) {
    this.setState({ cases: { ...this.state.cases, [getServerKey(server)]: cases } });
  }

  onResetAllData() {
    this.recycle();
  }

  /** Each once, with all recorders that hold it and the bookmarks on all of them. */
  static getCases(): readonly KZWEB2.Case[] {
    return getMerged(BookmarkingStore.getState().cases);
  }
}

const BookmarkingStore = appFlux.createStore(BookmarkingStoreModel, 'BookmarkingStore');
export default BookmarkingStore;

function mergeCases(caseLists: State['cases']): readonly KZWEB2.Case[] {
  const merged = new Map<string, KZWEB2.Case>();
  for (const { servers, guid, name, description, count } of Object.values(caseLists).flat()) {
    const known = merged.get(guid);
    if (known) {
      known.servers = [...known.servers, ...servers];
      known.count += count;
    } else {
      merged.set(guid, new KZWEB2.Case(servers, guid, name, description, count));
    }
  }
  return [...merged.values()];
}

const getMerged = memoiseLast(mergeCases);
