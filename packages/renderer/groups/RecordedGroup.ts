import { RECORDED, UNKNOWN_FRAME_RATE } from '../tuning';
import type { Member } from './Group';
import { Pictures } from './Pictures';
import { SearchGroup } from './SearchGroup';

/** Recorded video whose time runs here, by the clock. Where no player gets the pictures that it should have, it waits. */
export class RecordedGroup extends SearchGroup {
  readonly kind = 'recorded';
  readonly #pictures = new Pictures();
  /**
   * After a start or seek, and where what comes next is missing, the time waits for a frame, as long as any of these
   * players may bring one.
   */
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
    this.#pictures.expect(member);
    if (this.#hold?.awaited.size === 0) this.#await([member]);
    else this.#hold?.awaited.add(member);
    return () => {
      leave();
      this.#pictures.forget(member);
      if (this.#hold?.awaited.delete(member) && this.#hold.awaited.size === 0) this.#await([]);
    };
  }

  override noteFrame(member: Member): void {
    this.#pictures.noteFrame(member, this.clock.exactTime);
    if (!this.#hold) return;
    this.#run();
    for (const each of this.members) each.tryAgain();
  }

  override noteMissing(member: Member): void {
    this.#pictures.noteMissing(member);
    if (this.#hold || this.speed === 0 || this.#pictures.hasAny()) return;
    this.clock.set({ speed: 0 });
    this.#await([...this.members].filter((each) => this.#pictures.isExpected(each)));
  }

  override noteNoFrame(member: Member): void {
    this.#pictures.noteGap(member);
    this.#stopAwaiting(member);
  }

  /** What a dead spot has swallowed is played once it is over: somebody may be looking for just that. */
  protected override onTick(): void {
    const missed = this.speed > 0 ? this.#pictures.findMissed(this.clock.exactTime) : undefined;
    if (missed !== undefined) this.#startAt(missed);
    super.onTick();
  }

  #startAt(time: number): void {
    this.#endHold();
    this.#pictures.begin(time);
    this.#pictures.leaveGaps();
    this.clock.set({ time, speed: 0 });
    if (this.wantedSpeed > 0) this.#await(this.members);
    this.jump();
  }

  /** Without players, as where there is only sound, nothing holds the time up. Those of a new page join at once. */
  #await(members: Iterable<Member>): void {
    this.#endHold();
    const awaited = new Set(members);
    const giveUp = () => (awaited.size > 0 ? this.#stopAwaitingBroken() : this.#run());
    const timer = window.setInterval(giveUp, awaited.size > 0 ? RECORDED.pictureWait : 0);
    this.#hold = { awaited, timer };
  }

  #stopAwaiting(member: Member): void {
    if (this.#hold?.awaited.delete(member) && this.#hold.awaited.size === 0) this.#run();
  }

  #stopAwaitingBroken(): void {
    for (const member of this.members) if (this.#pictures.isBroken(member)) this.#stopAwaiting(member);
  }

  #run(): void {
    this.#endHold();
    this.clock.set({ speed: this.wantedSpeed });
  }

  #endHold(): void {
    clearInterval(this.#hold?.timer);
    this.#hold = undefined;
  }
}
