import { Delay } from '../engines/Delay';
import type { Source } from '../Source';
import { patienceWith } from '../timing/sourceTimes';
import { HEALTH } from '../tuning';

/** On the page's clock, in milliseconds. */
type Span = { from: number; until: number };

/**
 * How well a stream plays: in which part of the last seconds its picture was fresh, by its own frame rate, and whether it falls
 * behind. One that is opened again goes on being measured.
 */
export class Health {
  /** For how long a picture is fresh. */
  readonly #reach: number;
  /** When a picture was fresh, the last span first. */
  #spans: Span[] = [];
  #begunAt: number | undefined;
  #delay = new Delay();
  #lags: { at: number; time: number; lag: number }[] = [];
  #wasSteady = false;

  constructor(source: Source) {
    this.#reach = patienceWith(source, HEALTH.reach);
  }

  /** Something fresh has come. @param time when it was taken, if it is live */
  note(time?: number): void {
    const now = performance.now();
    const [last] = this.#spans;
    const until = now + this.#reach;
    this.#begunAt ??= now;
    if (last && last.until >= now) last.until = until;
    else
      this.#spans = [{ from: now, until }, ...this.#spans.filter((span) => now - span.until < HEALTH.memory)];
    this.#wasSteady ||= this.isSteadyFor(HEALTH.memory);
    if (time === undefined) return;
    this.#delay.note(time, now);
    const recent = this.#lags.filter(({ at }) => now - at < HEALTH.lagSpan);
    this.#lags = [...recent, { at: now, time, lag: this.#delay.lagOf(time, now) }];
  }

  /** What was measured so far says nothing of the stream. */
  forget(): void {
    this.#spans = [];
    this.#begunAt = undefined;
    this.#lags = [];
  }

  /** The stream has ended, and nothing follows its last picture. */
  end(): void {
    const [last] = this.#spans;
    if (last) last.until = Math.min(last.until, performance.now());
    this.#delay = new Delay();
    this.#lags = [];
  }

  /** Whether it has ever played well for the whole time that counts. */
  get wasSteady(): boolean {
    return this.#wasSteady;
  }

  /** For how long it has been measured, in milliseconds. */
  get age(): number {
    return this.#begunAt === undefined ? 0 : Math.min(HEALTH.memory, performance.now() - this.#begunAt);
  }

  /** From 0 to 1. Whatever hasn't begun yet is well. */
  get freshPart(): number {
    const { age } = this;
    if (age === 0) return 1;
    const now = performance.now();
    const fresh = this.#spans.map(({ from, until }) => Math.min(until, now) - Math.max(from, now - age));
    return fresh.reduce((sum, time) => sum + Math.max(0, time), 0) / age;
  }

  get isBad(): boolean {
    return this.age >= HEALTH.firstLook && this.freshPart < HEALTH.bad;
  }

  /** Whether even its quickest pictures come later and later, as where the network doesn't carry it. */
  get isFallingBehind(): boolean {
    if (this.#lags.length === 0) return false;
    // By a clock of whole seconds, each may seem up to one later than it is.
    const doubt = this.#lags.every(({ time }) => time % 1000 === 0) ? 1000 : 0;
    return Math.min(...this.#lags.map(({ lag }) => lag)) > HEALTH.mostArrears + doubt;
  }

  /** Whether it has played well for some time. */
  isSteadyFor(time: number): boolean {
    return this.age >= time && this.freshPart >= HEALTH.steady && !this.isFallingBehind;
  }
}
