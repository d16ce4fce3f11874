import { diceFor } from '../dice';
import { many } from '../many';
import type { Sheet } from './Sheet';

const dice = diceFor('plans', 1);

/** The width and the length of a parking bay. */
const BAY = 2.8;
export const BAY_LENGTH = 5;

/** Parking bays side by side, with cars in most of them. */
export function parkingBays(sheet: Sheet, x: number, y: number, count: number, direction: 'across' | 'down') {
  const isDown = direction === 'down';
  many(count + 1, (index) => {
    const [left, top] = isDown ? [x, y + index * BAY] : [x + index * BAY, y];
    sheet.line('mark', 0.14, [left, top, isDown ? left + BAY_LENGTH : left, isDown ? top : top + BAY_LENGTH]);
  });
  many(count, (index) => {
    if (dice(index + Math.round(x * 37 + y * 101)) > 0.65) return;
    const [along, aside] = [(index + 0.5) * BAY, BAY_LENGTH / 2];
    const [left, top] = isDown ? [x + aside, y + along] : [x + along, y + aside];
    const [width, height] = isDown ? [4.2, 1.8] : [1.8, 4.2];
    sheet.thing(left - width / 2, top - height / 2, width, height, 0.5);
    sheet.area('room', left - width / 4, top - height / 4, width / 2, height / 2); // its roof
  });
}

/** Two shelves back to back. */
export function rack(sheet: Sheet, x: number, y: number, length: number): void {
  sheet.thing(x, y, length, 2);
  sheet.line('edge', 0.1, [x, y + 1, x + length, y + 1]);
  many(Math.floor(length / 2.7), (index) => {
    const post = x + (index + 1) * 2.7;
    sheet.line('edge', 0.08, [post, y, post, y + 2]);
  });
}

/** A lorry's trailer with its doors at `x`, and its cab unless it was left there. */
export function trailer(sheet: Sheet, x: number, y: number, hasCab: boolean): void {
  sheet.thing(x, y - 1.25, 9, 2.5);
  if (hasCab) sheet.thing(x + 9.5, y - 1.15, 2.2, 2.3, 0.4);
}

/** Containers of six metres in rows. */
export function containers(sheet: Sheet, x: number, y: number, across: number, down: number): void {
  many(across * down, (index) => {
    const [left, top] = [x + (index % across) * 6.4, y + Math.floor(index / across) * 2.7];
    sheet.thing(left, top, 6.1, 2.4);
    many(5, (rib) => sheet.line('mark', 0.1, [left + 1 + rib, top + 0.3, left + 1 + rib, top + 2.1]));
  });
}

export function trees(sheet: Sheet, places: readonly (readonly [x: number, y: number])[]): void {
  for (const [index, [x, y]] of places.entries()) sheet.round('tree', x, y, 1.5 + 0.8 * dice(index));
}

/** A table with chairs on two sides. */
export function table(sheet: Sheet, x: number, y: number, width: number, height: number): void {
  many(Math.floor(width), (index) => {
    sheet.thing(x + index + 0.2, y - 0.75, 0.6, 0.55);
    sheet.thing(x + index + 0.2, y + height + 0.2, 0.6, 0.55);
  });
  sheet.thing(x, y, width, height);
}

/** One flight up and, after a landing on the right, another one back. */
export function stairs(sheet: Sheet, x: number, y: number, width: number, height: number): void {
  const flight = width - height / 2;
  many(Math.floor(flight / 0.4), (index) =>
    sheet.line('edge', 0.1, [x + index * 0.4, y, x + index * 0.4, y + height]),
  );
  sheet.line('partition', 0.15, [x, y + height / 2, x + flight, y + height / 2]);
}
