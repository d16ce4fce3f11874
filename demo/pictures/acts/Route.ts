import { between, length, minus, type Point } from '../space/points';

/** Places in their order; a number between two of them is a pause in seconds. */
export type Stops = readonly (Point | number)[];

type Leg = { readonly from: Point; readonly to: Point; readonly start: number; readonly length: number };

/** Seconds around a moment over which the speed is averaged, so that nobody starts or stops at once. */
const EASE = [-0.6, -0.3, 0, 0.3, 0.6];

/** A way through a scene at a steady speed, with pauses. */
export class Route {
  readonly lasts: number;
  readonly #legs: readonly Leg[];
  /** Metres gone at some second; in between, the speed is steady. */
  readonly #progress: readonly { readonly second: number; readonly metres: number }[];

  constructor(stops: Stops, speed: number) {
    const legs: Leg[] = [];
    const progress = [{ second: 0, metres: 0 }];
    let [second, metres] = [0, 0];
    let last: Point | undefined;
    for (const stop of stops) {
      if (typeof stop === 'number') second += stop;
      else {
        if (last) {
          const leg = { from: last, to: stop, start: metres, length: length(minus(stop, last)) };
          legs.push(leg);
          metres += leg.length;
          second += leg.length / speed;
        }
        last = stop;
      }
      progress.push({ second, metres });
    }
    this.#legs = legs;
    this.#progress = progress;
    this.lasts = second;
  }

  /** Metres gone after some seconds; starts and stops are soft. */
  metresAt(seconds: number): number {
    return EASE.reduce((sum, shift) => sum + this.#steadyMetresAt(seconds + shift), 0) / EASE.length;
  }

  #steadyMetresAt(seconds: number): number {
    const next = this.#progress.findIndex(({ second }) => second > seconds);
    const [from, to] = [this.#progress[next - 1], this.#progress[next]];
    if (!from || !to) return seconds <= 0 ? 0 : (this.#progress.at(-1)?.metres ?? 0);
    return from.metres + ((to.metres - from.metres) * (seconds - from.second)) / (to.second - from.second);
  }

  /** Where something of some length is after some seconds, and which way it faces. */
  poseAt(seconds: number, length: number): { at: Point; turn: number; metres: number } {
    const metres = this.metresAt(seconds);
    const [back, front] = [this.#placeAt(metres - length / 2), this.#placeAt(metres + length / 2)];
    return {
      at: between(back, front, 0.5),
      turn: Math.atan2(front[0] - back[0], front[2] - back[2]),
      metres,
    };
  }

  /** The place so many metres along the route; the first and the last leg go on beyond its ends. */
  #placeAt(metres: number): Point {
    const leg = this.#legs.findLast(({ start }) => start <= metres) ?? this.#legs[0];
    return leg ? between(leg.from, leg.to, (metres - leg.start) / leg.length) : [0, 0, 0];
  }
}
