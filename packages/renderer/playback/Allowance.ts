import { beginTrial, getCarried, isQuick, noteCarried, noteTooMuch } from '../network/capacity';
import { hostOfSocket } from '../network/hostOfSocket';
import type { Source } from '../Source';
import { isLarger, type Size, sizeOf } from '../screen/geometry';
import { SET_ASIDE, TRIAL } from '../tuning';

/** What the smallest stream fills. */
const SMALLEST: Size = { width: 1, height: 1 };

const times = ({ width, height }: Size, factor: number): Size => ({
  width: width * factor,
  height: height * factor,
});

const holds = (room: Size, size: Size): boolean => room.width >= size.width && room.height >= size.height;

/** How much of a panel's width or height a picture fills: where they differ in shape, bars lie along the other one. */
const partOf = (panel: Size, { width, height }: Size): number =>
  Math.max(width / panel.width, height / panel.height);

/** The size in which a panel shows the whole of a picture and no more, but for the bars. */
function shrinkAround(panel: Size, picture: Size): Size {
  const { width, height } = times(panel, Math.min(1, partOf(panel, picture)));
  return { width: Math.round(width), height: Math.round(height) };
}

/**
 * How large the streams of a player may be. WebSockets bring all that they are asked for, however late, and what is on its way can't
 * be called back. So where nobody knows what the network carries, a player begins with the smallest stream, and tries a larger one
 * beside it once that plays well.
 */
export class Allowance {
  #most: Size | undefined;
  /** How many times as wide the next stream may be. */
  #step = TRIAL.step;
  #triesAt = 0;
  #failures = 0;

  /** The size for which a stream may be chosen now. */
  limit(surface: Size, sources: readonly Source[]): Size {
    const socket = sources.find(({ src }) => hostOfSocket(src));
    if (!socket) return surface;
    this.#most ??= getCarried(socket.src) ?? SMALLEST;
    return shrinkAround(surface, this.#most);
  }

  /**
   * Allows for a larger stream, beside one that plays well. Tells whether that changes what is played.
   * @param isAnother whether another one than that would be chosen for a size
   */
  raise({ src, ...present }: Source, surface: Size, isAnother: (size: Size) => boolean): boolean {
    if (!this.#most || partOf(surface, this.#most) >= 1 || performance.now() < this.#triesAt) return false;
    const known = getCarried(src);
    const isKnown = known !== undefined && !holds(this.#most, known);
    const own = sizeOf(present) ?? surface;
    const step = known || !isQuick(src) ? this.#step : TRIAL.firstStep;
    const next = isKnown ? known : times(holds(own, this.#most) ? own : this.#most, step);
    const isTried = isAnother(shrinkAround(surface, next));
    if (isTried && !beginTrial(src)) return false;
    this.#most = next;
    return isTried;
  }

  /** A stream has taken over from another one. */
  noteSuccession(before: Source, next: Source): void {
    const size = sizeOf(next);
    if (!size || !isLarger(next, before)) return;
    this.#step *= TRIAL.step;
    this.#failures = 0;
    noteCarried(next.src, size);
  }

  /** For some time, nothing comes through that is larger than a part of this stream. */
  lowerTo(source: Source, part = 1): void {
    const own = sizeOf(source);
    if (!own) return;
    const pause = Math.min(SET_ASIDE.firstPause * 2 ** this.#failures, SET_ASIDE.longestPause);
    this.#most = times(own, part);
    this.#step = TRIAL.step;
    this.#triesAt = performance.now() + pause;
    this.#failures += 1;
    noteTooMuch(source.src, this.#most, SET_ASIDE.firstPause);
  }
}
