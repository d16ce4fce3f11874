import { RECORDED, UNKNOWN_FRAME_RATE } from '../tuning';
import type { Member } from './Group';
import { SearchGroup } from './SearchGroup';

/** Recorded video whose time runs here, by the clock. */
export class RecordedGroup extends SearchGroup {
  readonly kind = 'recorded';
  /** After a start or seek the time waits for the first frame, as long as any of these players may bring one. */
  #hold: { awaited: Set<Member>; timer: number } | undefined;

  setSpeed(speed: number): void {
    const isStart = this.wantedSpeed === 0 && speed > 0;
    const isStop = this.wantedSpeed > 0 && speed === 0;
    this.wantedSpeed = speed;
    if (isStart) this.#startAt(this.clock.exactTime);
    else if (isStop || !this.#hold) this.#run();
    this.tellMembers();
    if (isStop) this.reportTime();
  }

  /** A time outside the range is kept: the new range may come a moment later. */
  seek(time: number): void {
    if (Number.isNaN(time)) return;
    this.#startAt(time);
    this.reportTime();
  }

  /** Moves by one frame of the fastest player, but not out of the range. */
  step(direction: 1 | -1): void {
    const intervals = [...this.members].flatMap((member) => member.getFrameInterval() ?? []);
    const interval = intervals.length > 0 ? Math.min(...intervals) : 1000 / UNKNOWN_FRAME_RATE;
    const from = this.clock.exactTime;
    const { start, end } = this.range;
    this.seek(Math.min(Math.max(from + direction * interval, Math.min(from, start)), Math.max(from, end)));
  }

  stop(): void {
    this.wantedSpeed = 0;
    this.#run();
  }

  override join(member: Member): () => void {
    const leave = super.join(member);
    if (this.#hold?.awaited.size === 0) this.#await([member]);
    else this.#hold?.awaited.add(member);
    return () => {
      leave();
      if (this.#hold?.awaited.delete(member) && this.#hold.awaited.size === 0) this.#await([]);
    };
  }

  override noteFrame(): void {
    if (this.#hold) this.#run();
  }

  override noteNoFrame(member: Member): void {
    if (this.#hold?.awaited.delete(member) && this.#hold.awaited.size === 0) this.#run();
  }

  #startAt(time: number): void {
    this.#endHold();
    this.clock.set({ time, speed: 0 });
    if (this.wantedSpeed > 0) this.#await(this.members);
    this.jump();
  }

  /** Without players, as where there is only sound, nothing holds the time up. Those of a new page join at once. */
  #await(members: Iterable<Member>): void {
    this.#endHold();
    const awaited = new Set(members);
    const timer = window.setTimeout(() => this.#run(), awaited.size > 0 ? RECORDED.firstFrameWait : 0);
    this.#hold = { awaited, timer };
  }

  #run(): void {
    this.#endHold();
    this.clock.set({ speed: this.wantedSpeed });
  }

  #endHold(): void {
    clearTimeout(this.#hold?.timer);
    this.#hold = undefined;
  }
}
