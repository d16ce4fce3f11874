import { hurry, type LinkState, type Repetition } from '@brinmoor/chain';
import { isAloneSilent } from '@brinmoor/chain/sendInTurn';
import type * as KZWEB2 from '../../../api-v2';
import { endServiceLogin } from '../../actions/endServiceLogin';
import { getListingState } from '../../actions/listings';
import { outdateCalls, unlessSessionChanged } from '../../actions/outdatedCalls';
import { forgetProof } from '../../actions/proofs';
import { forgetRefusal, hasRefusedLogin } from '../../actions/refusedLogins';
import ServerActions from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
import StartupActions from '../../actions/StartupActions';
import { runLater } from '../../libs/flux/runLater';
import { Logger } from '../../libs/Logger';
import { formatString } from '../../libs/UiUtils';
import APIFetchStore from '../../stores/APIFetchStore';
import ApplicationStore from '../../stores/ApplicationStore';
import { getServerStatus, isLoggedIn } from '../../stores/aggregators/Server';
import { getServiceStatus, hasListedServers, isCutOff } from '../../stores/aggregators/Service';
import PanelStore from '../../stores/PanelStore';
import ServerStore from '../../stores/ServerStore';
import { APIFetchState } from '../../types/APIFetchState';
import { ConnectionTypes } from '../../types/ConnectionTypes';
import type { Peer } from '../../types/Peer';
import { ServiceConnectionState } from '../../types/ServiceConnectionState';
import { getServerKey, getServiceKey, isServerKeyForService } from '../../types/StoreUtils';
import { askForServers } from '../../utils/askForServers';
import { lookForService } from '../../utils/lookForService';
import { SequenceProcessingQueue } from '../../utils/queue/SequenceProcessingQueue';
import type { QueuedItem } from '../../utils/queue/SequenceQueueItem';
import { repeat } from '../../utils/repeat';
import { createInitStep } from '../../utils/steps/createInitStep';
import { createLogin } from '../../utils/steps/createLogin';
import {
  getStoredExternalLogin,
  lacksExternalLogin,
  lacksStoredLogin,
} from '../../utils/steps/externalLogin';
import { createServiceSteps } from '../startup/createServiceSteps';
import { describeStart } from '../startup/reportProgress';
import { runSteps } from '../startup/runSteps';
import { askForDescription, askForName, repeatDescription } from './description';
import { LoginRenewal } from './LoginRenewal';
import { moveToBetterAddress } from './moveToBetterAddress';
import { noticeNewLogin } from './noticeNewLogin';

const logger = Logger.getLogger('Restore');

/**
 * The connection to one web service: that it answers, its own log-in, and its list of recorders. It is brought up, and
 * made anew after whatever may have ended it, for as long as it takes. Its recorders look after themselves
 * (`bringUpServer`), but for the new log-in that each needs after a pause or a dead spot.
 */
export class ServiceConnection {
  readonly #service: KZWEB2.Service;
  /** Aborted when the present attempt has ended, or is given up. */
  #attempt: AbortController | undefined;
  /** The search that is under way, for an attempt or for those who are about to send a log-in. */
  #finding: Promise<boolean> | undefined;
  /** Aborted when the outcome of that search says nothing any more. */
  #lookout = new AbortController();
  /** The recorders whose log-in may have ended, by their keys. They get a new one as soon as the web service can be asked. */
  #outdated: ReadonlySet<string> = new Set();
  /** By the key of the recorder, or of the web service, whose log-in was lost. */
  readonly #renewals = new Map<string, LoginRenewal>();
  readonly #repetition: Repetition;
  readonly #description: Repetition;
  /** Whether it may lie elsewhere by now, or be another version, so that it is asked about itself once it answers. */
  #isUncertain = false;
  /** Aborted when the search for a better address says nothing any more. */
  #search = new AbortController();

