import type { Scene, Scenery } from '../scenes/Scene';
import { backToFront } from '../space/order';

const built = new Map<Scene, Required<Scenery>>();

/** What stands still in a scene, built once, its things in the order in which to paint them. */
export function sceneryOf(scene: Scene): Required<Scenery> {
  const known = built.get(scene);
  if (known) return known;
  const { skyline = [], surfaces, things } = scene.build();
  const { eye } = scene.view;
  const scenery = { skyline: backToFront(skyline, eye), surfaces, things: backToFront(things, eye) };
  built.set(scene, scenery);
  return scenery;
}
