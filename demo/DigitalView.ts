import { clamp, isEqual } from 'es-toolkit';
import { type FisheyeKind, fisheyeKinds, rectangleFor, sightOf } from './fisheyeKinds';
import type { Size } from './frameNumbers';
import type { Rectangle, Sight } from './pictures/Picture';
import { type Preset, type Speeds, type Steerable, stepOf } from './ptzCommands';
import type { Camera } from './site/records';

/** A view shows at least this part of its camera's width and height: tenfold zoom. */
const SMALLEST = 0.1;

/** The part of its own size by which a view moves at full speed. Clients ask twenty times a second. */
const STEP = 0.04;

/** Milliseconds after a step in which the next one may follow, so that the picture needn't be sharp. */
const SETTLING = 150;

/** A digital-PTZ view: a movable rectangle of a camera's picture, whatever its type. It starts with all of it. */
export class DigitalView implements Steerable {
  /** The camera as which it is shown. */
  readonly camera: Camera;
  readonly presets: readonly Preset[];
  speeds: Speeds = { pan: 50, tilt: 50, zoom: 50 };
  readonly #whole: Size;
  /** Without one, the view shows its rectangle as it is. */
  readonly #fisheye: FisheyeKind | undefined;
  #part: Rectangle;
  #lastStep = 0;

  /** @param s the session that it belongs to */
  constructor(
    id: number,
    readonly s: string,
    readonly type: string,
    readonly source: Camera,
  ) {
    const { width, height } = source;
    this.#whole = { width, height };
    this.#fisheye = fisheyeKinds[type];
    this.#part = this.#fit({ x: 0, y: 0, width, height });
    this.presets = (this.#fisheye && source.presets) ?? [];
    this.camera = { ...source, ...this.#fisheye?.size, id, sightAt: () => this.#sight() };
  }

  /** In whole pixels of the source camera. */
  rectangle(): Rectangle {
    const { x, y, width, height } = this.#part;
    const [left, top] = [Math.round(x), Math.round(y)];
    return { x: left, y: top, width: Math.round(x + width) - left, height: Math.round(y + height) - top };
  }

  show(wanted: Rectangle): void {
    this.#part = this.#fit(wanted);
  }

  move(direction: string): void {
    this.#part = this.#after(direction);
    this.#lastStep = Date.now();
  }

  recall(preset: Preset): void {
    if (this.#fisheye) this.show(rectangleFor(this.#fisheye, preset, this.#whole));
  }

  canMove(direction: string): boolean {
    return !isEqual(this.#after(direction), this.#part);
  }

  #sight(): Sight {
    const [whole, part] = [this.#whole, this.#part];
    if (!this.#fisheye) return { kind: 'part', whole, part };
    return sightOf(this.#fisheye, part, whole, Date.now() - this.#lastStep < SETTLING);
  }

  #after(direction: string): Rectangle {
    const step = stepOf(direction);
    const { pan, tilt, zoom } = this.speeds;
    const [right, down] = [(step.right * STEP * pan) / 100, (-step.up * STEP * tilt) / 100];
    const wider = (-step.closer * STEP * zoom) / 100;
    const { x, y, width, height } = this.#part;
    const zoomed = this.#fit({ x, y, width: width * (1 + wider), height: height * (1 + wider) });
    return this.#fit({
      ...zoomed,
      x: x + right * width + (width - zoomed.width) / 2,
      y: y + down * height + (height - zoomed.height) / 2,
    });
  }

  /** The nearest rectangle that lies inside the picture and has a size that the view can show. */
  #fit(wanted: Rectangle): Rectangle {
    const whole = this.#whole;
    const largest = this.#fisheye?.largest ?? { width: 1, height: 1 };
    const [widest, highest] = [whole.width * largest.width, whole.height * largest.height];
    const width = clamp(wanted.width, widest * SMALLEST, widest);
    const height = clamp(wanted.height, highest * SMALLEST, highest);
    // What is too large keeps its middle: a dewarped view, which starts with all of it, looks there.
    const x = wanted.x + Math.max(0, wanted.width - width) / 2;
    const y = wanted.y + Math.max(0, wanted.height - height) / 2;
    return {
      x: this.#fisheye ? ((x % whole.width) + whole.width) % whole.width : clamp(x, 0, whole.width - width),
      y: clamp(y, 0, whole.height - height),
      width,
      height,
    };
  }
}
