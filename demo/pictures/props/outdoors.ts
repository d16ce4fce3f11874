/*
 * Builds trees, lamps, fences and houses as things that already stand at their place. Their solids
 * are given relative to that place, with the ground at height 0. Chance comes in only through the
 * dice that a house is handed.
 */
import type { Dice } from '../dice';
import { many } from '../many';
import type { Point } from '../space/points';
import { bar, block, plate, tube } from '../space/solids';
import { type Thing, thing } from '../space/things';

/** A tree; size 1 is 5 metres high. */
export function tree(at: Point, size: number): Thing {
  // At size 1 the trunk ends at 1.25 metres, and the leaves are widest at 2.75, where both halves
  // meet with the same radius. The size also sets the turn.
  const height = 5 * size;
  const leaves = '#4d6549';
  return thing(
    [
      tube('#4b4038', [0, 0, 0], [0, height * 0.25, 0], 0.12 * size),
      tube(leaves, [0, height * 0.25, 0], [0, height * 0.55, 0], [0.9 * size, 1.45 * size]),
      tube(leaves, [0, height * 0.55, 0], [0, height, 0], [1.45 * size, 0.45 * size]),
    ],
    at,
    size * 7,
  );
}

export const shrub = (at: Point, size: number): Thing =>
  thing([tube('#55703f', [0, 0, 0], [0, 0.8 * size, 0], [0.7 * size, 0.5 * size])], at, size * 7);

/** A street lamp; its light hangs 1.1 metres before the post. */
export const streetLamp = (at: Point, turn: number): Thing =>
  thing(
    [
      tube('#596066', [0, 0, 0], [0, 6, 0], [0.09, 0.06]),
      bar('#596066', [0, 6, 0], [0, 6.1, 1.1], 0.07),
      block('#fff0cf', [0, 5.98, 1.1], [0.3, 0.1, 0.6], { glow: 'night', halo: 5 }),
    ],
    at,
    turn,
  );

/** A wire fence, one thing for each of its fields. */
export function fence(from: Point, to: Point, fields: number, color = '#6d757a'): Thing[] {
  // The step from post to post. From x 0 to 12 in 4 fields it is 3, with posts at 0, 3, 6 and 9:
  // the end itself gets none. `fields` must not be 0, and the height of `to` is ignored.
  const [dx, dz] = [(to[0] - from[0]) / fields, (to[2] - from[2]) / fields];
  return many(fields, (field) =>
    thing(
      [
        bar(color, [0, 0, 0], [0, 2.4, 0], 0.07),
        ...many(5, (wire) => bar(color, [0, 0.15 + wire / 2, 0], [dx, 0.15 + wire / 2, dz], 0.02)),
      ],
      [from[0] + dx * field, from[1], from[2] + dz * field],
    ),
  );
}

const FACADES = ['#a8a49c', '#8f949a', '#a58a7c', '#b4b1a8'] as const;

/** A house with its windows towards the camera; some of them are lit at night. */
export function house(at: Point, [width, height]: readonly [number, number], dice: Dice): Thing {
  // Whole windows only: a house of 10 by 7 metres has 3 columns and 2 floors, and the columns then
  // spread evenly over the width, at -3.33, 0 and 3.33.
  const [columns, floors] = [Math.floor(width / 2.6), Math.floor(height / 3.3)];
  const windows = many(columns * floors, (index) => {
    const x = (((index % columns) + 0.5) / columns - 0.5) * width;
    // The wall is at -4.5, so the panes lie 0.02 in front of it.
    const middle: Point = [x, 2 + Math.floor(index / columns) * 3.3, -4.52];
    const size = [1.3, 1.5] as const;
    const light = plate('#f3dfa9', middle, size, 'back', { glow: 'night', opacity: 1 });
    return [plate('#56656f', middle, size, 'back'), ...(dice(at[0] + index) < 0.35 ? [light] : [])];
  });
  // Four colours: a throw of 0.6 gives 2.4, hence index 2.
  const color = FACADES[Math.floor(dice(at[0] + at[2]) * FACADES.length)] ?? FACADES[0];
  return thing([block(color, [0, 0, 0], [width, height, 9]), ...windows.flat()], at, 0, { hasShadow: false });
}
