import { darker } from '../space/color';
import { block, plate, type Solid } from '../space/solids';

const CARDBOARD = '#9c8160';
const WOOD = '#7a6247';

/** A loaded pallet; `y` is the height at which it stands. */
export function load(y = 0, z = 0, color = CARDBOARD): Solid[] {
  return [
    block(WOOD, [0, y, z], [1.15, 0.14, 0.95]),
    block(color, [-0.28, y + 0.14, z], [0.54, 0.55, 0.86]),
    block(color, [0.28, y + 0.14, z], [0.54, 0.55, 0.86]),
    block(color, [-0.05, y + 0.69, z], [0.95, 0.42, 0.8]),
  ];
}

/** A freight container of 6 metres along z. */
export function container(color: string, y = 0, z = 0): Solid[] {
  const ribs = Array.from({ length: 11 }, (_, index) => z - 2.75 + index * 0.55);
  return [
    block(color, [0, y, z], [2.44, 2.55, 6.05]),
    ...ribs.flatMap((rib) => [
      plate(darker(color, 0.8), [1.23, y + 1.27, rib], [0.1, 2.2], 'right'),
      plate(darker(color, 0.8), [-1.23, y + 1.27, rib], [0.1, 2.2], 'left'),
    ]),
  ];
}
