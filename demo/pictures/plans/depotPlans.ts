/*
 * Draws four levels of one site in metres, so that a place has the same coordinates on each of
 * them. Later strokes cover earlier ones, which sets the order: ground and floors first, then
 * furniture and partitions, then outer walls, and at last the doors and gaps. An opening is
 * nothing but a stroke in the floor's tone, so it must follow the wall that it cuts.
 */
import { many } from '../many';
import { drawOuterDoors, drawOuterWalls, drawSurroundings, HALL, OFFICES } from './depotSite';
import { parkingBays, rack, stairs, table } from './furniture';
import type { Sheet } from './Sheet';

/** The whole site, with the roofs of its buildings. */
export function drawYard(sheet: Sheet): void {
  drawSurroundings(sheet);
  drawRoofs(sheet);
  drawOuterWalls(sheet);
}

function drawRoofs(sheet: Sheet): void {
  for (const { x, y, width, height } of [HALL, OFFICES]) sheet.area('floor', x, y, width, height);
  many(6, (index) => sheet.thing(50 + index * 11, 30, 2, 14, 0.3)); // skylights
  many(6, (index) => sheet.thing(50 + index * 11, 54, 2, 12, 0.3));
}

export function drawGroundFloor(sheet: Sheet): void {
  drawSurroundings(sheet);
  for (const { x, y, width, height } of [HALL, OFFICES]) sheet.area('room', x, y, width, height);
  // Racks, with the aisles between them
  many(5, (index) => rack(sheet, 63, 28.2 + index * 4.2, 37.8));
  // Workshop: a robot behind its fence, and a bench along the wall
  sheet.walls('partition', 44, 27, 16, 20);
  // The way ends where it began, which closes the fence. Its dashes are 0.6 metres with 0.3
  // between them.
  sheet.line('edge', 0.15, [47, 32, 53, 32, 53, 38, 47, 38, 47, 32], [0.6, 0.3]);
  // A radius of half the side turns the square into a circle.
  sheet.thing(48.2, 34.6, 1.6, 1.6, 0.8);
  sheet.thing(50.4, 34, 1.8, 2.6);
  sheet.thing(45, 27.8, 12, 1.2);
  // Canteen: tables, and the counter on its right
  sheet.walls('partition', 44, 51, 14, 18);
  // Two columns and three rows: index 3 gives column 1 and row 1, so its table stands at 50.6,
  // 58.8.
  many(6, (index) => table(sheet, 46 + (index % 2) * 4.6, 53.8 + Math.floor(index / 2) * 5, 3, 1.4));
  sheet.thing(55.6, 53, 1.1, 13);
  // Stairs
  sheet.walls('partition', 58, 51, 11, 18);
  stairs(sheet, 59, 52, 8, 3.4);
  stairs(sheet, 59, 64.6, 8, 3.4);
  // Packing hall: two belts with parcels
  sheet.walls('partition', 69, 51, 33, 18);
  for (const y of [57, 62.5]) {
    sheet.thing(73, y, 26, 1.2);
    // Widths go round 0.9, 1.15 and 1.4, less than the step of 2.1, so parcels never touch. The
    // last one ends at 98.5, before the belt does at 99.
    many(12, (index) => sheet.area('edge', 74 + index * 2.1, y + 0.2, 0.9 + (index % 3) * 0.25, 0.8));
  }
  many(8, (index) => sheet.thing(89 + (index % 4) * 2.6, 52.2 + Math.floor(index / 4) * 1.9, 1.7, 1.4));
  // Offices on both sides of the corridor, and the reception at the front
  sheet.line('partition', 0.22, [44, 74, 86, 74]);
  sheet.line('partition', 0.22, [44, 77, 86, 77]);
  // Five walls at 51, 58, 65, 72 and 79 split the 42 metres into six rooms of 7. The doors and
  // desks below repeat at the same step.
  many(5, (index) => {
    sheet.line('partition', 0.22, [51 + index * 7, 69, 51 + index * 7, 74]);
  });
  many(6, (index) => {
    sheet.door(45.2 + index * 7, 74, 1.1, 'across');
    sheet.thing(46 + index * 7, 70, 3, 1.4);
  });
  sheet.line('partition', 0.22, [55, 77, 55, 87]);
  sheet.line('partition', 0.22, [74, 77, 74, 87]);
  for (const x of [46, 50.5, 76, 80.5]) {
    sheet.thing(x, 80, 3, 1.5);
    sheet.thing(x, 84, 3, 1.5);
  }
  sheet.door(48, 77, 1.1, 'across');
  sheet.door(79, 77, 1.1, 'across');
  sheet.gap(62.5, 77, 3, 'across');
  sheet.thing(56.8, 79.5, 1, 4.5); // the desk of the reception
  // The outer walls go over the edges of floors and partitions, and the dock doors then go over
  // the walls.
  drawOuterWalls(sheet);
  drawOuterDoors(sheet);
  // Each of these lies on a partition drawn above: 60 is the right side of the workshop, 58 that
  // of the canteen. The last gap opens the wall that hall and offices share at y 69.
  sheet.door(60, 36, 1.4, 'down');
  sheet.door(58, 58, 1.4, 'down');
  sheet.gap(69, 58.5, 2.5, 'down');
  sheet.gap(102, 56, 5, 'down');
  sheet.gap(62.5, 69, 2, 'across');
}

