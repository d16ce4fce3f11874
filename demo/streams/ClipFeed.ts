import { type AccessUnit, accessUnitsOf } from '../clips/accessUnits';
import { readClip } from '../clips/clipFiles';
import { CLIP_FRAME_RATE, type ClipName, clipOfOtherSize } from '../clips/clips';
import type { Feed, Outlet } from './Feed';
import { h264Message } from './messages';

const FRAME_INTERVAL = 1000 / CLIP_FRAME_RATE;

/** So many milliseconds are made up for when this process was busy; a machine that has slept must send no flood. */
const LONGEST_LAG = 1000;

/**
 * Plays a clip round and round, as a camera's live H.264. Each frame builds on the one before, so none is left out:
 * while the outlet isn't ready, the clip stands still.
 */
export class ClipFeed implements Feed {
  readonly #outlet: Outlet;
  #clip: ClipName;
  /** What is left of this round. */
  #frames: AccessUnit[] = [];
  #due = performance.now();
  #timer: NodeJS.Timeout | undefined;

  constructor(clip: ClipName, outlet: Outlet) {
    this.#clip = clip;
    this.#outlet = outlet;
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
    if (frame) this.#outlet.send(h264Message(frame, Date.now()));
    const now = performance.now();
    this.#due = (now - this.#due > LONGEST_LAG ? now : this.#due) + FRAME_INTERVAL;
    this.#timer = setTimeout(() => this.#play(), Math.max(0, this.#due - now));
  }
}
