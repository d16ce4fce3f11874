import { many } from '../many';
import { parkingBays, table, trailer, trees } from './furniture';
import type { Sheet } from './Sheet';

/** A small building by the road, with a lobby at its front and a dock at its back. */
export function drawGatehouse(sheet: Sheet): void {
  sheet.area('green', 0, 0, 40, 28);
  sheet.area('road', 0, 23.5, 40, 4.5);
  sheet.area('road', 26, 0, 14, 28);
  sheet.line('mark', 0.12, [0, 25.7, 40, 25.7], [1.5, 1.5]);
  sheet.area('floor', 10, 20, 2.4, 3.5);
  trees(sheet, [
    [2.5, 4],
    [3, 11],
    [2.2, 18],
  ]);
  sheet.area('room', 6, 4, 20, 16);
  sheet.line('partition', 0.22, [17, 4, 17, 20]);
  sheet.line('partition', 0.22, [6, 10, 17, 10]);
  table(sheet, 8, 6.4, 4, 1.4);
  sheet.thing(14.6, 12.5, 0.9, 4); // the desk
  many(6, (index) => sheet.thing(18.5 + (index % 3) * 2.2, 5.2 + Math.floor(index / 3) * 2.4, 1.6, 1.6));
  sheet.walls('wall', 6, 4, 20, 16);
  sheet.gap(10.2, 20, 2, 'across');
  sheet.door(17, 14, 1.2, 'down');
  sheet.door(13, 10, 1.1, 'across');
  for (const y of [6, 12]) {
    sheet.gap(26, y, 2.8, 'down');
    sheet.thing(26.3, y - 0.1, 0.8, 3);
  }
  trailer(sheet, 27.2, 13.4, true);
  parkingBays(sheet, 27.5, 18, 4, 'across');
}

/** Nothing but a floor, for maps whose items matter alone. */
export function drawEmptyRoom(sheet: Sheet): void {
  sheet.area('floor', 0, 0, 20, 14);
  many(19, (index) => sheet.line('mark', 0.01, [index + 1, 0, index + 1, 14]));
  many(13, (index) => sheet.line('mark', 0.01, [0, index + 1, 20, index + 1]));
}
