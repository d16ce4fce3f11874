import { areaOf, type Outline } from './outline';
import { between, cross, dot, length, minus, type Point, plus, times, unit } from './points';

export type View = {
  readonly eye: Point;
  readonly target: Point;
  /** Degrees from the left to the right edge of a 16:9 picture. A fisheye lens sees half of everything. */
  readonly angle: number | 'fisheye';
};

/** Metres before the camera in which nothing can be shown. */
const NEAR = 0.15;

/** Longest straight line, in metres, that still looks right when a fisheye lens bends it. */
const BEND = 0.5;

/** Turns places into places on a picture of one size. */
export class Lens {
  readonly eye: Point;
  /** Radius of a fisheye picture. */
  readonly radius: number;
  readonly #forward: Point;
  readonly #right: Point;
  readonly #up: Point;
  readonly #scale: number;

  constructor(
    readonly view: View,
    readonly width: number,
    readonly height: number,
  ) {
    this.eye = view.eye;
    this.#forward = unit(minus(view.target, view.eye));
    this.#right = unit(cross([0, 1, 0.0001], this.#forward));
    this.#up = cross(this.#forward, this.#right);
    this.radius = Math.min(width, height) * 0.49;
    // A narrower picture loses a little at the sides and shows a little more above and below.
    const crop = Math.sqrt(Math.max(1, (16 / 9) * (height / width)));
    const half = view.angle === 'fisheye' ? 90 : view.angle / 2;
    this.#scale = (width / 2 / Math.tan((half * Math.PI) / 180)) * crop;
  }

  /** The outline of a flat shape; empty when it lies outside of the picture. */
  project(points: readonly Point[]): Outline {
    const outline = this.view.angle === 'fisheye' ? this.#bend(points) : this.#flatten(points);
    return this.#isOutside(outline) ? [] : outline;
  }

  /** The direction from which a point of the picture gets its light. */
  rayAt(x: number, y: number): Point {
    const [across, up] = [x - this.width / 2, this.height / 2 - y];
    if (this.view.angle !== 'fisheye') return this.#inScene([across / this.#scale, up / this.#scale, 1]);
    const reach = Math.hypot(across, up) || 1;
    const angle = Math.min(0.99, reach / this.radius) * (Math.PI / 2);
    return this.#inScene([
      (across / reach) * Math.sin(angle),
      (up / reach) * Math.sin(angle),
      Math.cos(angle),
    ]);
  }

  #inScene([x, y, z]: Point): Point {
    return plus(plus(times(this.#right, x), times(this.#up, y)), times(this.#forward, z));
  }

  /** Pixels for each metre at this place. */
  sizeAt(point: Point): number {
    const distance = this.view.angle === 'fisheye' ? length(minus(point, this.eye)) : this.#inView(point)[2];
    return (
      (this.view.angle === 'fisheye' ? this.radius / (Math.PI / 2) : this.#scale) / Math.max(NEAR, distance)
    );
  }

  #inView(point: Point): Point {
    const away = minus(point, this.eye);
    return [dot(away, this.#right), dot(away, this.#up), dot(away, this.#forward)];
  }

  #flatten(points: readonly Point[]): Outline {
    const outline: number[] = [];
    let last = this.#inView(points[points.length - 1] ?? this.eye);
    for (const point of points) {
      const next = this.#inView(point);
      const isCut = last[2] > NEAR !== next[2] > NEAR;
      if (isCut) this.#add(outline, between(last, next, (NEAR - last[2]) / (next[2] - last[2])));
      if (next[2] > NEAR) this.#add(outline, next);
      last = next;
    }
    return outline;
  }

  #add(outline: number[], [x, y, z]: Point): void {
    outline.push(this.width / 2 + (x / z) * this.#scale, this.height / 2 - (y / z) * this.#scale);
  }

  #bend(points: readonly Point[]): Outline {
    const outline: number[] = [];
    let last = points[points.length - 1] ?? this.eye;
    for (const point of points) {
      const steps = Math.ceil(length(minus(point, last)) / BEND);
      for (let step = 1; step <= steps; step++) {
        const [x, y, z] = this.#inView(between(last, point, step / steps));
        const aside = Math.hypot(x, y) || 1;
        const reach = (Math.atan2(aside, z) / (Math.PI / 2)) * this.radius;
        outline.push(this.width / 2 + (x / aside) * reach, this.height / 2 - (y / aside) * reach);
      }
      last = point;
    }
    return outline;
  }

  #isOutside(outline: Outline): boolean {
    const { left, top, right, bottom } = areaOf([outline]);
    return right < 0 || left > this.width || bottom < 0 || top > this.height;
  }
}
