import { clamp, isEqual } from 'es-toolkit';
import { ptzDirections } from '../www/scripts/api-v2/head/mediaTypes';
import type { CutOut, Rectangle } from './pictures/Picture';
import { Refusal } from './Refusal';
import type { Camera } from './site/records';

/** A view shows at least this part of its camera's width and height: tenfold zoom. */
const SMALLEST = 0.1;

/** The part of its own size by which a view moves at full speed. Clients ask twenty times a second. */
const STEP = 0.04;

/** How far each direction leads to the right and down, and how much it widens the view, in steps. */
const steps: ReadonlyMap<string, [right: number, down: number, wider: number]> = new Map([
  [ptzDirections.none, [0, 0, 0]],
  [ptzDirections.up, [0, -1, 0]],
  [ptzDirections.down, [0, 1, 0]],
  [ptzDirections.left, [-1, 0, 0]],
  [ptzDirections.right, [1, 0, 0]],
  [ptzDirections.upLeft, [-1, -1, 0]],
  [ptzDirections.upRight, [1, -1, 0]],
  [ptzDirections.downLeft, [-1, 1, 0]],
  [ptzDirections.downRight, [1, 1, 0]],
  [ptzDirections.zoomIn, [0, 0, -1]],
  [ptzDirections.zoomOut, [0, 0, 1]],
]);

/** A digital-PTZ view: a movable rectangle of a camera's picture, whatever its type. It starts with all of it. */
export class DigitalView {
  /** The camera as which it is shown. */
  readonly camera: Camera;
  /** Percent. */
  speed = 50;
  /** Changed in place, so that streams which are running follow it. */
  readonly #cutOut: CutOut;

  /** @param s the session that it belongs to */
  constructor(
    id: number,
    readonly s: string,
    readonly type: string,
    source: Camera,
  ) {
    const { width, height } = source;
    this.#cutOut = { whole: { width, height }, part: { x: 0, y: 0, width, height } };
    this.camera = { ...source, id, cutOut: this.#cutOut };
  }

  /** In whole pixels of the source camera. */
  rectangle(): Rectangle {
    const { x, y, width, height } = this.#cutOut.part;
    const [left, top] = [Math.round(x), Math.round(y)];
    return { x: left, y: top, width: Math.round(x + width) - left, height: Math.round(y + height) - top };
  }

  show(wanted: Rectangle): void {
    this.#cutOut.part = this.#fit(wanted);
  }

  move(direction: string): void {
    this.#cutOut.part = this.#after(direction);
  }

  canMove(direction: string): boolean {
    return !isEqual(this.#after(direction), this.#cutOut.part);
  }

  #after(direction: string): Rectangle {
    const step = steps.get(direction);
    if (!step) throw new Refusal('Unknown direction');
    const [right = 0, down = 0, wider = 0] = step.map((count) => (count * STEP * this.speed) / 100);
    const { x, y, width, height } = this.#cutOut.part;
    const zoomed = this.#fit({ x, y, width: width * (1 + wider), height: height * (1 + wider) });
    return this.#fit({
      ...zoomed,
      x: x + right * width + (width - zoomed.width) / 2,
      y: y + down * height + (height - zoomed.height) / 2,
    });
  }

  /** The nearest rectangle that lies inside the picture and isn't too small. */
  #fit(wanted: Rectangle): Rectangle {
    const { whole } = this.#cutOut;
    const width = clamp(wanted.width, whole.width * SMALLEST, whole.width);
    const height = clamp(wanted.height, whole.height * SMALLEST, whole.height);
    const x = clamp(wanted.x, 0, whole.width - width);
    const y = clamp(wanted.y, 0, whole.height - height);
    return { x, y, width, height };
  }
}
