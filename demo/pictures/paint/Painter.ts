import { type Canvas, createCanvas, type SKRSContext2D } from '@napi-rs/canvas';
import { squaresOf } from '../../frameNumbers';
import { squaresOfOwner } from '../../thumbnailOwners';
import { BEAT, happeningAt } from '../motion';
import type { Aim, Picture } from '../Picture';
import { scenes } from '../scenes';
import { Lens } from '../space/Lens';
import { turnView } from '../space/turnView';
import { Backdrop } from './Backdrop';
import { writeCaption } from './caption';
import { paintSquares } from './squares';

/** Pixels of all backdrops that are kept: eight of 1920 × 1080, or some seventy in the size of a panel. */
const KEPT_PIXELS = 17_000_000;

/** Pixels. A camera that turns shows something new in each picture, and nobody sees more than this in it. */
const SOFT_WIDTH = 800;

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
  /** Holds what is cut or enlarged before it is a picture. */
  readonly #draft = createCanvas(1, 1);
  /** The least lately used first. */
  readonly #backdrops = new Map<string, Backdrop>();

  /** The picture of a camera at some time, as a JPEG. */
  draw(picture: Picture): Buffer {
    const { name, quality, time, minutesEastOfGreenwich, number, owner } = picture;
    const context = contextOf(this.#canvas, picture);
    const clock = wallClock(time, minutesEastOfGreenwich);
    this.#paintSight(context, picture, clock);
    if (name !== undefined) writeCaption(context, name, clock);
    if (number !== undefined) paintSquares(context, squaresOf(number, picture));
    if (owner) paintSquares(context, squaresOfOwner(owner, picture));
    return this.#canvas.encodeSync('jpeg', quality);
  }

  #paintSight(context: SKRSContext2D, picture: Picture, clock: Date): void {
    const { width, height, sight } = picture;
    if (!sight) this.#paintScene(context, picture, clock);
    else if (sight.kind === 'part') {
      const { part } = sight;
      this.#paintScene(contextOf(this.#draft, sight.whole), picture, clock);
      context.drawImage(this.#draft, part.x, part.y, part.width, part.height, 0, 0, width, height);
    } else if (!sight.isTurning) this.#paintScene(context, picture, clock, sight.aim);
    else {
      const scale = Math.min(1, SOFT_WIDTH / width);
      const soft = { width: Math.round(width * scale), height: Math.round(height * scale) };
      this.#paintScene(contextOf(this.#draft, soft), picture, clock, sight.aim);
      context.drawImage(this.#draft, 0, 0, width, height);
    }
  }

  #paintScene(context: SKRSContext2D, { scene, time }: Picture, clock: Date, aim?: Aim): void {
    const { width, height } = context.canvas;
    const happening = happeningAt(scene, time);
    const seconds = happening ? (time - happening.start) / 1000 : 0;
    const moving = [
      ...(scenes[scene].fixture?.(happening?.act.fixture?.(seconds) ?? 0) ?? []),
      ...(happening?.act.show(seconds, happening.dice) ?? []),
    ];
    this.#backdropOf(scene, aim, width, height, clock).paint(context, moving, Math.floor(time / BEAT));
  }

  #backdropOf(
    name: Picture['scene'],
    aim: Aim | undefined,
    width: number,
    height: number,
    clock: Date,
  ): Backdrop {
    const scene = scenes[name];
    const light = scene.light(clock);
    const key = `${name} ${width} ${height} ${JSON.stringify([light, aim])}`;
    const view = aim ? turnView(scene.view, aim) : scene.view;
    const backdrop = this.#backdrops.get(key) ?? new Backdrop(scene, new Lens(view, width, height), light);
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
