import { PlaybackState } from '@brinmoor/renderer';
import { endingWith } from '@brinmoor/renderer/endingWith';
import { delay } from 'es-toolkit';
import * as KZWEB2 from '../../../api-v2';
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
import ApplicationStore from '../../stores/ApplicationStore';
import PanelStore from '../../stores/PanelStore';
import SearchStore from '../../stores/SearchStore';
import ServiceStore from '../../stores/ServiceStore';
import { isSearchable } from '../../types/ArchiveTarget';
import { completeFromCloud } from './completeFromCloud';
import { logIn } from './createCloudArchiveSearch';
import { openMetadata, openSearch } from './createNvrSearch';
import { findRecordings, type Sources, splitItems } from './findRecordings';
import { SearchError } from './SearchError';

const logger = Logger.getLogger('Search');

/** Counted down to below 0, which makes four attempts. */
const MAX_API_TRY = 2;

/** Milliseconds after which no further attempt begins: who was silent for so long won't answer the next one either. */
const ATTEMPTS_PERIOD = 20_000;

/** Milliseconds that a search waits for a new log-in. */
const LOGIN_PATIENCE = 10_000;

/** Milliseconds, as the next one: soon enough to say that the rest of a recording will never come. */
const FETCH_SEARCH_STATUS_INTERVAL = 5000;
const KEEP_ALIVE_STATUS_INTERVAL = 20_000;

/** A span that was searched, with what is open for it on the recorder. */
type Range = Pick<SearchResult, 'start' | 'end' | 'nvr'> & {
  /** Whether something can be played in it, or may be once the cloud archive has answered. */
  hasEvents: boolean;
};

/**
 * One search from its request to its end. It can be widened, opened anew after a log-in, and on older web services begun
 * anew at another time. Once it has ended, nobody hears of it any more, and all that it has opened ends with it.
 */
export class SearchRun {
  readonly #ending: AbortController;
  readonly #sources: Sources;
  #ranges: readonly Range[] = [];
  /** Is over once everybody knows of all that was searched so far. */
  #telling = Promise.resolve();
  /** Opens what is to take the place of the search that is played. Only the newest counts. */
  #successor: { ending: AbortController; isReopening: boolean } | undefined;

