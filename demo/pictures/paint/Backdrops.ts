import type { Canvas } from '@napi-rs/canvas';
import type { Aim, Picture } from '../Picture';
import { scenes } from '../scenes';
import { Lens } from '../space/Lens';
import { turnView } from '../space/turnView';
import { Backdrop } from './Backdrop';

/** Pixels of all backdrops that are kept: eight of 1920 × 1080, or some seventy in the size of a panel. */
const KEPT_PIXELS = 17_000_000;

export type Wanted = Pick<Picture, 'scene' | 'width' | 'height'> & {
  /** Left out for the home position. */
  readonly aim?: Aim;
  /** Takes a backdrop for which nobody will ask again; the picture is then painted over it. */
  readonly canvas?: Canvas;
};

/** Paints what stands still in a scene, and keeps it for the next picture. */
export class Backdrops {
  /** The least lately used first. */
  readonly #kept = new Map<string, Backdrop>();

  get({ scene: name, width, height, aim, canvas }: Wanted, clock: Date): Backdrop {
    const scene = scenes[name];
    const light = scene.light(clock);
    const key = `${name} ${width} ${height} ${JSON.stringify([light, aim])}`;
    const view = aim ? turnView(scene.view, aim) : scene.view;
    const paint = () => new Backdrop(scene, new Lens(view, width, height), light, canvas);
    if (canvas) return paint();
    const backdrop = this.#kept.get(key) ?? paint();
    this.#keep(key, backdrop);
    return backdrop;
  }

  #keep(key: string, backdrop: Backdrop): void {
    this.#kept.delete(key);
    this.#kept.set(key, backdrop);
    let pixels = 0;
    for (const [oldKey, { lens }] of [...this.#kept].reverse()) {
      pixels += lens.width * lens.height;
      if (pixels > KEPT_PIXELS && oldKey !== key) this.#kept.delete(oldKey);
    }
  }
}
