import { type AccessUnit, accessUnitsOf } from '../clips/accessUnits';
import { readClip } from '../clips/clipFiles';
import { type ClipName, clipOfOtherSize } from '../clips/clips';
import { clipOfTraits, frameIntervalAfter, type H264Trait } from '../clips/h264Traits';
import { withoutVui } from '../clips/withoutVui';
import type { Feed } from './Feed';

/** So many milliseconds are made up for when this process was busy; a machine that has slept must send no flood. */
const LONGEST_LAG = 1000;

/** No frame of a clip is held back for as many pictures. */
const KEPT_TIMES = 8;

/** Where the frames go. */
type FrameOutlet = {
  isReady(): boolean;
  /** @param time when the picture was taken, in milliseconds since 1970 */
  sendFrame(frame: AccessUnit, time: number): void;
};

/**
 * Plays a clip round and round, as a camera's live H.264. Each frame builds on the one before, so none is left out:
 * while the outlet isn't ready, the clip stands still.
 */
export class ClipFeed implements Feed {
  readonly #outlet: FrameOutlet;
  readonly #traits: readonly H264Trait[];
  readonly #begunAt = performance.now();
  #clip: ClipName;
  /** What is left of this round. */
  #frames: AccessUnit[] = [];
  /** When the last pictures were taken, the newest first. */
  #times: number[];
  #due = performance.now();
  #timer: NodeJS.Timeout | undefined;

  constructor(clip: ClipName, traits: readonly H264Trait[], outlet: FrameOutlet) {
    this.#clip = clipOfTraits(traits) ?? clip;
    this.#traits = traits;
    this.#outlet = outlet;
    const interval = frameIntervalAfter(0, traits);
    this.#times = Array.from({ length: KEPT_TIMES }, (_, age) => Date.now() - (age + 1) * interval);
    this.#play();
  }

  switchClip(): void {
    this.#clip = clipOfOtherSize(this.#clip);
    this.#frames = [];
  }

  stop(): void {
    clearTimeout(this.#timer);
  }

  #play(): void {
    if (this.#frames.length === 0) this.#frames = accessUnitsOf(readClip(this.#clip));
    const frame = this.#outlet.isReady() && this.#frames.shift();
    if (frame) this.#send(frame);
    const now = performance.now();
    const interval = frameIntervalAfter(now - this.#begunAt, this.#traits);
    this.#due = (now - this.#due > LONGEST_LAG ? now : this.#due) + interval;
    this.#timer = setTimeout(() => this.#play(), Math.max(0, this.#due - now));
  }

  #send(frame: AccessUnit): void {
    this.#times = [Date.now(), ...this.#times].slice(0, KEPT_TIMES);
    const taken = this.#times[frame.heldBack] ?? Date.now();
    const time = this.#traits.includes('wholeSeconds') ? taken - (taken % 1000) : taken;
    this.#outlet.sendFrame(this.#traits.includes('noVui') ? withoutVui(frame) : frame, time);
  }
}