  /** @param ending aborted when the search is over; a search that fails does it by itself */
  constructor({ items, archiveTarget }: SearchRequest, ending: AbortController) {
    this.#ending = ending;
    const account = archiveTarget && isSearchable(archiveTarget) ? { target: archiveTarget } : undefined;
    this.#sources = { ...splitItems(items), account };
    const timers = [
      setInterval(() => this.#checkStatus(), FETCH_SEARCH_STATUS_INTERVAL),
      setInterval(() => this.keepAlive(), KEEP_ALIVE_STATUS_INTERVAL),
    ];
    ending.signal.addEventListener('abort', () => timers.forEach(clearInterval));
  }

  /**
   * Searches the span of a request: the first one, or one that widens the search. Both look at once, yet are told in their
   * order, since the stores join what widens a search to what they have.
   */
  search(request: SearchRequest): void {
    const looking = this.#attempt(
      (signal) => findRecordings(request, this.#sources, signal),
      this.#ending.signal,
    );
    this.#telling = this.#telling.then(async () => this.#tell(await looking));
  }

  #tell(result: SearchResult | undefined): void {
    if (!result || this.#ending.signal.aborted) return;
    const { start, end, nvr, model, cloudArchive } = result;
    const isComplete = cloudArchive.unanswered.length === 0;
    this.#ranges = [...this.#ranges, { start, end, nvr, hasEvents: model.isPlayable() || !isComplete }];
    SearchActions.searchRetrieved(result);
    this.endUnused();
    const { account } = this.#sources;
    if (account && !isComplete) completeFromCloud(result, account, this.#ending.signal);
  }

  /** Ends what is open for the spans in which nothing can be played, as soon as the store plays another one. */
  endUnused(): void {
    const played = this.#getPlayed();
    const isUsed = (range: Range) => range.hasEvents || range === played;
    for (const { nvr } of this.#ranges.filter((range) => !isUsed(range))) endSessions(nvr);
    this.#ranges = this.#ranges.filter(isUsed);
  }

  /** Has an older web service begin at another time. */
  async seek({ time, end }: LegacySeek): Promise<void> {
    const played = this.#getPlayed();
    if (!played) return;
    if (this.#successor?.isReopening) return this.reopen(time);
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

  /**
   * Opens anew what is played, since it may have ended with the log-in in which it was made.
   *
   * @param time where an older web service goes on, which plays by itself
   */
  async reopen(time = SearchStore.getTime()): Promise<void> {
    const played = this.#getPlayed();
    if (!played) return;
    const { signal } = this.#supersede(true);
    const { recorder } = this.#sources;
    const { start, end } = played;
    const isLegacy = SearchStore.isLegacy();
    const playFrom = (isLegacy && time) || start;
    const playUntil = (isLegacy && SearchStore.getDisplayEnd()) || end;
    const nvr = await this.#attempt(async (attempt) => {
      const [search, metadata] = await Promise.all([
        openSearch(recorder, playFrom, playUntil, attempt),
        openMetadata(recorder, start, end, attempt),
      ]);
      return { search, metadata };
    }, signal);
    if (!nvr) return;
    if (this.#getPlayed() !== played) return this.reopen(); // a wider span has brought something to play meanwhile
    SearchActions.searchReopened(nvr);
    this.#replace(played, nvr);
  }

  /**
   * Tries again when it fails: at once, or as soon as there is a new log-in, where it was lost. Gives nothing where the signal has ended it, or when the last attempt has failed:
   * then the whole search is over.
   */
  async #attempt<Found>(
    look: (signal: AbortSignal) => Promise<Found>,
    signal: AbortSignal,
  ): Promise<Found | undefined> {
    const begunAt = performance.now();
    for (let left = MAX_API_TRY; ; left--) {
      const attempt = endingWith(signal);
      try {
        const found = await look(attempt.signal);
        return signal.aborted ? undefined : found;
      } catch (reason) {
        attempt.abort(); // the other half may have succeeded, or be about to
        if (signal.aborted) return undefined;
        logger.error('search', reason);
        if (left < 0 || performance.now() - begunAt > ATTEMPTS_PERIOD) return this.#fail(reason);
        if (left === MAX_API_TRY) await this.#waitForLogin(signal);
      }
    }
  }

  #fail(reason: unknown): undefined {
    this.#ending.abort();
    SearchActions.searchFailed(explain(reason));
  }

  /** A recorder that has restarted refuses every search, and gets its new log-in once anybody notices. */
  async #waitForLogin(signal: AbortSignal): Promise<void> {
    const server = this.#sources.recorder[0]?.server;
    if (!server?.isLoggedIn()) return;
    const listening = endingWith(signal);
    const hasNewLogin = new Promise<void>((resolve) => {
      const unsubscribe = appFlux.listenTo(ServerActions.performLoginSuccess, (login) => {
        if (login.server === server) resolve();
      });
      listening.signal.addEventListener('abort', unsubscribe);
    });
    if (await noticeLostLogin(server)) await Promise.race([hasNewLogin, delay(LOGIN_PATIENCE)]);
    listening.abort();
  }

  #getPlayed(): Range | undefined {
    const id = SearchStore.getNvrSearchId();
    return id === null ? undefined : this.#ranges.find(({ nvr }) => nvr.search?.searchId === id);
  }

  #supersede(isReopening: boolean): AbortController {
    this.#successor?.ending.abort();
    const ending = endingWith(this.#ending.signal);
    this.#successor = { ending, isReopening };
    return ending;
  }

  /** For when the store plays the successor. */
  #replace(former: Range, nvr: Range['nvr']): void {
    this.#successor = undefined;
    this.#ranges = this.#ranges.map((range) => (range === former ? { ...range, nvr } : range));
    if (former.nvr.search !== nvr.search) endSessions({ ...former.nvr, metadata: null });
    if (former.nvr.metadata !== nvr.metadata) endSessions({ ...former.nvr, search: null });
  }

  #checkStatus(): void {
    const played = SearchStore.getSearchIds().find(
      ({ searchId }) => searchId === SearchStore.getNvrSearchId(),
    );
    const isOpen = played?.search && played.status === KZWEB2.SearchStatusType.unknown;
    if (isOpen && this.#supports('KZWEB2.Search.getStatus')) SearchActions.getStatus(played.search);
  }

  /** Asks for all that is open to be kept, and opens anew what has ended without a log-in. */
  keepAlive(): void {
    const ignore = () => {};
    const { account } = this.#sources;
    if (account && hasFailedPanel()) logIn(account, this.#ending.signal).catch(ignore);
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
      void noticeLostLogin(server);
      return;
    }
    server.withSession(sessionId).checkSession((_status, isValid) => {
      if (isValid === false && !this.#ending.signal.aborted) void this.reopen();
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

/**
 * The application logs in anew once it knows. It asks by itself only once a minute, and each search would fail until then.
 * Gives whether the log-in is lost.
 */
const noticeLostLogin = (server: KZWEB2.Server): Promise<boolean> =>
  new Promise((resolve) => {
    server.checkSession((_status, isValid) => {
      if (isValid === false) ServerActions.checkSession(server);
      resolve(isValid === false);
    });
  });

function explain(reason: unknown): string {
  if (ApplicationStore.isAppOffline()) return KZ._('No network connection available.');
  return reason instanceof SearchError ? reason.message : KZ._('An error occurred.');
}
