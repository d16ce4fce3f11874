/*
 * Paints a scene in two stages. The constructor puts sky, skyline, surfaces, shadows and standing
 * things on a canvas once; `paint` lays that canvas under a picture and adds blinking lamps and
 * moving things. Since a moving thing goes on top of the finished canvas, the standing patches
 * nearer to the eye are then painted again over it, which is why they are kept with their areas.
 */
import { type Canvas, createCanvas, type SKRSContext2D } from '@napi-rs/canvas';
import type { Scene } from '../scenes/Scene';
import { css } from '../space/color';
import type { Lens } from '../space/Lens';
import type { Light } from '../space/light';
import { backToFront, covers } from '../space/order';
import { type Area, areaOf, doOverlap, type Outline } from '../space/outline';
import { dot, middle, minus, type Point } from '../space/points';
import type { Thing } from '../space/things';
import { paintExpanse } from './expanse';
import { fillHalo, fillPatch, type Patch, patchesOfSurface, patchesOfThing } from './patches';
import { sceneryOf } from './scenery';
import { shadowOf } from './shadow';
import { trace, within } from './trace';
import { veilFor } from './veil';

/** A face of a thing that stands in the scene. */
type Placed = { readonly thing: Thing; readonly patch: Patch; readonly area: Area };

/** Whether a lamp that blinks is on. A beat lasts half a second. */
const isOn = ({ finish: { blink } }: Patch, beat: number) =>
  blink === undefined || Math.sin(blink * 78.233 + beat * (1 + (blink % 3))) > 0;

/** What stands still in a scene, painted once for one size and one light. What moves is painted over it. */
export class Backdrop {
  readonly #canvas: Canvas;
  readonly #veil;
  /** In the order in which they were painted. */
  readonly #placed: readonly Placed[];
  readonly #blinking: readonly Patch[];

  /**
   * A canvas that is handed in is painted on directly and kept, not copied.
   */
  constructor(
    scene: Scene,
    readonly lens: Lens,
    readonly light: Light,
    canvas = createCanvas(lens.width, lens.height),
  ) {
    const { skyline, surfaces, things } = sceneryOf(scene);
    this.#canvas = canvas;
    const context = canvas.getContext('2d');
    this.#paintSky(context);
    for (const thing of skyline) {
      for (const patch of patchesOfThing(thing, lens, light)) fillPatch(context, patch);
    }
    // Large faces are painted at once and yield no patches; the patches of the smaller ones are
    // passed on to the veil.
    const halos = surfaces.flatMap((face) => {
      if (face.finish.isLarge) {
        paintExpanse(context, face, surfaces, lens, light);
        return [];
      }
      const patches = patchesOfSurface(face, lens, light);
      for (const patch of patches) fillPatch(context, patch);
      return patches;
    });
    // After the ground and before the things, so that things cover the shadows and not the
    // reverse.
    this.#paintShadow(context, things);
    this.#placed = things.flatMap((thing) =>
      patchesOfThing(thing, lens, light).map((patch) => ({ thing, patch, area: areaOf([patch.outline]) })),
    );
    const patches = this.#placed.map(({ patch }) => patch);
    this.#blinking = patches.filter(({ finish }) => finish.blink !== undefined);
    // Blinking patches are left out, because this canvas serves many beats and a lamp painted here
    // could not go dark again.
    for (const patch of patches) if (patch.finish.blink === undefined) fillPatch(context, patch);
    this.#veil = veilFor([...halos, ...patches], lens);
  }

  /** Paints the scene with all that moves in it. */
  paint(context: SKRSContext2D, moving: readonly Thing[], beat: number): void {
    const { lens, light } = this;
    // On its own canvas the backdrop is there already. What moves then stays on it, so such a
    // backdrop is good for one picture.
    if (context.canvas !== this.#canvas) context.drawImage(this.#canvas, 0, 0);
    for (const patch of this.#blinking) if (isOn(patch, beat)) fillPatch(context, patch);
    // The shadows of all moving things come before the first of these things, so that none falls
    // over a body painted earlier.
    for (const thing of moving) {
      if (!thing.hasShadow) continue;
      const area = areaOf(shadowOf(thing, light.sun.from, lens));
      const paint = () => this.#paintShadow(context, [thing]);
      this.#paintBehind(context, area, beat, () => within(context, this.#openingTo(thing), paint));
    }
    const patches = backToFront(moving, lens.eye).flatMap((thing) => {
      const visible = patchesOfThing(thing, lens, light).filter((patch) => isOn(patch, beat));
      const area = areaOf(visible.map(({ outline }) => outline));
      const paint = () => {
        for (const patch of visible) fillPatch(context, patch);
      };
      this.#paintBehind(context, area, beat, () => within(context, this.#openingTo(thing), paint), thing);
      return visible;
    });
    // Only now, so that no moving thing painted later cuts into the shine. Halos of standing
    // patches went to `veilFor` instead.
    for (const { halo } of patches) if (halo) fillHalo(context, halo);
    context.drawImage(this.#veil, 0, 0);
  }

  /** Paints something into an area, and again what stands there before it: before `thing`, or on the ground. */
  #paintBehind(context: SKRSContext2D, area: Area, beat: number, paint: () => void, thing?: Thing): void {
    // A shadow comes without a `thing`: it lies on the ground, so whatever stands in its area is
    // painted again.
    const before = this.#placed.filter(
      (placed) => doOverlap(placed.area, area) && (!thing || covers(placed.thing, thing, this.lens.eye)),
    );
    const { left, top, right, bottom } = area;
    // Patches are painted again whole, so the clip keeps them inside the area. Outside it they
    // could cover nearer patches that are not painted again.
    within(
      context,
      before.length > 0 ? [left, top, right, top, right, bottom, left, bottom] : undefined,
      () => {
        paint();
        for (const { patch } of before) if (isOn(patch, beat)) fillPatch(context, patch);
      },
    );
  }

  /** What one can see of a thing: only the doorway if it is beyond one. */
  #openingTo({ doorway, at }: Thing): Outline | undefined {
    if (!doorway) return undefined;
    const { normal, points } = doorway;
    // Gives 1 or -1 for the two sides of the doorway's plane and 0 on it. A thing on the eye's
    // side needs no clipping; one exactly on the plane is clipped as if beyond.
    const sideOf = (place: Point) => Math.sign(dot(minus(place, middle(points)), normal));
    return sideOf(at) === sideOf(this.lens.eye) ? undefined : this.lens.project(points);
  }

  /**
   * All outlines form one path with a single fill, so that shadows that overlap are not darkened
   * twice. The second part of the sun's tint sets the strength: 0 gives 0.15, 0.5 gives 0.35.
   */
  #paintShadow(context: SKRSContext2D, things: readonly Thing[]): void {
    const { from, tint } = this.light.sun;
    context.beginPath();
    for (const thing of things) {
      if (thing.hasShadow) for (const outline of shadowOf(thing, from, this.lens)) trace(context, outline);
    }
    context.fillStyle = `rgba(0,0,0,${0.15 + 0.4 * tint[1]})`;
    context.fill();
  }

  #paintSky(context: SKRSContext2D): void {
    const { width, height } = this.lens;
    // The gradient ends halfway down; below that the canvas goes on with its last colour, the
    // haze.
    const gradient = context.createLinearGradient(0, 0, 0, height / 2);
    gradient.addColorStop(0, css(this.light.zenith));
    gradient.addColorStop(1, css(this.light.haze.color));
    context.fillStyle = gradient;
    context.fillRect(0, 0, width, height);
  }
}
