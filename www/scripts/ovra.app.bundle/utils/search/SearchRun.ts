import { Repetition } from '@brinmoor/chain';
import { PlaybackState } from '@brinmoor/renderer';
import { endingWith } from '@brinmoor/renderer/endingWith';
import { delay, throttle } from 'es-toolkit';
import type * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import PanelActions from '../../actions/PanelActions';
import SearchActions, {
  type LegacySeek,
  type SearchRequest,
  type SearchResult,
} from '../../actions/SearchActions';
import ServerActions from '../../actions/ServerActions';
import { endSearchSession } from '../../actions/searchSessions';
import { appFlux } from '../../libs/appFlux';
import { Logger } from '../../libs/Logger';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import APIFetchStore from '../../stores/APIFetchStore';
import ApplicationStore from '../../stores/ApplicationStore';
import { isCutOff } from '../../stores/aggregators/Service';
import { showsSearch } from '../../stores/application/pages';
import PanelStore from '../../stores/PanelStore';
import SearchStore from '../../stores/SearchStore';
import ServiceStore from '../../stores/ServiceStore';
import { isSearchable } from '../../types/ArchiveTarget';
import { getServerKey } from '../../types/StoreUtils';
import { checkLogin } from './checkLogin';
import { completeFromCloud } from './completeFromCloud';
import { logIn } from './createCloudArchiveSearch';
import { openBoth, openMetadata, openSearch } from './createNvrSearch';
import { endSearch } from './endSearch';
import { findRecordings, type Persist, readTimeline, type Sources, splitItems } from './findRecordings';
import { leaveSearch } from './leaveSearch';
import { SearchError, SearchRefusal } from './SearchError';

const logger = Logger.getLogger('Search');

/** Milliseconds before the second of four attempts, and the next ones: a short dead spot costs no search. */
const PAUSES = [500, 1500, 3000];

/** Milliseconds after which no further attempt begins: who was silent for so long won't answer the next one either. */
const ATTEMPTS_PERIOD = 20_000;

/** Milliseconds that a search waits for a new log-in. */
const LOGIN_PATIENCE = 10_000;

/** Milliseconds between two log-ins to a cloud archive: several panels notice that it has ended. */
const LOGIN_PAUSE = 5000;

/** Milliseconds, as the next one: soon enough to say that the rest of a recording will never come. */
const FETCH_SEARCH_STATUS_INTERVAL = 5000;
const KEEP_ALIVE_STATUS_INTERVAL = 20_000;

/** What is open on the recorder, and since which log-in: it ends with that. They are counted. */
type Opened = SearchResult['nvr'] & { login: number };

/** A span that was searched, with what is open for it on the recorder. */
type Range = Pick<SearchResult, 'items' | 'start' | 'end' | 'nvr'> & {
  /** Whether something can be played in it, or may be once everybody has answered. */
  hasEvents: boolean;
  /** Missing until the recorder has answered. */
  login?: number;
  /** Waits for the answer of a recorder that was slower than the cloud archive. */
  late?: () => Promise<Opened>;
};

/**
 * One search from its request to its end. It can be widened, opened anew after a log-in, and on older web services begun
 * anew at another time. Once it has ended, nobody hears of it any more, and all that it has opened ends with it.
 */
