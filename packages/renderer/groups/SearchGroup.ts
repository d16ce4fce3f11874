import { Clock } from './Clock';
import { Group } from './Group';

/** What both kinds of recorded video have in common: a range, and a playback time that is reported. */
export abstract class SearchGroup extends Group {
  onTimeUpdate: ((time: Date) => void) | undefined;
  readonly clock: Clock;
  protected range: { start: number; end: number };
  /** As the application has set it. */
  protected wantedSpeed = 0;
  #jumps = 0;
  #isPositioned = false;

  constructor(start: number) {
    super();
    this.range = { start, end: Number.POSITIVE_INFINITY };
    this.clock = new Clock(start, { onTick: () => this.onTick(), onEnd: () => this.tellMembers() });
  }

  get speed(): number {
    return this.clock.isAtEnd ? 0 : this.wantedSpeed;
  }

  get position(): number | undefined {
    return this.#isPositioned ? this.#jumps : undefined;
  }

  now(): number {
    return this.clock.time;
  }

  abstract step(direction: 1 | -1): void;

  /** Leaves nothing running. It can be started again. */
  abstract stop(): void;

  /** Doesn't move the playback time. */
  setRange(start: number, end: number): void {
    this.range = { start, end };
    this.clock.set({ end });
    this.tellMembers();
  }

  /** The players are to start anew at the playback time. */
  protected jump(): void {
    this.#jumps += 1;
    this.#isPositioned = true;
    this.tellMembers();
  }

  /** The players are to ask for nothing until the next jump. */
  protected losePosition(): void {
    this.#isPositioned = false;
    this.tellMembers();
  }

  /** Is called a few times a second while the time runs. */
  protected onTick(): void {
    this.reportTime();
  }

  protected reportTime(): void {
    this.onTimeUpdate?.(new Date(this.now()));
  }
}
