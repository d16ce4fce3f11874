/**
 * The depot's buildings and what lies around them, in metres. All of its plans are parts of this one site, arranged as the
 * cameras see it. North is up, and the harbour lies in the east.
 */

import { many } from '../many';
import { BAY_LENGTH, containers, parkingBays, trailer, trees } from './furniture';
import type { Sheet } from './Sheet';

export const HALL = { x: 44, y: 27, width: 70, height: 42 };
export const OFFICES = { x: 44, y: 69, width: 42, height: 18 };

const HALL_END = HALL.x + HALL.width;
const DOCK_DOORS = many(7, (index) => 31 + index * 5);

const FENCE = { left: 6, top: 13, right: 194, bottom: 121 };

function drawGround(sheet: Sheet): void {
  sheet.area('green', 0, 0, 200, 140);
  sheet.area('road', 0, 3, 200, 6);
  sheet.line('mark', 0.2, [0, 6, 200, 6], [3, 3]);
  sheet.area('road', HALL_END, 21, FENCE.right - HALL_END - 2, 78);
  sheet.area('road', 13, 29, 27, 70);
  sheet.area('road', 0, 98, 166, 6);
  sheet.area('road', 160, 98, 6, 42);
  sheet.line('mark', 0.15, [163, 104, 163, 140], [2.5, 2.5]);
  sheet.line('mark', 0.15, [0, 101, 160, 101], [2.5, 2.5]);
  sheet.area('floor', 8, 17, 184, 2); // the way along the fence
  sheet.area('floor', 62.5, 87, 3, 11); // from the front door
  sheet.area('floor', 44, 88.5, 42, 1.6);
  trees(sheet, [
    ...many(26, (index) => [3 + index * 7.8, 0.8] as const),
    ...many(9, (index) => [9.8, 32 + index * 7.5] as const),
    ...many(12, (index) => [14 + index * 11.5, 110 + (index % 3) * 3] as const),
    ...many(8, (index) => [91 + index * 2.6, 75 + (index % 3) * 7] as const),
    ...many(6, (index) => [index % 2 ? 171 : 155, 125 + index * 2.8] as const),
    ...many(12, (index) => [6 + index * 12, 131 + (index % 3) * 3] as const),
  ]);
}

function drawFence(sheet: Sheet): void {
  const { left, top, right, bottom } = FENCE;
  const runs = [
    [160, bottom, left, bottom, left, 104],
    [left, 98, left, top, right, top, right, bottom, 166, bottom],
  ];
  for (const run of runs) {
    sheet.line('partition', 0.2, run);
    sheet.line('partition', 0.8, run, [0.25, 3.75]); // its posts
  }
  // Two gates, each with a barrier and a hut.
  sheet.line('wall', 0.35, [160, bottom, 166, bottom], [1, 0.5]);
  sheet.thing(166.8, bottom - 2.6, 2.4, 2.4);
  sheet.line('wall', 0.35, [left, 98, left, 104], [1, 0.5]);
  sheet.thing(left + 0.4, 104.8, 2.4, 2.4);
}

function drawContainerYard(sheet: Sheet): void {
  containers(sheet, 141, 24, 8, 4);
  containers(sheet, 141, 38, 5, 4);
  containers(sheet, 179.4, 38, 2, 9);
  containers(sheet, 141, 52, 5, 5);
  for (const y of [73, 77]) sheet.line('mark', 0.3, [131, y, 191, y]);
  sheet.thing(170, 81, 3.4, 15); // the weighbridge and its hut
  sheet.thing(175.5, 81, 2.6, 5);
}

function drawDock(sheet: Sheet): void {
  for (const door of DOCK_DOORS) {
    sheet.line('mark', 0.18, [HALL_END + 1, door + 2.5, HALL_END + 15, door + 2.5]);
    sheet.thing(HALL_END + 0.3, door - 1.5, 0.8, 3); // the ramp in front of it
  }
  trailer(sheet, HALL_END + 1.2, 36, true);
  trailer(sheet, HALL_END + 1.2, 46, false);
}

/** All that lies under the open sky. */
export function drawSurroundings(sheet: Sheet): void {
  drawGround(sheet);
  drawFence(sheet);
  for (const x of [34, 20.5, 20.5 - BAY_LENGTH]) parkingBays(sheet, x, 30, 24, 'down');
  drawContainerYard(sheet);
  drawDock(sheet);
  sheet.area('room', 174, 107, 16, 9); // the fuel store
  sheet.walls('wall', 174, 107, 16, 9);
  many(3, (index) => sheet.round('edge', 177.5 + index * 4.5, 111.5, 1.6));
}

export function drawOuterWalls(sheet: Sheet): void {
  for (const { x, y, width, height } of [HALL, OFFICES]) sheet.walls('wall', x, y, width, height);
}

/** The doors of the outer walls on the ground floor. */
export function drawOuterDoors(sheet: Sheet): void {
  for (const door of DOCK_DOORS) sheet.gap(HALL_END, door - 1.4, 2.8, 'down');
  sheet.door(95, HALL.y, 1.4, 'across');
  sheet.gap(63, 87, 2, 'across');
}
