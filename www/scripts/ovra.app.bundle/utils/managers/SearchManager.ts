import ApplicationActions from '../../actions/ApplicationActions';
import PanelActions from '../../actions/PanelActions';
import SearchActions, { type SearchRequest } from '../../actions/SearchActions';
import ServerActions, { type ServerLogin } from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
import { repeatLostLogOuts } from '../../actions/searchSessions';
import { type ActionReference, appFlux } from '../../libs/appFlux';
import { runLater } from '../../libs/flux/runLater';
import ApplicationStore from '../../stores/ApplicationStore';
import { keepsSearch } from '../../stores/application/pages';
import SearchStore from '../../stores/SearchStore';
import { getServerKey } from '../../types/StoreUtils';
import { endSearch } from '../search/endSearch';
import type { SearchRun } from '../search/SearchRun';

/** What may take the recorder away from a search. The search store decides about that. */
const DISCONNECTIONS: readonly ActionReference[] = [
  ServerActions.disableServer,
  ServerActions.dropServer,
  ServerActions.updateServerSettings,
  ServiceActions.disableService,
  ServiceActions.deleteService,
  ServiceActions.setUserData,
  ApplicationActions.resetAllData,
];

/** What may end the successor of a search. The search store decides about that, too. */
const DEPARTURES: readonly ActionReference[] = [
  SearchActions.searchFailed,
  SearchActions.setSpeedSearch,
  PanelActions.seekToTime,
];

type Begun = { ending: AbortController; run: Promise<SearchRun> };

/** Owns the current search: sees to it that it runs, and that it ends with all that it has opened. */
export class SearchManager {
  #current: Begun | undefined;
  /** Takes the place of the current one once it has answered, unless the user goes elsewhere in that. */
  #successor: Begun | undefined;
  /** The pages over which the user has come to the present one. */
  #way = ApplicationStore.getState().pageHistory;
  readonly #unsubscribes = [
    appFlux.listenTo(SearchActions.getSearch, (request) => this.#search(request)),
    appFlux.listenTo(SearchActions.searchRetrieved, ({ isSuccessor }) => isSuccessor && this.#succeed()),
    ...DEPARTURES.map((action) =>
      appFlux.listenTo(action, () => SearchStore.hasSuccessor() || this.#endSuccessor()),
    ),
    appFlux.listenTo(SearchActions.seekLegacySearch, (seek) => tell(this.#current, (run) => run.seek(seek))),
    appFlux.listenTo(SearchActions.setSearch, () => tell(this.#current, (run) => run.endUnused())),
    appFlux.listenTo(SearchActions.clearSearch, () => this.#end()),
    appFlux.listenTo(ServerActions.performLoginSuccess, (login) => this.#followLogin(login)),
    appFlux.listenTo(ServerActions.checkSessionSuccess, ({ server }) => repeatLostLogOuts(server)),
    ...DISCONNECTIONS.map((action) =>
      appFlux.listenTo(action, () => SearchStore.isActive() || this.#abandon()),
    ),
    appFlux.listenTo(ApplicationActions.resetConnection, () => this.#abandon()),
    ApplicationStore.listen(() => this.#followApplication()),
  ];

  cleanup(): void {
    for (const unsubscribe of this.#unsubscribes) unsubscribe();
    this.#end();
  }

  #search(request: SearchRequest): void {
    if (request.isSuccessor) {
      this.#endSuccessor();
      this.#successor = begin(request);
    } else if (!request.isContinousSearch) {
      this.#end();
      this.#current = begin(request);
    }
    tell(request.isSuccessor ? this.#successor : this.#current, (run) => run.search(request));
  }

  #succeed(): void {
    this.#current?.ending.abort();
    this.#current = this.#successor;
    this.#successor = undefined;
  }

  #followLogin({ server }: ServerLogin): void {
    if (SearchStore.getItems()[0]?.serverKey !== getServerKey(server)) return;
    for (const begun of [this.#current, this.#successor]) {
      // Without a name and a password a log-in succeeds in a dead spot, too, where a search that is opened anew would fail.
      tell(begun, (run) => (server.isLoggedIn() ? run.reopen() : run.keepAlive()));
    }
  }

  #followApplication(): void {
    const { paused, pageHistory } = ApplicationStore.getState();
    const hasMoved = pageHistory.at(-1) !== this.#way.at(-1);
    if (paused || (hasMoved && !keepsSearch(pageHistory))) this.#abandon();
    this.#way = pageHistory;
  }

  /** Ends the search at once, as the log-in may end next, and tells everybody when the dispatch is over. */
  #abandon(): void {
    if (!this.#current) return;
    this.#end();
    const abandoned = SearchStore.getItems();
    const way = this.#way;
    runLater(() => SearchStore.getItems() === abandoned && endSearch(way));
  }

  #end(): void {
    this.#endSuccessor();
    this.#current?.ending.abort();
    this.#current = undefined;
  }

  #endSuccessor(): void {
    this.#successor?.ending.abort();
    this.#successor = undefined;
  }
}

/** The larger half of a search comes with the first one. */
function begin(request: SearchRequest): Begun {
  const ending = new AbortController();
  const run = import('../search/SearchRun').then(({ SearchRun }) => {
    ending.signal.throwIfAborted(); // nothing would end it any more
    return new SearchRun(request, ending);
  });
  return { ending, run };
}

/** Does nothing where there is no search, or where it ends before the code is there. */
async function tell(begun: Begun | undefined, order: (run: SearchRun) => unknown): Promise<void> {
  if (!begun) return;
  const { ending, run: loading } = begun;
  const run = await loading.catch(() => undefined);
  if (ending.signal.aborted) return;
  if (run) {
    order(run);
  } else {
    ending.abort();
    SearchActions.searchFailed(KZ._('An error occurred.'));
  }
}
