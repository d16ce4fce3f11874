import { clamp, isEqual } from 'es-toolkit';
import { ptzDirections } from '../www/scripts/api-v2/head/mediaTypes';
import type { Aim, Sight } from './pictures/Picture';
import type { SceneName } from './pictures/scenes';
import { type Preset, type Speeds, type Steerable, type Step, stepOf } from './ptzCommands';
import type { PtzPosition } from './steering';

const HOME: Aim = { pan: 0, tilt: 0, zoom: 1 };

/** Degrees a second at full speed, and how many times closer the zoom comes in a second. */
const FASTEST = { pan: 60, tilt: 40, zoom: 3 };

/** Milliseconds that the way to a preset takes, however far it is. */
const GLIDE = 1000;

/** A picture that differs from the one so many milliseconds earlier is one in motion. */
const EXPOSURE = 60;

type Range = readonly [least: number, most: number];

type Limits = { readonly pan: Range; readonly tilt: Range; readonly zoom: Range };

/** Beyond these there is nothing to see. Only some scenes go on beside the picture that a fixed camera has of them. */
const limits: Partial<Record<SceneName, Limits>> = {
  yard: { pan: [-40, 95], tilt: [-20, 10], zoom: [1, 8] },
  perimeter: { pan: [-30, 75], tilt: [-20, 10], zoom: [1, 8] },
};

const NARROW: Limits = { pan: [-10, 10], tilt: [-8, 5], zoom: [1, 5] };

type Movement =
  | { readonly kind: 'resting'; readonly at: Aim }
  | { readonly kind: 'moving'; readonly from: Aim; readonly since: number; readonly step: Step }
  | { readonly kind: 'gliding'; readonly from: Aim; readonly since: number; readonly to: Aim };

/**
 * What turns a mechanical camera. It has no timer: where the camera points follows from the last command and the time,
 * so that all streams of a camera agree. Times are milliseconds since 1970.
 */
export class PtzHead implements Steerable {
  readonly presets: readonly Preset[];
  readonly #limits: Limits;
  #speeds: Speeds = { pan: 50, tilt: 50, zoom: 50 };
  #movement: Movement = { kind: 'resting', at: HOME };

  constructor(scene: SceneName, presets: readonly Preset[] = []) {
    this.#limits = limits[scene] ?? NARROW;
    this.presets = presets;
  }

  get speeds(): Speeds {
    return this.#speeds;
  }

  /** A move that is under way goes on at the new speeds. */
  set speeds(speeds: Speeds) {
    const now = Date.now();
    if (this.#movement.kind === 'moving') {
      this.#movement = { ...this.#movement, from: this.#aimAt(now), since: now };
    }
    this.#speeds = speeds;
  }

  /** Goes on until the next command. */
  move(direction: string): void {
    const step = stepOf(direction);
    const since = Date.now();
    const from = this.#aimAt(since);
    this.#movement =
      direction === ptzDirections.none
        ? { kind: 'resting', at: from }
        : { kind: 'moving', from, since, step };
  }

  recall({ pan, tilt, zoom }: Preset): void {
    const since = Date.now();
    this.#movement = { kind: 'gliding', from: this.#aimAt(since), since, to: { pan, tilt, zoom } };
  }

  /** A camera that was never told to stop counts as moving, also where it can turn no further. */
  positionAt(time: number): PtzPosition {
    const movement = this.#movement;
    const isMoving =
      movement.kind === 'moving' || (movement.kind === 'gliding' && time < movement.since + GLIDE);
    return { ...this.#aimAt(time), isMoving };
  }

  /** What a live picture shows; nothing special at home, so that it costs no more than that of a fixed camera. */
  sightAt(time: number): Sight | undefined {
    const aim = this.#aimAt(time);
    const isTurning = !isEqual(aim, this.#aimAt(time - EXPOSURE));
    if (!isTurning && isEqual(aim, HOME)) return undefined;
    return { kind: 'aimed', aim, isTurning };
  }

  #aimAt(time: number): Aim {
    const movement = this.#movement;
    if (movement.kind === 'resting') return movement.at;
    const { from, since } = movement;
    const elapsed = Math.max(0, time - since);
    if (movement.kind === 'gliding') return between(from, movement.to, Math.min(1, elapsed / GLIDE));
    const { pan, tilt, zoom } = this.#limits;
    const { right, up, closer } = movement.step;
    const seconds = elapsed / 1000;
    // What is seen from close by would rush past at the full speed.
    const degrees = (speed: number, fastest: number) => (seconds * fastest * speed) / 100 / from.zoom;
    return {
      pan: clamp(from.pan + right * degrees(this.#speeds.pan, FASTEST.pan), ...pan),
      tilt: clamp(from.tilt + up * degrees(this.#speeds.tilt, FASTEST.tilt), ...tilt),
      zoom: clamp(from.zoom * FASTEST.zoom ** ((closer * seconds * this.#speeds.zoom) / 100), ...zoom),
    };
  }
}

/** Sets off and arrives softly. */
function between(from: Aim, to: Aim, share: number): Aim {
  if (share === 1) return to;
  const way = share * share * (3 - 2 * share);
  return {
    pan: from.pan + (to.pan - from.pan) * way,
    tilt: from.tilt + (to.tilt - from.tilt) * way,
    zoom: from.zoom * (to.zoom / from.zoom) ** way,
  };
}
