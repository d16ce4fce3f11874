import { PATIENCE, RECORDED } from '../tuning';
import type { Member } from './Group';

/** Where pictures are `missing`, the player itself has said so. */
type Player = { wellAt: number; pictures: 'expected' | 'missing' | 'none' };

/** Knows which players of a recording should have pictures, and whether they get any. */
export class Pictures {
  /** When each player was last known to be well, and what it should have had since. */
  readonly #players = new Map<Member, Player>();
  /** Up to which playback time everything was seen, and when. */
  #seen = { time: Number.NaN, at: 0 };
  #lastShownAt = Number.NEGATIVE_INFINITY;
  /** How far apart pictures have come lately. A slow network must not pass for a dead one. */
  #usualWait = 0;

  /** Playback starts, or has nothing to miss, at a time. */
  begin(time: number): void {
    this.#seen = { time, at: performance.now() };
  }

  expect(member: Member): void {
    this.#players.set(member, { wellAt: performance.now(), pictures: 'expected' });
  }

  /** The playback time is another one, so a player without pictures may have some there. */
  leaveGaps(): void {
    for (const [member, { pictures }] of this.#players) if (pictures === 'none') this.expect(member);
  }

  /** Whether a player should have a picture, as far as is known. */
  isExpected(member: Member): boolean {
    return this.#players.get(member)?.pictures !== 'none';
  }

  forget(member: Member): void {
    this.#players.delete(member);
  }

  noteFrame(member: Member, time: number): void {
    const wait = Math.min(performance.now() - this.#seen.at, PATIENCE.silence);
    this.#usualWait = Math.max(wait, this.#usualWait * 0.9);
    this.begin(time);
    this.#lastShownAt = this.#seen.at;
    this.expect(member);
  }

  noteGap(member: Member): void {
    this.#players.set(member, { wellAt: performance.now(), pictures: 'none' });
  }

  noteMissing(member: Member): void {
    const { wellAt } = this.#players.get(member) ?? { wellAt: performance.now() };
    this.#players.set(member, { wellAt, pictures: 'missing' });
  }

  /** As far as is known, some player gets what it should have. */
  hasAny(): boolean {
    return [...this.#players].some(
      ([member, { pictures }]) => pictures === 'expected' && !this.isBroken(member),
    );
  }

  /** Others have had pictures for a while since this player got its last one: that is no fault of the network. */
  isBroken(member: Member): boolean {
    const { wellAt } = this.#players.get(member) ?? { wellAt: 0 };
    return wellAt + RECORDED.pictureWait + (member.getFrameInterval() ?? 0) < this.#lastShownAt;
  }

  /** The time from which nothing was seen, once no player has had a picture for too long. */
  findMissed(now: number): number | undefined {
    const expecting = [...this.#players].filter(
      ([member, { pictures }]) => pictures !== 'none' && !this.isBroken(member),
    );
    if (expecting.length === 0) this.begin(now);
    const intervals = expecting.map(([member]) => member.getFrameInterval() ?? 0);
    const patience = RECORDED.pictureWait + Math.min(...intervals) + 2 * this.#usualWait;
    return performance.now() - this.#seen.at > patience ? this.#seen.time : undefined;
  }
}
