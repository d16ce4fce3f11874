import { steadyNow } from '@brinmoor/chain';
import type * as KZWEB2 from '../../api-v2';
import { COMMAND_PATIENCE } from '../../api-v2/request/ajax';
import { TAP_PATIENCE } from '../../api-v2/server/renewLogin';
import { lookFor } from '../actions/lookFor';
import { watchLogin } from '../actions/outdatedCalls';
import TapActions from '../actions/TapActions';
import { runLater } from '../libs/flux/runLater';
import { followStores } from '../libs/followStores';
import { followUntil } from '../libs/followUntil';
import ApplicationStore from '../stores/ApplicationStore';
import { isInReach } from '../stores/aggregators/Server';
import TapStore from '../stores/TapStore';
import type { Tap, TapStage } from '../types/Tap';
import { whenLoggedInAnew } from './whenLoggedInAnew';

/**
 * Whether what is needed besides the recorder is there. `asked`: the user is typing a log-in, and may take their time.
 * `loggingIn`: it is on its way. That has its own limit of time, and what waits for it ends with it. `refused`: it will never be.
 * `cancelled`: the user wants it no longer, and needs to hear nothing.
 */
export type Readiness = 'ready' | 'waiting' | 'asked' | 'loggingIn' | 'refused' | 'cancelled';

export type Errand<Answer> = {
  server: KZWEB2.Server;
  /** Asked to the end. Once it isn't, nothing more is sent, and nobody hears of it. */
  isWanted: () => boolean;
  /** @param canSend whether the recorder is there in time */
  getReadiness?: (canSend: boolean) => Readiness;
  onStage?: (stage: Exclude<TapStage, 'taken'>) => void;
  /** Whether the answer counts that comes during a pause or after it. */
  outlivesPause?: boolean;
  /** @param signal ends with the patience of the user, and as soon as it isn't wanted any more */
  send: (onAnswer: (answer: Answer) => void, signal: AbortSignal) => void;
  /** Whether only the log-in to the recorder may have been missing. */
  isRefusal: (answer: Answer) => boolean;
  onEnd: (answer: Answer | 'unsent') => void;
  /** In place of `onEnd` when the user wants it no longer. */
  onCancel?: () => void;
};

/**
 * Has a recorder do what the user has just tapped: at once as a rule, and never later than they expect it. A recorder that was
 * silent may be back by now, and is looked for. What was refused for want of a log-in is sent once more after the next one.
 */
export function carryOut<Answer>(errand: Errand<Answer>): void {
  new Delivery(errand).begin();
}

/** The same for a tap on a door, a zone or a trigger, in place of the one before. `TapStore` tells how far it has come. */
export function carryOutTap<Answer>(
  tap: Tap,
  errand: Omit<Errand<Answer>, 'server' | 'isWanted' | 'onStage' | 'onCancel'>,
): void {
  const { item } = tap;
  TapActions.beginTap(tap);
  carryOut({
    ...errand,
    server: 'device' in item ? item.device.server : item.server,
    isWanted: () => TapStore.isWanted(tap),
    onStage: (stage) => TapActions.advanceTap(tap, stage),
    onCancel: () => TapActions.endTap.defer(tap),
  });
}

class Delivery<Answer> {
  readonly #errand: Errand<Answer>;
  readonly #page = getCurrentPage();
  #isAsked = false;
  /** Until when it may leave, on the clock of `steadyNow`: the timer stands still while the device sleeps. */
  #endsAt = 0;
  #timer: number | undefined;
  #lookAnew = () => {};
  /** What the recorder has answered for want of a log-in. After the next one, it is asked once more. */
  #refusal: Answer | undefined;

  constructor(errand: Errand<Answer>) {
    this.#errand = errand;
  }

  begin(): void {
    const { server } = this.#errand;
    this.#startTimer();
    if (!this.#isOver()) runLater(() => lookFor(server));
    this.#wait();
  }

  #startTimer(): void {
    this.#endsAt = steadyNow() + TAP_PATIENCE;
    this.#timer = window.setTimeout(() => {
      this.#endsAt = steadyNow(); // a timer may be a moment early
      this.#lookAnew();
    }, TAP_PATIENCE);
  }

  #isOver = () =>
    steadyNow() >= this.#endsAt || ApplicationStore.isAppPaused() || getCurrentPage() !== this.#page;

  #wait(): void {
    this.#lookAnew = followUntil(
      () => this.#look(),
      (found) => {
        if (found === 'ready') this.#send();
        else this.#end(found === 'refused' ? (this.#refusal ?? 'unsent') : undefined);
      },
    );
  }

  #look(): 'ready' | 'refused' | 'cancelled' | undefined {
    const { server, isWanted, getReadiness = () => 'ready' } = this.#errand;
    if (!isWanted()) return 'cancelled';
    const canSend = isInReach(server) && !this.#isOver();
    const readiness = getReadiness(canSend);
    this.#noteQuestion(readiness === 'asked');
    if (readiness === 'cancelled' || readiness === 'refused') return readiness;
    if (getCurrentPage() !== this.#page) return 'refused';
    if (readiness === 'asked') return undefined;
    if (ApplicationStore.isAppPaused()) this.#endsAt = steadyNow(); // for good, however short the pause is
    if (readiness === 'loggingIn') return undefined;
    if (this.#isOver()) return 'refused';
    return canSend && readiness === 'ready' ? readiness : undefined;
  }

  /** With the end of the typing, the user taps anew. */
  #noteQuestion(isAsked: boolean): void {
    if (isAsked === this.#isAsked) return;
    this.#isAsked = isAsked;
    clearTimeout(this.#timer);
    if (!isAsked) this.#startTimer();
    this.#errand.onStage?.(isAsked ? 'asked' : 'waiting');
  }

  #send(): void {
    const { server, isWanted, onStage, outlivesPause, send, isRefusal } = this.#errand;
    onStage?.('sent');
    const isSameLogin = watchLogin(server);
    const attempt = new AbortController();
    const patience = Math.max(this.#endsAt - steadyNow(), COMMAND_PATIENCE); // also for what leaves in the last moment
    const timer = setTimeout(() => attempt.abort(), patience);
    const unfollow = followStores(() => {
      // A pause ends it at once: a phone that sleeps holds back every timer, and as it wakes up, its browser sends once more what hung
      // in a connection that has died since.
      if (!isWanted() || (!outlivesPause && ApplicationStore.isAppPaused())) attempt.abort();
    });
    send((answer) => {
      clearTimeout(timer);
      unfollow();
      if (this.#refusal !== undefined || !isRefusal(answer)) {
        this.#end(answer);
        return;
      }
      this.#refusal = answer;
      onStage?.('waiting');
      const limits = { isSameLogin, isOver: this.#isOver, patience: this.#endsAt - steadyNow() };
      whenLoggedInAnew(server, limits, (login) => (login === 'renewed' ? this.#wait() : this.#end(answer)));
    }, attempt.signal);
  }

  #end(answer: Answer | 'unsent' | undefined): void {
    clearTimeout(this.#timer);
    const { isWanted, onEnd, onCancel } = this.#errand;
    if (answer !== undefined && isWanted()) onEnd(answer);
    else onCancel?.();
  }
}

const getCurrentPage = () => ApplicationStore.getCurrentPageInfo().pageId;
