import * as KZWEB2 from '../../../api-v2';

/** Top, left, width and height, in cells of the grid. */
export type Place = readonly [top: number, left: number, width?: number, height?: number];

export const createLayout = (
  name: string,
  columns: number,
  rows: number,
  places: readonly Place[],
): KZWEB2.Layout =>
  new KZWEB2.Layout(
    name,
    columns,
    rows,
    places.length,
    places.map(([top, left, width = 1, height = 1]) => new KZWEB2.LayoutSlot(top, left, width, height)),
  );

/** As many panels of one size as fit. */
const createGrid = (columns: number, rows: number): KZWEB2.Layout =>
  createLayout(
    `${columns}x${rows}`,
    columns,
    rows,
    Array.from({ length: columns * rows }, (_, slot): Place => [Math.floor(slot / columns), slot % columns]),
  );

const single = createGrid(1, 1);
const two = createGrid(2, 1);
const three = createLayout('1+2', 3, 2, [
  [0, 0, 2, 2],
  [0, 2],
  [1, 2],
]);
const four = createGrid(2, 2);
const six = createLayout('1+5', 3, 3, [
  [0, 0, 2, 2],
  [0, 2],
  [1, 2],
  [2, 0],
  [2, 1],
  [2, 2],
]);
const nine = createGrid(3, 3);
const twelve = createGrid(4, 3);
const sixteen = createGrid(4, 4);

/** Taken for what has more panels than any layout. */
export const LARGEST_LAYOUT = createGrid(5, 5);

/** One long list of panels in place of a grid. Only its name tells. */
export const ScrollViewLayoutType = createLayout('ScrollView Layout', 1, 1, [[0, 0]]);

/** Every grid, by the number of its panels. The first one is taken where nothing else is known. */
export const LayoutTypes = [single, two, three, four, six, nine, twelve, sixteen, LARGEST_LAYOUT] as const;

/** What the live page begins with. */
export const FIRST_LIVE_LAYOUT = four;

/** What phones offer. Those with Android do without the first one; the last one is the largest. */
export const PhoneLayouts = [three, ScrollViewLayoutType, single, two, four, six, nine] as const;

/** What tablets offer. The last grid is the largest. */
export const TabletLayouts = [
  single,
  two,
  three,
  four,
  six,
  nine,
  twelve,
  sixteen,
  ScrollViewLayoutType,
] as const;
