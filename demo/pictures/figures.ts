import { BEAT, happeningAt, motionBetween } from './motion';
import type { Picture } from './Picture';
import { scenes } from './scenes';
import { Lens } from './space/Lens';
import { areaOf } from './space/outline';
import { plus } from './space/points';
import { type Thing, turned } from './space/things';

export type FigureKind = 'person' | 'vehicle';

/** What a fixed camera sees: its scene, and the size of its picture. */
export type Look = Pick<Picture, 'scene' | 'width' | 'height'>;

/** A person or a vehicle in the picture of a camera. */
export type Figure = {
  readonly kind: FigureKind;
  /** What it takes up, in ten-thousandths of the picture. */
  readonly box: { left: number; top: number; right: number; bottom: number };
};

export type Sighting = Figure & {
  /** Milliseconds since 1970, in whole seconds. */
  readonly time: number;
};

/** Ten-thousandths of the picture: what is cut off by its edge is no good likeness. */
const WHOLE = 10_000;

/** Metres. Nobody is as long as a vehicle. */
const LONGEST_PERSON = 1.8;

/** All that moves in a scene, with what it carries or drives. */
function figuresAt({ scene, width, height }: Look, time: number): Figure[] {
  const happening = happeningAt(scene, time);
  if (!happening) return [];
  const { act, dice, start } = happening;
  const lens = new Lens(scenes[scene].view, width, height);
  // The beam of a headlight throws no shadow.
  const bodies = act.show((time - start) / 1000, dice).filter(({ hasShadow }) => hasShadow);
  return bodies.flatMap((body) => {
    const corners = body.solids.flatMap((solid) => solid.corners);
    const outline = lens.project(corners.map((corner) => plus(turned(corner, body.turn), body.at)));
    if (outline.length === 0) return [];
    const { left, top, right, bottom } = areaOf([outline]);
    const part = (pixels: number, side: number) => Math.round((pixels / side) * WHOLE);
    const box = {
      left: part(left, width),
      top: part(top, height),
      right: part(right, width),
      bottom: part(bottom, height),
    };
    return { kind: kindOf(body), box };
  });
}

function kindOf({ low, high }: Thing): FigureKind {
  return Math.max(high[0] - low[0], high[2] - low[2]) > LONGEST_PERSON ? 'vehicle' : 'person';
}

const sizeOf = ({ box }: Figure) => (box.right - box.left) * (box.bottom - box.top);

const isWhole = ({ box }: Figure) =>
  box.left >= 0 && box.top >= 0 && box.right <= WHOLE && box.bottom <= WHOLE;

/**
 * Each figure of a kind that comes into the picture from `start` to `end`, at the moment at which it can be seen best:
 * whole, and as close as it comes. Events tell whole seconds.
 */
export function sightingsBetween(look: Look, kind: FigureKind, start: number, end: number): Sighting[] {
  // Whatever happens takes less than a minute, so that what is under way then isn't cut off.
  const happenings = motionBetween(look.scene, start - 60_000, end + 60_000);
  const underWay = happenings.filter((happening) => happening.start < end && happening.end > start);
  return underWay.flatMap((happening) => {
    let best: Sighting | undefined;
    for (let time = Math.ceil(happening.start / 1000) * 1000; time < happening.end - BEAT; time += 1000) {
      for (const figure of figuresAt(look, time)) {
        if (figure.kind !== kind || !isWhole(figure)) continue;
        if (!best || sizeOf(figure) > sizeOf(best)) best = { ...figure, time };
      }
    }
    return best && start <= best.time && best.time < end ? best : [];
  });
}
