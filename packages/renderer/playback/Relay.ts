import type { Candidate } from '../engines/candidates';
import type { FrameClock } from '../engines/Engine';
import type { Group } from '../groups/Group';
import type { FailureState, Setback } from '../network/StreamFailure';
import { isLarger } from '../screen/geometry';
import type { Screen } from '../screen/Screen';
import { patienceWith } from '../timing/sourceTimes';
import { Watchdog } from '../timing/Watchdog';
import { PATIENCE, TRIAL } from '../tuning';
import type { Health } from './Health';
import { openStream, type StreamListeners } from './openStream';

type Stream = { readonly candidate: Candidate; readonly health: Health; end(): void };

type RelayOptions = {
  group: Group;
  screen: Screen;
  /** Begins to measure how a candidate plays. */
  measure(candidate: Candidate): Health;
  /** They are told of the stream that is seen. */
  listeners: StreamListeners;
  onSuccession(before: Candidate, next: Candidate): void;
  /** The network doesn't carry another stream beside the one that is seen. */
  onTooMuch(present: Candidate): void;
  /** The candidate that was to take over has failed. */
  onNextFailure(candidate: Candidate, setback: Setback): void;
};

/**
 * Plays a candidate until another one takes over. That has to prove itself unseen where it takes more of the network, or where live
 * video plays well, and gives way as soon as what is seen suffers. Anywhere else it is seen with its first picture, as a smaller one is,
 * which relieves the network and the device.
 */
export class Relay {
  readonly #options: RelayOptions;
  #present: Stream;
  #next: Stream | undefined;
  /** While the next stream proves itself. The guard watches over a present one that has played well. */
  #trial: { guard: Watchdog | undefined; end(): void } | undefined;

  constructor(candidate: Candidate, options: RelayOptions) {
    this.#options = options;
    this.#present = this.#open(candidate, options.measure(candidate));
  }

  get candidate(): Candidate {
    return this.#present.candidate;
  }

  /** Only the last call counts, and with the present candidate everything stays as it is. */
  handOverTo(candidate: Candidate): void {
    if (candidate === (this.#next ?? this.#present).candidate) return;
    this.#endNext();
    if (candidate === this.candidate) return;
    this.#next = this.#open(candidate, this.#options.measure(candidate), PATIENCE.successor);
    if (this.#options.group.kind === 'live') this.#beginTrial(candidate);
  }

  end(): void {
    this.#present.end();
    this.#endNext();
  }

  #endNext(): void {
    this.#trial?.end();
    this.#next?.end();
    this.#trial = undefined;
    this.#next = undefined;
  }

  #open(candidate: Candidate, health: Health, headStart?: number): Stream {
    const { group, screen, listeners } = this.#options;
    const isNext = () => this.#next === stream;
    const own = {
      takes: (isLate: boolean) => !isNext() || (this.#trial ? this.#hasProven(health) : !isLate),
      onFrame: (time: number, isLate: boolean, clock: FrameClock) => {
        if (isNext()) this.#takeOver(stream);
        else this.#followTrial(health);
        listeners.onFrame(time, isLate, clock);
      },
      onNothingRecorded: () => (isNext() ? this.#giveUpNext('refused') : listeners.onNothingRecorded()),
      onPostponed: () => (isNext() ? this.#giveUpNext('broken') : listeners.onPostponed()),
      onUnreadable: () => isNext() || listeners.onUnreadable(),
      onMissing: () => isNext() || listeners.onMissing(),
      onLate: () => isNext() || listeners.onLate(),
      onFailure: (state: FailureState, setback: Setback) =>
        isNext() ? this.#giveUpNext(setback) : listeners.onFailure(state, setback),
    };
    const stream = { candidate, health, end: openStream(candidate, group, screen, health, own, headStart) };
    return stream;
  }

  #beginTrial({ source }: Candidate): void {
    const { candidate, health } = this.#present;
    const isWell = health.age > 0 && !health.isBad;
    const [isBurden, isRelief] = [isLarger(source, candidate.source), isLarger(candidate.source, source)];
    if (!isBurden && (isRelief || !isWell)) return;
    const life = new AbortController();
    const patience = patienceWith(candidate.source, TRIAL.stall);
    this.#trial = {
      guard: isWell ? new Watchdog(patience, life.signal, () => this.#giveWay()) : undefined,
      end: () => life.abort(),
    };
  }

  #followTrial({ isFallingBehind }: Health): void {
    const guard = this.#trial?.guard;
    if (guard && isFallingBehind) this.#giveWay();
    else guard?.feed();
  }

  /** The network doesn't carry both streams. What the present one has suffered counts for nothing. */
  #giveWay(): void {
    const { candidate, health } = this.#present;
    health.forget();
    const next = this.#next;
    this.#endNext();
    if (next && isLarger(next.candidate.source, candidate.source)) this.#options.onTooMuch(candidate);
    else if (next) this.#options.onNextFailure(next.candidate, 'broken');
  }

  #hasProven(health: Health): boolean {
    if (health.isSteadyFor(TRIAL.proof)) return true;
    if (health.age <= TRIAL.longest) return false;
    if (this.#trial?.guard) this.#giveWay();
    else this.#giveUpNext('broken'); // what is seen played badly without it
    return false;
  }

  #giveUpNext(setback: Setback): void {
    const next = this.#next;
    this.#endNext();
    if (next) this.#options.onNextFailure(next.candidate, setback);
  }

  #takeOver(next: Stream): void {
    const before = this.#present;
    this.#next = undefined; // it must not end now
    this.#endNext();
    this.#present = next;
    before.end();
    this.#options.onSuccession(before.candidate, next.candidate);
  }
}