export class SearchRun {
  readonly #ending: AbortController;
  readonly #sources: Sources;
  #ranges: readonly Range[] = [];
  #login = 0;
  /** Is over once everybody knows of all that was searched so far. */
  #telling = Promise.resolve();
  /** Opens what is to take the place of something that is open. Only the newest counts. */
  #opening: { ending: AbortController; isReopening: boolean } | undefined;
  readonly #reopening: Repetition;
  /** The clips of a cloud archive fail once its log-in has ended. */
  readonly #renewCloudLogin = throttle(
    () => this.#sources.account && logIn(this.#sources.account, this.#ending.signal).catch(() => {}),
    LOGIN_PAUSE,
    { edges: ['leading'] },
  );

  /** @param ending aborted when the search is over; one that finds nothing to begin with does it by itself */
  constructor({ items, archiveTarget }: SearchRequest, ending: AbortController) {
    this.#ending = ending;
    const account = archiveTarget && isSearchable(archiveTarget) ? { target: archiveTarget } : undefined;
    this.#sources = { ...splitItems(items), account };
    this.#reopening = new Repetition({
      owner: items[0]?.serverKey ?? '',
      getState: () => (this.#opening?.isReopening ? 'asking' : this.#findLost() ? 'failed' : 'known'),
      ask: () => this.#reopenLost(),
    });
    const timers = [
      setInterval(() => this.#checkStatus(), FETCH_SEARCH_STATUS_INTERVAL),
      setInterval(() => this.keepAlive(), KEEP_ALIVE_STATUS_INTERVAL),
    ];
    const unsubscribe = appFlux.listenTo(PanelActions.setPanelPlaybackState, ({ id, playbackState }) => {
      if (id === PanelGroupTypes.search && FAILURES.includes(playbackState)) this.#renewCloudLogin();
    });
    ending.signal.addEventListener('abort', () => {
      unsubscribe();
      timers.forEach(clearInterval);
      this.#reopening.stop();
    });
  }

  /**
   * Searches the span of a request: the first one, or one that widens the search. Both look at once, yet are told in their
   * order, since the stores join what widens a search to what they have.
   */
  search(request: SearchRequest): void {
    let login = this.#login;
    const persist: Persist = (look) =>
      this.#persist((signal) => {
        login = this.#login;
        return look(signal);
      });
    const looking = findRecordings(request, this.#sources, persist, this.#ending.signal);
    const telling = this.#telling;
    this.#telling = looking.then(
      ({ result, late }) => {
        const opened = late ? { late: async () => ({ ...(await late), login }) } : { login };
        return telling.then(() => this.#tell(result, opened));
      },
      (reason) => telling.then(() => this.#fail(reason)),
    );
  }

  #tell(result: SearchResult, opened: Pick<Range, 'login' | 'late'>): void {
    if (this.#ending.signal.aborted) return;
    const { items, start, end, nvr, model, cloudArchive } = result;
    const isComplete = cloudArchive.unanswered.length === 0;
    const hasEvents = model.isPlayable() || !model.coverage.isComplete();
    this.#ranges = [...this.#ranges, { items, start, end, nvr, hasEvents, ...opened }];
    SearchActions.searchRetrieved(result);
    this.endUnused();
    this.#reopening.repeat();
    const { account } = this.#sources;
    if (account && !isComplete) completeFromCloud(result, account, this.#ending.signal);
  }

  /** Ends what is open for the spans in which nothing can be played, as soon as the store plays another one. */
  endUnused(): void {
    const played = this.#getPlayed();
    const isUsed = (range: Range) => range.hasEvents || range === played;
    for (const { nvr } of this.#ranges.filter((range) => !isUsed(range))) endSessions(nvr);
    this.#ranges = this.#ranges.filter(isUsed);
    if (this.#opening?.isReopening) void this.#reopenLost(); // it may be one of them that is on its way
  }

  /** Has an older web service begin at another time. */
  async seek({ time, end }: LegacySeek): Promise<void> {
    const played = this.#getPlayed();
    if (!played) return;
    if (this.#isLost(played)) return this.#reopenLost();
    const { signal } = this.#supersede(false);
    try {
      const search = await openSearch(this.#sources.recorder, time, end, signal);
      if (signal.aborted) return;
      SearchActions.seekLegacySearchSuccess(search);
      this.#replace(played, { ...played.nvr, search });
    } catch (reason) {
      if (signal.aborted) return;
      logger.error('seek', reason);
      SearchActions.seekLegacySearchError();
    }
  }

  /** Opens all anew, since it may have ended with the log-in in which it was made. */
  reopen(): void {
    this.#login += 1;
    void this.#reopenLost();
  }

  /** One after the other, what is played first. Whatever fails is tried again later: what was found is still there. */
  async #reopenLost(): Promise<void> {
    const lost = this.#findLost();
    if (!lost) return this.#reopening.follow();
    const ending = this.#supersede(true);
    this.#reopening.follow();
    try {
      const { search, metadata, login } = await (lost.late?.() ?? this.#open(lost, ending.signal));
      if (ending.signal.aborted || !search || !metadata) return;
      const model = lost.login === undefined ? readTimeline(lost, metadata) : undefined;
      SearchActions.searchReopened({ start: lost.start, former: lost.nvr, search, metadata, model });
      this.#replace(lost, { search, metadata }, login);
    } catch (reason) {
      if (ending.signal.aborted) return;
      logger.error('reopen', reason);
      ending.abort(); // the other half may have succeeded, or be about to
      this.#opening = undefined;
      if (lost.login === undefined && reason instanceof SearchRefusal) return this.#endRefused(reason);
      this.#ranges = this.#ranges.map((range) => (range === lost ? { ...lost, late: undefined } : range));
      return this.#reopening.follow();
    }
    return this.#reopenLost();
  }

  async #open({ start, end }: Range, signal: AbortSignal): Promise<Opened> {
    const { recorder } = this.#sources;
    const login = this.#login;
    // An older web service plays by itself, and goes on from where it stands.
    const isLegacy = SearchStore.isLegacy();
    const playFrom = (isLegacy && SearchStore.getTime()) || start;
    const playUntil = (isLegacy && SearchStore.getDisplayEnd()) || end;
    const [search, metadata] = await openBoth(
      openSearch(recorder, playFrom, playUntil, signal),
      openMetadata(recorder, start, end, signal),
    );
    return { search, metadata, login };
  }

  /** What a cloud archive has found meanwhile isn't for somebody whom the recorder lets search nothing. */
  #endRefused(reason: SearchRefusal): void {
    if (showsSearch(ApplicationStore.getCurrentPageInfo().pageId)) leaveSearch();
    else endSearch();
    ApplicationActions.showMessageDialog({ title: KZ._('Alert'), message: reason.message });
  }

  /** Tries again when it fails: after a pause, and as soon as there is a new log-in, where it was lost. */
  #persist: Persist = async (look) => {
    const { signal } = this.#ending;
    const begunAt = performance.now();
    for (let failures = 0; ; failures++) {
      const attempt = endingWith(signal);
      try {
        return await look(attempt.signal);
      } catch (reason) {
        attempt.abort(); // the other half may have succeeded, or be about to
        signal.throwIfAborted();
        logger.error('search', reason);
        const pause = reason instanceof SearchRefusal ? undefined : PAUSES[failures];
        if (pause === undefined || performance.now() - begunAt > ATTEMPTS_PERIOD) throw reason;
        if (failures === 0) await this.#waitForLogin(signal);
        await delay(pause);
        signal.throwIfAborted();
      }
    }
  };

  /** Where something was found before, that is still there. */
  #fail(reason: unknown): void {
    if (this.#ending.signal.aborted) return;
    if (this.#ranges.length === 0) this.#ending.abort();
    SearchActions.searchFailed(explain(reason));
  }

  /**
   * A recorder that has restarted refuses every search, and gets its new log-in once anybody notices. Whoever has just come back to the
   * application may be quicker than the one that follows each pause.
   */
  async #waitForLogin(signal: AbortSignal): Promise<void> {
    const server = this.#sources.recorder[0]?.server;
    if (!server) return;
    const isAwaited = APIFetchStore.isRefreshing(getServerKey(server)) || isCutOff(server.service);
    if (!isAwaited && !server.isLoggedIn()) return;
    const listening = endingWith(signal);
    const hasNewLogin = new Promise<void>((resolve) => {
      const unsubscribe = appFlux.listenTo(ServerActions.performLoginSuccess, (login) => {
        if (login.server === server) resolve();
      });
      listening.signal.addEventListener('abort', unsubscribe);
    });
    if (isAwaited || (await checkLogin(server)) === 'lost')
      await Promise.race([hasNewLogin, delay(LOGIN_PATIENCE)]);
    listening.abort();
  }

  #getPlayed(): Range | undefined {
    const id = SearchStore.getNvrSearchId();
    return id === null ? undefined : this.#ranges.find(({ nvr }) => nvr.search?.searchId === id);
  }

  #isLost = ({ login }: Range): boolean => this.#sources.recorder.length > 0 && login !== this.#login;

  #findLost(): Range | undefined {
    const played = this.#getPlayed();
    return played && this.#isLost(played) ? played : this.#ranges.find(this.#isLost);
  }

  #supersede(isReopening: boolean): AbortController {
    this.#opening?.ending.abort();
    const ending = endingWith(this.#ending.signal);
    this.#opening = { ending, isReopening };
    return ending;
  }

  /** For when the store knows the successor. */
  #replace(former: Range, nvr: Range['nvr'], login = former.login): void {
    this.#opening = undefined;
    const range = { ...former, nvr, login, late: undefined };
    this.#ranges = this.#ranges.map((other) => (other === former ? range : other));
    if (former.nvr.search !== nvr.search) endSessions({ ...former.nvr, metadata: null });
    if (former.nvr.metadata !== nvr.metadata) endSessions({ ...former.nvr, search: null });
  }

  #checkStatus(): void {
    if (SearchStore.isRetrieving()) SearchActions.getStatus(SearchStore.getSearch());
  }

  /** Asks for all that is open to be kept, and opens anew what has ended without a log-in. */
  keepAlive(): void {
    const ignore = () => {};
    if (hasFailedPanel()) this.#renewCloudLogin();
    for (const { search, metadata } of this.#ranges.map(({ nvr }) => nvr)) {
      if (this.#supports('KZWEB2.Search.getStatus')) search?.getStatus(ignore);
      else search?.playing(ignore);
      metadata?.notifyUse(({ success }) => success || this.#lookAfter(metadata));
    }
  }

  /** A web service that has restarted knows no search. Where nobody is logged in, no new log-in would tell of it. */
  #lookAfter({ server, sessionId }: KZWEB2.Metadata): void {
    if (!server || !sessionId) return;
    if (server.isLoggedIn()) {
      void checkLogin(server);
      return;
    }
    server.withSession(sessionId).checkSession((_status, isValid) => {
      if (isValid === false && !this.#ending.signal.aborted) this.reopen();
    });
  }

  #supports(feature: string): boolean {
    const service = this.#sources.recorder[0]?.server.service;
    return service !== undefined && ServiceStore.apiMethodSupported(service, feature);
  }
}

const FAILURES: readonly (PlaybackState | undefined)[] = [
  PlaybackState.retrievalError,
  PlaybackState.timeout,
  PlaybackState.sourcesExhausted,
];

const hasFailedPanel = (): boolean =>
  PanelStore.getCameras(PanelGroupTypes.search).some(({ slot }) =>
    FAILURES.includes(PanelStore.getPlaybackState(PanelGroupTypes.search, slot)),
  );

function endSessions({ search, metadata }: Range['nvr']): void {
  if (search) endSearchSession(search);
  if (metadata) endSearchSession(metadata);
}

/** What may pass by itself is worth another try, and the user is told so. */
function explain(reason: unknown): string {
  if (reason instanceof SearchRefusal) return reason.message;
  const fault = reason instanceof SearchError ? reason.message : KZ._('An error occurred.');
  const cause = ApplicationStore.isAppOffline() ? KZ._('No network connection available.') : fault;
  return `${cause}\n\n${KZ._('Try again in a moment.')}`;
}