/** The roofs, with the hut over the stairs cut open. */
export function drawRoofLevel(sheet: Sheet): void {
  drawSurroundings(sheet);
  for (const { x, y, width, height } of [HALL, OFFICES]) sheet.area('floor', x, y, width, height);
  many(6, (index) => sheet.line('mark', 0.12, [54 + index * 10, 27, 54 + index * 10, 69]));
  many(3, (index) => sheet.line('mark', 0.12, [44, 37.5 + index * 10.5, 114, 37.5 + index * 10.5]));
  many(5, (index) => sheet.thing(84 + index * 5.6, 30, 2, 14, 0.3)); // skylights
  many(4, (index) => {
    sheet.thing(47, 71 + index * 3.8, 36, 2.2); // solar panels
    // Strokes from 49 to 81 cut each panel, 36 metres long, into 18 cells of 2 metres.
    many(17, (cell) =>
      sheet.line('mark', 0.1, [49 + cell * 2, 71 + index * 3.8, 49 + cell * 2, 73.2 + index * 3.8]),
    );
  });
  many(3, (index) => {
    const x = 60 + index * 4.4; // cooling
    sheet.thing(x, 40, 3.4, 3.4);
    sheet.round('edge', x + 1.7, 41.7, 1.2);
  });
  sheet.round('partition', 98, 58, 0.6); // the mast, with its ropes
  for (const [x, y] of [
    [92, 54],
    [104, 54],
    [98, 65],
  ])
    sheet.line('edge', 0.08, [98, 58, x ?? 0, y ?? 0]);
  drawOuterWalls(sheet);
  // The hut's floor has to come after the roof, whose lines it hides. Its door stands at 69, the
  // right side of the hut (58 + 11).
  sheet.area('room', 58, 51, 11, 7.5);
  stairs(sheet, 59, 52.6, 8, 3.4);
  sheet.walls('partition', 58, 51, 11, 7.5);
  sheet.door(69, 54, 1.4, 'down');
}

/** Below the hall and the offices: a garage, and what needs no window. */
export function drawBasement(sheet: Sheet): void {
  // Nothing of the surroundings shows down here, so the ground is filled anew.
  sheet.area('ground', 0, 0, 200, 140);
  sheet.area('room', 44, 34, 70, 32);
  sheet.area('room', 44, 66, 42, 21);
  many(2, (row) => parkingBays(sheet, 54, 35 + row * 25, 20, 'across'));
  // The second row starts at 50, where the bays of the first end, so the two stand back to back.
  many(2, (row) => parkingBays(sheet, 54, 45 + row * 5, 14, 'across'));
  // Eight columns to a row: index 9 stands at 65, 58.
  many(16, (index) => sheet.thing(58 + (index % 8) * 7, index < 8 ? 41 : 58, 0.8, 0.8)); // columns
  sheet.line('mark', 0.2, [50, 42.8, 112, 42.8], [2, 2]);
  sheet.line('mark', 0.2, [50, 57.4, 112, 57.4], [2, 2]);
  sheet.area('road', 114, 47, 22, 7); // the ramp up to the yard
  // Arrowheads that point right, away from the garage.
  many(7, (index) =>
    sheet.line('mark', 0.25, [116 + index * 3, 48, 117.5 + index * 3, 50.5, 116 + index * 3, 53]),
  );
  sheet.line('wall', 0.45, [114, 47, 136, 47]);
  sheet.line('wall', 0.45, [114, 54, 136, 54]);
  many(4, (index) => sheet.thing(64.5 + index * 4.6, 70, 2, 14)); // the servers' cabinets
  many(3, (index) => sheet.round('thing', 48.5, 71 + index * 5.5, 1.8)); // boilers
  sheet.line('partition', 0.22, [44, 66, 86, 66]);
  sheet.line('partition', 0.22, [54, 66, 54, 87]);
  sheet.line('partition', 0.22, [62, 66, 62, 87]);
  stairs(sheet, 45, 51, 6, 3.4);
  sheet.walls('partition', 44, 50, 8, 5.4);
  sheet.walls('wall', 44, 34, 70, 32);
  sheet.line('wall', 0.45, [44, 66, 44, 87, 86, 87, 86, 66]);
  // The garage's outline has just put a thick wall along y 66, which is indoors here. This stroke
  // is wider (0.6 against 0.45) and hides it, and the next one draws a thin partition instead.
  sheet.line('room', 0.6, [44.5, 66, 85.7, 66]);
  sheet.line('partition', 0.22, [44, 66, 86, 66]);
  sheet.gap(114, 47.4, 6.2, 'down');
  sheet.door(52, 52, 1.3, 'down');
  sheet.door(57, 66, 1.3, 'across');
  sheet.door(54, 76, 1.3, 'down');
  sheet.door(62, 76, 1.3, 'down');
}
