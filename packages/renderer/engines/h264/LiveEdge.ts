import { LIVE_EDGE } from '../../tuning';

/** How a video element stands when the next frames come. */
export type Standing = {
  /** Milliseconds of video that it has yet to play, and how many frames those are. */
  reserve: number;
  backlog: number;
  /** Milliseconds by which its clock has run ahead of its picture. */
  arrears: number;
};

/** The frames that have come: how many, how far apart in milliseconds, and how many the decoder will hold back. */
export type Arrival = { frames: number; interval: number; depth: number };

/**
 * Keeps a live stream as fresh as its network allows. A reserve that no frame has needed for a while is played away by
 * giving the next frames less time, and one that was too small grows the other way. The element's rate is never
 * touched: WebKit drops frames at any other than 1, and buffers anew at each change.
 */
export class LiveEdge {
  /** By how much the recent frames would have been early, had the reserve been what it is now. */
  #spares: { spare: number; at: number }[] = [];
  /** The most frames that have come together. */
  #longestRun = 1;
  #margin = LIVE_EDGE.margin;

  /** The element has had no frame left to show at this position, in milliseconds. */
  noteDryRun(position: number): void {
    const { step, most, from } = LIVE_EDGE.widening;
    if (position >= from) this.#margin = Math.min(this.#margin + step, most);
  }

  /** Gives the milliseconds for which each of the frames is to be shown, or that all before them are to be left out. */
  advise({ reserve, backlog, arrears }: Standing, arrival: Arrival, now: number): number | 'jump' {
    const { frames, interval, depth } = arrival;
    const limitOf = (limit: { time: number; frames: number }) => limit.time + limit.frames * interval;
    this.#longestRun = Math.max(this.#longestRun, frames);
    // Frames that come in runs fill the reserve by fits, and those that the decoder holds back need the next run.
    const swing = (this.#longestRun - 1) * interval;
    const held = depth * interval + swing;

    const isDropping = arrears > limitOf(LIVE_EDGE.mostArrears);
    if (isDropping || backlog * interval - held - swing > limitOf(LIVE_EDGE.mostBacklog)) {
      this.#spares = [];
      return 'jump';
    }

    const span = frames * interval;
    const spare = reserve - held - this.#margin - LIVE_EDGE.arrearsWeight * arrears;
    const gentleCut = Math.min(
      Math.max(LIVE_EDGE.gain * this.#findUnused(spare, now), -LIVE_EDGE.mostGrowth),
      LIVE_EDGE.mostCut * span,
    );
    const excess = reserve - held - swing - arrears - limitOf(LIVE_EDGE.mostReserve);
    const duration = Math.round(
      Math.max(LIVE_EDGE.shortestFrame, (span - Math.max(gentleCut, excess)) / frames),
    );
    for (const recent of this.#spares) recent.spare -= span - frames * duration;
    return duration;
  }

  /** How much of the reserve no recent frame has needed; less than 0 when one has needed more. */
  #findUnused(spare: number, now: number): number {
    this.#spares = [...this.#spares.filter(({ at }) => now - at < LIVE_EDGE.memory), { spare, at: now }];
    return Math.min(...this.#spares.map((recent) => recent.spare));
  }
}
