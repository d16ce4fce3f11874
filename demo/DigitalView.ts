import { clamp, isEqual } from 'es-toolkit';
import type { Rectangle } from './pictures/Picture';
import { type Preset, type Speeds, type Steerable, stepOf } from './ptzCommands';
import type { Camera } from './site/records';

/** A view shows at least this part of its camera's width and height: tenfold zoom. */
const SMALLEST = 0.1;

/** The part of its own size by which a view moves at full speed. Clients ask twenty times a second. */
const STEP = 0.04;

/** A digital-PTZ view: a movable rectangle of a camera's picture, whatever its type. It starts with all of it. */
export class DigitalView implements Steerable {
  /** The camera as which it is shown. */
  readonly camera: Camera;
  readonly presets: readonly Preset[] = [];
  speeds: Speeds = { pan: 50, tilt: 50, zoom: 50 };
  readonly #whole: { width: number; height: number };
  #part: Rectangle;

  /** @param s the session that it belongs to */
  constructor(
    id: number,
    readonly s: string,
    readonly type: string,
    source: Camera,
  ) {
    const { width, height } = source;
    this.#whole = { width, height };
    this.#part = { x: 0, y: 0, width, height };
    this.camera = { ...source, id, sightAt: () => ({ kind: 'part', whole: this.#whole, part: this.#part }) };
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
  }

  recall(): void {}

  canMove(direction: string): boolean {
    return !isEqual(this.#after(direction), this.#part);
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

  /** The nearest rectangle that lies inside the picture and isn't too small. */
  #fit(wanted: Rectangle): Rectangle {
    const whole = this.#whole;
    const width = clamp(wanted.width, whole.width * SMALLEST, whole.width);
    const height = clamp(wanted.height, whole.height * SMALLEST, whole.height);
    const x = clamp(wanted.x, 0, whole.width - width);
    const y = clamp(wanted.y, 0, whole.height - height);
    return { x, y, width, height };
  }
}
