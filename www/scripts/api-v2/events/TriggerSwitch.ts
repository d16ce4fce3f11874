import { keepCalling } from '@brinmoor/chain/keepCalling';
import { steadyNow } from '@brinmoor/chain/steadyNow';
import { config } from '../head/config';
import { triggerState } from '../head/states';
import { urls } from '../head/urls';
import { type Answer, sendCommand } from '../request/sendCommand';
import type { Server } from '../Server';
import { keyField } from '../service/resourceKey';
import type { Trigger } from './Trigger';

/**
 * What has come of a switch: first its answer, where `unanswered` means that it may have been carried out. Later, for a
 * trigger that was held on, that it is `released`: held no longer, without having been switched off.
 */
export type SwitchOutcome = Answer | 'released';

export type SwitchListener = (outcome: SwitchOutcome) => void;

/** Milliseconds after which the web service switches a trigger off, unless it is switched on again. */
const HOLD_TIME = 5000;

type Command = {
  readonly trigger: Trigger;
  readonly state: number;
  readonly listener?: SwitchListener;
  isAnswered?: true;
};

/**
 * Sends what one soft trigger is to be, one command at a time, so that none overtakes another. Only an "on" is repeated
 * beside itself, since a slow answer may take longer than the time between two. A hold with a listener ends once nobody can
 * say any more that the trigger is on; one without goes on until it is switched off, or the log-out.
 */
export class TriggerSwitch {
  /** What was asked for last. While it is repeated, this is what holds the trigger on. */
  #latest: Command | undefined;
  /** Ends the repetition that holds the trigger on, also while the page is hidden. */
  #endHold: (() => void) | undefined;
  /** Those under way, all for the same command. */
  readonly #requests = new Set<AbortController>();
  /** Whether `#latest` is to be sent as soon as the requests under way have ended. */
  #isWaiting = false;
  /** When the latest command was given, or the latest "on" left that was accepted. */
  #heldAt = 0;
  /** The state before all that has had no answer yet. */
  #knownState: number = triggerState.unknown;
  #waitingForRest: (() => void)[] = [];

  /** Throws, and sends nothing, where the web service lacks the key that it wants to see. */
  turn(command: Command): void {
    const { trigger, state, listener } = command;
    try {
      keyOf(trigger);
    } catch (error) {
      this.release();
      if (!listener) trigger.state = state;
      throw error;
    }
    if (!this.#latest || this.#latest.isAnswered) this.#knownState = trigger.state;
    trigger.state = state;
    this.#latest = command;
    this.#heldAt = steadyNow();
    if (state === triggerState.off) this.#stopRepeating();
    else this.#endHold ??= keepCalling(() => this.#repeat(), config.triggerPollingRate);
    if (this.#requests.size > 0) this.#isWaiting = true;
    else this.#send(command);
  }

  /** Ends the hold here, and whatever is still on its way. Sends nothing: the web service ends it there. */
  release(): void {
    for (const request of this.#requests) request.abort();
    this.#forget();
  }

  /** Ends only a hold: what has been sent still arrives, and so does an "off" that waits. */
  letGo(): void {
    if (this.#endHold) this.#forget();
  }

  #forget(): void {
    const latest = this.#latest;
    const isHeld = this.#endHold !== undefined;
    this.#stopRepeating();
    this.#latest = undefined;
    this.#isWaiting = false;
    this.#requests.clear();
    this.#tellOfRest();
    if (!latest?.listener || (latest.isAnswered && !isHeld)) return;
    latest.trigger.state = triggerState.unknown;
    latest.listener(latest.isAnswered ? 'released' : 'unanswered');
  }

  /** Resolves once nothing is on its way, nor waits to be sent. A hold that goes on may send more later. */
  rest(): Promise<void> {
    return new Promise((resolve) => {
      this.#waitingForRest.push(resolve);
      this.#tellOfRest();
    });
  }

  #tellOfRest(): void {
    if (this.#requests.size > 0) return;
    for (const tell of this.#waitingForRest.splice(0)) tell();
  }

  #stopRepeating(): void {
    this.#endHold?.();
    this.#endHold = undefined;
  }

  #repeat(): void {
    const held = this.#latest;
    if (!held) return;
    held.trigger.state = triggerState.on;
    if (!this.#isWaiting) this.#send(held);
  }

  #send(command: Command): void {
    const { trigger, state, listener } = command;
    const { server, id } = trigger;
    const hasLapsed = steadyNow() - this.#heldAt > HOLD_TIME;
    if (listener && state !== triggerState.off && hasLapsed) {
      // Nobody expects any more that it goes on, unless an answer may still say so.
      if (this.#requests.size === 0) this.release();
      return;
    }
    let key: ReturnType<typeof keyOf>;
    try {
      key = keyOf(trigger);
    } catch {
      this.release(); // it was there when the trigger was switched, and nobody would catch this now
      return;
    }
    const request = new AbortController();
    const sentAt = steadyNow();
    this.#requests.add(request);
    sendCommand(
      server.service,
      {
        path: urls.trigger,
        data: { s: server.sessionId, tid: id, state: state === triggerState.off ? 'off' : 'on', ...key },
        signal: request.signal,
        outlivesPage: state === triggerState.off,
      },
      (answer) => {
        if (!this.#requests.delete(request)) return;
        if (answer === 'accepted' && state !== triggerState.off)
          this.#heldAt = Math.max(this.#heldAt, sentAt);
        this.#conclude(command, answer);
        this.#tellOfRest();
      },
    );
  }

  /** Takes the answer to a command, or to one of its repetitions: a lost one may be followed by a better one. */
  #conclude(command: Command, answer: Answer): void {
    const { trigger, listener } = command;
    const isFirst = !command.isAnswered;
    const isLatest = command === this.#latest;
    command.isAnswered = true;
    if (answer === 'accepted') this.#knownState = command.state;
    if (this.#isWaiting && this.#latest && this.#requests.size === 0) {
      this.#isWaiting = false;
      this.#send(this.#latest);
    }
    if (!listener) return;
    if (!isFirst) {
      if (isLatest && answer === 'refused') this.release();
      return;
    }
    if (isLatest && answer !== 'accepted') {
      this.#stopRepeating();
      trigger.state = answer === 'refused' ? this.#knownState : triggerState.unknown;
    }
    listener(answer);
  }
}

const keyOf = ({ server }: Trigger) => keyField(server.service, server.requiresResourceKey());

/**
 * The switch of each trigger that was ever switched, by its id. A recorder's next list brings other objects for the same
 * triggers: each of them can end what another has begun.
 */
export const switches = new WeakMap<Server, Map<string, TriggerSwitch>>();

/** Resolves once no switch of a recorder's triggers is on its way any more. */
export async function waitForTriggers(server: Server): Promise<void> {
  await Promise.all([...(switches.get(server)?.values() ?? [])].map((known) => known.rest()));
}

/** For a log-out, or else the triggers of a recorder would be held on in the name of whoever logs in next. */
export function endHolds(server: Server): void {
  for (const known of switches.get(server)?.values() ?? []) known.letGo();
}