  constructor(service: KZWEB2.Service) {
    this.#service = service;
    this.#repetition = repeat(
      service,
      () => this.#getState(),
      () => this.#ask(),
    );
    this.#description = repeatDescription(service, () => !ApplicationStore.isAppPaused() && this.#isOpen());
  }

  /** To be called whenever the state of the web service may have changed. */
  follow(): void {
    this.#repetition.follow();
    this.#description.follow();
  }

  /** Brings it up at once, unless that is done or under way. */
  begin(): void {
    if (this.#getState() === 'failed') {
      this.#connect();
    } else {
      this.#release();
      this.follow();
    }
  }

  /** Nothing that it sends counts from now on, until `renew` has made all log-ins anew. */
  suspend(): void {
    this.#giveUp();
    this.#endRenewals();
    if (hasListedServers(this.#service)) {
      this.#outdate();
      if (!isCutOff(this.#service)) ServiceActions.setRefreshing(this.#service, true);
    } else {
      this.#beginAnew(); // what was under way says nothing any more, and nobody may wait for it
    }
    this.follow();
  }

  /** Finds out where it is now, before a log-in is sent there. A better address may follow. */
  async find(): Promise<boolean> {
    await new Promise<void>(runLater); // the log-in is still being dispatched
    const isFound = await this.#hear(this.#finding ?? this.#find());
    if (isFound && !this.#attempt) this.#lookForBetterAddress();
    return isFound;
  }

  /** Gives the outcome of a search, or of the one that has taken its place meanwhile. */
  async #hear(finding: Promise<boolean>): Promise<boolean> {
    return (await finding) || (this.#finding !== undefined && this.#hear(this.#finding));
  }

  #find(prepare?: () => void): Promise<boolean> {
    this.#lookout.abort();
    this.#lookout = new AbortController();
    const finding = lookForService(this.#service, this.#lookout.signal, prepare).finally(() => {
      if (this.#finding === finding) this.#finding = undefined;
    });
    this.#finding = finding;
    return finding;
  }

  /** For a network that has come back, or another one. */
  renew(): void {
    this.#logNetworkChange();
    if (this.#attempt) {
      this.#repetition.hurry(); // should it fail, that says little
    } else {
      this.suspend();
      this.begin();
    }
  }

  /** For another network that has followed without a gap: all log-ins hold, and what is shown goes on. */
  changeNetwork(): void {
    this.#logNetworkChange();
    this.#distrust();
    if (this.#attempt || !this.#isOpen()) this.#repetition.hurry();
    else this.#connect();
  }

  /**
   * Logs in anew to a recorder that doesn't know its session any more. Where only the log-in to the web service was missing, the
   * session is checked after that.
   */
  renewSession(server: KZWEB2.Server): void {
    const key = getServerKey(server);
    if (isCutOff(this.#service) || lacksExternalLogin(this.#service) || APIFetchStore.isRefreshing(key))
      return;
    const replace = () => {
      logger.info('Some servers sessions are destoyed. Resuming sessions..', server.name);
      this.#renewals.get(getServiceKey(this.#service))?.hurry(); // without it, no recorder can be logged in to
      this.#outdated = new Set([...this.#outdated, key]);
      this.#distrust();
      ServiceActions.setRefreshing(server, true);
      if (!this.#attempt) this.#connect();
    };
    this.#getRenewal(key).begin(unlessSessionChanged(server, replace));
  }

  /**
   * Looks for the web service after a recorder has said nothing of its session. All that is shown goes on meanwhile: only a web
   * service that answers nowhere, or a recorder that doesn't know the session any more, has lost it. Where only this recorder is
   * silent, and others behind the web service answer, that is still there.
   */
  doubtSession(server: KZWEB2.Server): void {
    if (isCutOff(this.#service) || lacksExternalLogin(this.#service)) return;
    if (isAloneSilent(this.#service.url(), server.sessionId)) return;
    this.#getRenewal(getServerKey(server)).begin(
      unlessSessionChanged(server, () => {
        this.#distrust();
        if (!this.#attempt) this.#connect();
      }),
    );
  }

  /** Logs in anew to a web service that refuses requests for want of a log-in. */
  renewLogin(): void {
    const { auth } = this.#service;
    const { token } = auth;
    if (!token) return;
    this.#getRenewal(getServiceKey(this.#service)).begin(() => {
      if (auth.token !== token) return;
      auth.forget();
      this.#distrust();
      if (!this.#attempt) this.#connect();
    });
  }

  /** Looks whether a web service that has wanted no log-in refuses requests because it wants one by now. */
  checkLoginType(): void {
    this.#getRenewal(getServiceKey(this.#service)).begin(() => void noticeNewLogin(this.#service));
  }

  /** Sends the log-in to the web service once more that it has refused. */
  repeatLogin(): void {
    forgetRefusal(this.#service);
    this.suspend();
    this.begin();
  }

  end(): void {
    this.#giveUp();
    this.#search.abort();
    this.#endRenewals();
    this.#repetition.stop();
    this.#description.stop();
    ServiceActions.setRefreshing.defer(this.#service, false);
  }

  #logNetworkChange = () => logger.info('refresh due to network state change', this.#service.name);

  /** Lets go on what waited for new log-ins, but for the recorders that are answering one. */
  #release(): void {
    for (const peer of [this.#service, ...this.#getServers()]) {
      const isLoggingIn =
        APIFetchStore.getAPIFetchState(peer, ServerActions.performLogin) === APIFetchState.started;
      if (isRefreshing(peer) && !isLoggingIn) ServiceActions.setRefreshing(peer, false);
    }
  }

  #getRenewal(key: string): LoginRenewal {
    const renewal = this.#renewals.get(key) ?? new LoginRenewal(this.#service);
    this.#renewals.set(key, renewal);
    return renewal;
  }

  #endRenewals(): void {
    for (const renewal of this.#renewals.values()) renewal.stop();
    this.#renewals.clear();
  }

  #distrust(): void {
    this.#isUncertain = true;
    forgetProof(this.#service);
  }

  #outdate(): void {
    this.#distrust();
    this.#outdated = new Set(this.#getServers().map((server) => getServerKey(server)));
  }

  #getServers = () => ServerStore.getServersForService(this.#service).filter(ServerStore.isEnabled);

  #getState(): LinkState {
    const service = this.#service;
    if (ApplicationStore.isAppPaused() || !isWanted(service)) return 'notAsked';
    if (this.#attempt || isAnswerAwaited(service)) return 'asking';
    if (hasRefusedLogin(service) || lacksStoredLogin(service)) return 'refused';
    if (!this.#isOpen() || this.#outdated.size > 0) return 'failed';
    const state = getListingState(service, ServiceActions.fetchServers);
    return state === 'known' && isListIncomplete(service) ? 'missed' : state;
  }

  /** Whether its recorders can be asked. */
  #isOpen = () =>
    getServiceStatus(this.#service) === ServiceConnectionState.connected &&
    !lacksExternalLogin(this.#service);

  #ask(): void {
    if (this.#getState() === 'failed') {
      this.#connect();
    } else {
      ServiceActions.lookForServers(this.#service);
      this.follow();
    }
  }

  #connect(): void {
    this.#search.abort();
    this.#attempt = new AbortController();
    const { signal } = this.#attempt;
    this.follow();
    describeStart(formatString(KZ._('{0} - Choosing Most Likely Network Address'), [this.#service.name]));
    void this.#plan(signal).then((steps) => signal.aborted || this.#take(steps, signal));
  }

  /** The steps that bring it back; none where it is silent. */
  async #plan(signal: AbortSignal): Promise<readonly QueuedItem[]> {
    const service = this.#service;
    const [isListed, wasCutOff] = [hasListedServers(service), isCutOff(service)];
    const isFound = await this.#find(() => isListed || this.#beginAnew());
    if (!isFound || signal.aborted) return [];
    if (!isListed) return createServiceSteps(service);
    if (wasCutOff) {
      ServiceActions.setRefreshing(service, true);
      endServiceLogin(service); // it may have restarted, and know no log-in of before
    }
    return lacksExternalLogin(service) ? createLoginSteps(service) : [];
  }

  /** What fails late must not spoil the next attempt, nor may it leave out a step for what has failed in the last one. */
  #beginAnew(): void {
    outdateCalls(this.#service);
    ServiceActions.forgetCalls(this.#service);
  }

  #take(steps: readonly QueuedItem[], signal: AbortSignal): void {
    if (steps.length === 0) {
      this.#finish();
      return;
    }
    const queue = new SequenceProcessingQueue();
    queue.enqueue(steps);
    signal.addEventListener('abort', runSteps(queue, this.#service));
    queue.addListener({ onQueueComplete: () => this.#finish() });
  }

  #finish(): void {
    this.#giveUp();
    StartupActions.serviceStartupComplete(this.#service);
    if (this.#isOpen()) {
      logger.info('refresh complete', this.#service.name);
      this.#logInAnew();
      this.#lookForBetterAddress();
      askForName(this.#service);
    } else if (isCutOff(this.#service)) {
      this.#outdate();
    }
    this.#release();
    this.follow();
  }

  /** It was found at the first address that has answered. */
  #lookForBetterAddress(): void {
    this.#search.abort();
    this.#search = new AbortController();
    void moveToBetterAddress(this.#service, this.#search.signal);
  }

  /**
   * Side by side: a silent recorder holds up its own video, and no other. What others have failed to send may come now. Where the
   * web service itself has restarted, their sessions are lost as well.
   */
  #logInAnew(): void {
    const outdated = this.#outdated;
    this.#outdated = new Set();
    for (const server of this.#getServers()) {
      const key = getServerKey(server);
      if (!outdated.has(key)) {
        hurry(key);
        if (this.#isUncertain && isLoggedIn(server)) {
          ServerActions.checkSession(server);
          ServerActions.performKeepAlive(server); // the last one may have got lost, which counts as an error
        }
      } else if (getServerStatus(server) !== ConnectionTypes.loginRequired) {
        ServerActions.performLogin(...createLogin(server));
      }
    }
    if (this.#isUncertain) this.#getToKnow();
  }

  #getToKnow(): void {
    this.#isUncertain = false;
    askForServers(this.#service);
    askForDescription(this.#service);
  }

  #giveUp(): void {
    this.#lookout.abort();
    this.#attempt?.abort();
    this.#attempt = undefined;
  }
}

const isRefreshing = (peer: Peer) => APIFetchStore.getAPIFetchStates(peer)?.isRefreshing === true;

/** Not the steps that bring it up, which leave themselves out once any call of the web service has failed. */
const createLoginSteps = (service: KZWEB2.Service) => [
  createInitStep(service, ServiceActions.performExternalAuthLogin, [getStoredExternalLogin(service)]),
  createInitStep(service, ServiceActions.fetchResourceKey, [service], {
    isWanted: () => !lacksExternalLogin(service),
  }),
];

/**
 * A web service whose recorders are all switched off is left alone. One that has been added, edited or switched on since has
 * a record of its calls, if an empty one, and the user waits for it.
 */
const isWanted = (service: KZWEB2.Service) =>
  ServerStore.checkMinServerEnabled(service.slug) || APIFetchStore.getAPIFetchStates(service) !== undefined;

/** Whether the attempt to bring it up has ended without waiting for an answer that may still come. */
const isAnswerAwaited = (service: KZWEB2.Service) =>
  getServiceStatus(service) === ServiceConnectionState.connecting &&
  Object.values(APIFetchStore.getAPIFetchStates(service) ?? {}).includes(APIFetchState.started);

/** Whether a recorder has left the web service that the user has in use, or for whose camera a panel keeps its place. */
const isListIncomplete = (service: KZWEB2.Service) =>
  [...ServerStore.getEnabledKeys(), ...PanelStore.getAwaitedServerKeys()].some(
    (key) => isServerKeyForService(key, service) && !ServerStore.getServerByKey(key),
  );
