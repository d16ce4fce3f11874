/*
 * Checks the geometry of the ring by worked numbers, without drawing a menu. Most cases run on a
 * made-up ring whose items take 0.3 radians with 0.1 between them, so the angles can be added up
 * in the head; the rest use a radius of 200 pixels.
 */
import { describe, expect, test } from 'vitest';
import {
  angleForItemIndex,
  boundRotation,
  findItemAt,
  getInitialRotation,
  isAround,
  isOnRing,
  MENU_ICON_SIDE,
  measureRing,
  placeItem,
  type RotaryRing,
  turnIntoSight,
} from './rotaryGeometry';

/**
 * One slot is 0.4 radians, whatever number of items the ring is said to have room for.
 */
const createRing = (maxDisplayed: number): RotaryRing => ({ singleItem: 0.3, space: 0.1, maxDisplayed });
const ring = createRing(3);
/**
 * Two decimals, so that the tables can be compared exactly in spite of floating-point remainders.
 */
const round = (value: number) => Math.round(value * 100) / 100;

test('the ring of the corner menu has room for the three actions and its own two', () => {
  const { singleItem, space, maxDisplayed } = measureRing(200);
  // An item takes 48 / 176, about 0.273 radians, so 5.76 of them would fit into the quarter and 5
  // are shown.
  expect(maxDisplayed).toBe(5);
  expect((singleItem + space) * maxDisplayed).toBeCloseTo(Math.PI / 2);
  expect(space).toBeGreaterThan(0);
});

test.each([
  { maxDisplayed: 3, count: 5, angles: [0.2, 0.6, 1, 1.4, 1.8] },
  { maxDisplayed: 5, count: 2, angles: [0.7, 1.1] },
])(
  '$count items, where there is room for $maxDisplayed, open at $angles',
  ({ maxDisplayed, count, angles }) => {
    const wide = createRing(maxDisplayed);
    const rotation = getInitialRotation(wide, count);
    expect(angles.map((_, index) => round(angleForItemIndex(wide, index, rotation)))).toEqual(angles);
  },
);

// At 0.4 the finger is half a slot from items 0 and 1, which counts as neither. At 1.5 on the ring
// turned by -1.55 it is at slot 7.25, beyond the last item.
test.each([
  { angle: 0.65, rotation: 0.05, item: 1 },
  { angle: 0.4, rotation: 0.05, item: -1 },
  { angle: 1.5, rotation: -1.55, item: -1 },
  { angle: 0.2, rotation: -1.55, item: 4 },
])('at $angle, on a ring turned by $rotation, lies item $item', ({ angle, rotation, item }) => {
  expect(findItemAt(ring, 5, rotation, angle)).toBe(item);
});

describe('turning', () => {
  // The upper limit is a quarter turn less 0.4 and 0.15, about 1.02, for any count. The lower one
  // depends on the last item: 0.2 - 1.75 = -1.55 for five items, 0.2 - 0.95 = -0.75 for three.
  test.each([
    { wanted: 3, count: 5, rotation: 1.02 },
    { wanted: -3, count: 5, rotation: -1.55 },
    { wanted: -1, count: 5, rotation: -1 },
    { wanted: -1.55, count: 3, rotation: -0.75 },
  ])('a ring of $count items that is turned to $wanted stops at $rotation', ({ wanted, count, rotation }) => {
    expect(round(boundRotation(ring, count, wanted))).toBe(rotation);
  });

  // Item 0 is in sight already and leaves the rotation alone. Item 4 rests at 1.75 and has to come
  // back to a quarter turn less half a slot, about 1.37.
  test.each([
    { index: 0, rotation: 0.05 },
    { index: 4, rotation: -0.38 },
  ])('the ring turns to $rotation to show all of item $index', ({ index, rotation }) => {
    expect(round(turnIntoSight(ring, index, 0.05))).toBe(rotation);
  });
});

// The middle of an item runs on a radius of 176, and its square begins 24 before that: cos(0.2) *
// 176 - 24 = 148.49.
test.each([
  { angle: 0.2, bottom: 148.49, right: 10.97 },
  { angle: 0.6, bottom: 121.26, right: 75.38 },
])('the square of an item at $angle begins $bottom above the corner', ({ angle, bottom, right }) => {
  const place = placeItem(200, angle);
  expect([round(place.bottom), round(place.right)]).toEqual([bottom, right]);
});

test('an item that has been turned out of sight does not come round again', () => {
  // These angles go on for almost three full turns, so without the limit in placeItem some squares
  // would land in the corner again.
  const places = Array.from({ length: 60 }, (_, slot) => placeItem(200, Math.PI / 2 + 0.3 * (slot + 1)));
  expect(places.filter(({ bottom, right }) => bottom > -MENU_ICON_SIDE && right > -MENU_ICON_SIDE)).toEqual(
    [],
  );
});

test('a finger is on the ring from its inner to its outer edge', () => {
  const distances = [151, 152, 200, 201];
  expect(distances.map((up) => isOnRing(200, { up, left: 0 }))).toEqual([false, true, true, false]);
});

// The first finger covers about 56 pixels around the corner and 15 away from it, the second about
// 5 around and 58 away.
test.each([
  { way: 'left from the top of the ring, and a little up', from: [176, 0], to: [181, 60], isTurn: true },
  { way: 'outwards from the middle of the ring', from: [124, 124], to: [170, 160], isTurn: false },
])('a finger that goes $way turns the ring: $isTurn', ({ from, to, isTurn }) => {
  const placeOf = ([up = 0, left = 0]: number[]) => ({ up, left });
  expect(isAround(placeOf(from), placeOf(to))).toBe(isTurn);
});
