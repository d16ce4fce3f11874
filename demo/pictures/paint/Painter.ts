import { type Canvas, createCanvas, type SKRSContext2D } from '@napi-rs/canvas';
import { squaresOf } from '../../frameNumbers';
import { squaresOfFrameOwner } from '../../frameOwners';
import { squaresOfOwner } from '../../thumbnailOwners';
import { BEAT, happeningAt } from '../motion';
import type { Aim, Picture, Strip } from '../Picture';
import { scenes } from '../scenes';
import { Backdrops } from './Backdrops';
import { writeCaption } from './caption';
import { paintSquares } from './squares';
import { unroll } from './unroll';

/** Pixels. While a camera turns, each picture is painted from scratch, and nobody sees more than this in it. */
const SOFT_WIDTH = 640;

/** Round pictures grow in steps of so many pixels, since each size has a backdrop of its own. */
const ROUND_STEP = 256;
const LARGEST_ROUND = 2048;

/** Height in pixels of the line between two strips. */
const SEAM = 3;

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
  /** Holds what is cut, enlarged or unrolled before it is a picture. */
  readonly #draft = createCanvas(1, 1);
  readonly #backdrops = new Backdrops();

  /** The picture of a camera at some time, as a JPEG. */
  draw(picture: Picture): Buffer {
    const { name, quality, time, minutesEastOfGreenwich, number, owner } = picture;
    const context = contextOf(this.#canvas, picture);
    const clock = wallClock(time, minutesEastOfGreenwich);
    this.#paintSight(context, picture, clock);
    if (name !== undefined) writeCaption(context, name, clock);
    if (number !== undefined) paintSquares(context, squaresOf(number, picture));
    const squaresOfWhose = number === undefined ? squaresOfOwner : squaresOfFrameOwner;
    if (owner) paintSquares(context, squaresOfWhose(owner, picture));
    return this.#canvas.encodeSync('jpeg', quality);
  }

  #paintSight(context: SKRSContext2D, picture: Picture, clock: Date): void {
    const { width, height, sight } = picture;
    switch (sight?.kind) {
      case undefined:
        this.#paintScene(context, picture, clock);
        break;
      case 'part': {
        const { x, y, width: partWidth, height: partHeight } = sight.part;
        this.#paintScene(contextOf(this.#draft, sight.whole), picture, clock);
        context.drawImage(this.#draft, x, y, partWidth, partHeight, 0, 0, width, height);
        break;
      }
      case 'aimed':
        if (sight.isTurning) {
          const scale = Math.min(1, SOFT_WIDTH / width);
          const soft = { width: Math.round(width * scale), height: Math.round(height * scale) };
          this.#paintScene(contextOf(this.#draft, soft), picture, clock, sight.aim, this.#draft);
          context.drawImage(this.#draft, 0, 0, width, height);
        } else this.#paintScene(context, picture, clock, sight.aim);
        break;
      case 'unrolled':
        this.#paintStrips(context, picture, clock, sight.strips);
        break;
    }
  }

  #paintStrips(context: SKRSContext2D, picture: Picture, clock: Date, strips: readonly Strip[]): void {
    const { width, height } = picture;
    const narrowest = Math.min(...strips.map(({ across }) => across));
    const asSharp = (width / narrowest) * 180; // from edge to edge, a fisheye lens sees half of everything
    const side = Math.min(LARGEST_ROUND, Math.ceil(asSharp / ROUND_STEP) * ROUND_STEP);
    const draft = contextOf(this.#draft, { width: side, height: side });
    const { lens } = this.#paintScene(draft, picture, clock);
    const round = draft.getImageData(0, 0, side, side);
    context.fillStyle = '#000000';
    const stripHeight = Math.floor(height / strips.length);
    strips.forEach((strip, index) => {
      const laidOut = context.createImageData(width, stripHeight);
      unroll(round, lens.radius, strip, laidOut);
      context.putImageData(laidOut, 0, index * stripHeight);
      context.fillRect(0, index * stripHeight - SEAM, width, SEAM);
    });
  }

  #paintScene(context: SKRSContext2D, { scene, time }: Picture, clock: Date, aim?: Aim, canvas?: Canvas) {
    const { width, height } = context.canvas;
    const happening = happeningAt(scene, time);
    const seconds = happening ? (time - happening.start) / 1000 : 0;
    const moving = [
      ...(scenes[scene].fixture?.(happening?.act.fixture?.(seconds) ?? 0) ?? []),
      ...(happening?.act.show(seconds, happening.dice) ?? []),
    ];
    const backdrop = this.#backdrops.get({ scene, width, height, aim, canvas }, clock);
    backdrop.paint(context, moving, Math.floor(time / BEAT));
    return backdrop;
  }
}
