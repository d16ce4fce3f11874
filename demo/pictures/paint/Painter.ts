import { type Canvas, createCanvas, type SKRSContext2D } from '@napi-rs/canvas';
import { squaresOf } from '../../frameNumbers';
import { squaresOfOwner } from '../../thumbnailOwners';
import { BEAT, happeningAt } from '../motion';
import type { Picture } from '../Picture';
import { scenes } from '../scenes';
import { Lens } from '../space/Lens';
import { Backdrop } from './Backdrop';
import { writeCaption } from './caption';
import { paintSquares } from './squares';

/** Pixels of all backdrops that are kept: eight of 1920 × 1080, or some seventy in the size of a panel. */
const KEPT_PIXELS = 17_000_000;

/** A date whose local hours and minutes are those of a place so far east of Greenwich. */
function wallClock(time: number, minutesEast?: number): Date {
  const minutesHere = -new Date(time).getTimezoneOffset();
  return new Date(time + ((minutesEast ?? minutesHere) - minutesHere) * 60_000);
}

function contextOf(canvas: Canvas, { width, height }: Pick<Picture, 'width' | 'height'>): SKRSContext2D {
  if (canvas.width !== width) canvas.width = width;
  if (canvas.height !== height) canvas.height = height;
  return canvas.getContext('2d');
}

/** Draws pictures one after the other. */
export class Painter {
  readonly #canvas = createCanvas(1, 1);
  /** Holds the whole of which a picture shows a part. */
  readonly #uncut = createCanvas(1, 1);
  /** The least lately used first. */
  readonly #backdrops = new Map<string, Backdrop>();

  /** The picture of a camera at some time, as a JPEG. */
  draw(picture: Picture): Buffer {
    const { name, quality, time, minutesEastOfGreenwich, number, owner, cutOut } = picture;
    const context = contextOf(this.#canvas, picture);
    const clock = wallClock(time, minutesEastOfGreenwich);
    if (cutOut) {
      const { x, y, width, height } = cutOut.part;
      this.#paintScene(contextOf(this.#uncut, cutOut.whole), picture, clock);
      context.drawImage(this.#uncut, x, y, width, height, 0, 0, picture.width, picture.height);
    } else {
      this.#paintScene(context, picture, clock);
    }
    if (name !== undefined) writeCaption(context, name, clock);
    if (number !== undefined) paintSquares(context, squaresOf(number, picture));
    if (owner) paintSquares(context, squaresOfOwner(owner, picture));
    return this.#canvas.encodeSync('jpeg', quality);
  }

  #paintScene(context: SKRSContext2D, { scene, time }: Picture, clock: Date): void {
    const { width, height } = context.canvas;
    const happening = happeningAt(scene, time);
    const seconds = happening ? (time - happening.start) / 1000 : 0;
    const moving = [
      ...(scenes[scene].fixture?.(happening?.act.fixture?.(seconds) ?? 0) ?? []),
      ...(happening?.act.show(seconds, happening.dice) ?? []),
    ];
    this.#backdropOf(scene, width, height, clock).paint(context, moving, Math.floor(time / BEAT));
  }

  #backdropOf(name: Picture['scene'], width: number, height: number, clock: Date): Backdrop {
    const scene = scenes[name];
    const light = scene.light(clock);
    const key = `${name} ${width} ${height} ${JSON.stringify(light)}`;
    const backdrop =
      this.#backdrops.get(key) ?? new Backdrop(scene, new Lens(scene.view, width, height), light);
    this.#backdrops.delete(key);
    this.#backdrops.set(key, backdrop);
    let kept = 0;
    for (const [oldKey, { lens }] of [...this.#backdrops].reverse()) {
      kept += lens.width * lens.height;
      if (kept > KEPT_PIXELS && oldKey !== key) this.#backdrops.delete(oldKey);
    }
    return backdrop;
  }
}
