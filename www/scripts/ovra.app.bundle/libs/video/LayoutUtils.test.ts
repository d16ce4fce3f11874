/*
 * Checks how layouts are turned upright and how views that are too large for a device are cut
 * down. Layouts are drawn as short texts with one character per cell, so that the tables can be
 * read like pictures. Each view is built twice, as a recorder's and as one kept on the device, and
 * both reductions must move the cameras to the same slots. The faked screen size decides which
 * limit applies.
 */
import { describe, expect, test } from 'vitest';
import { fakeScreen, startFakePhone } from '../../../../../test/browser/fakePhone';
import * as KZWEB2 from '../../../api-v2';
import { Camera } from '../../types/Camera';
import { getServerKey } from '../../types/StoreUtils';
import { PlatformTypes } from '../../types/SupportedPlatforms';
import { LayoutTypes, PhoneLayouts, ScrollViewLayoutType, TabletLayouts } from './LayoutTypes';
import { portraitLayoutForLayout, reduceClientViewToMax, reduceViewToMax } from './LayoutUtils';
import { MaxPanelsByPlatform } from './MaxPanelsByPlatform';

/**
 * The number of panels is enough to find a grid, as no two in the catalogue have the same. A wrong
 * number in a table throws here instead of failing later on undefined.
 */
const layoutOf = (panels: number): KZWEB2.Layout => {
  const layout = LayoutTypes.find(({ length }) => length === panels);
  if (!layout) throw new Error(`No layout has ${panels} panels.`);
  return layout;
};

/** The panel that covers each cell, row by row; a cell that none covers, or several do, shows it. */
function draw({ width, height, slots }: KZWEB2.Layout): string {
  // Cells are counted row by row: in a grid three wide, cell 5 is row 1, column 2.
  const cells = Array.from({ length: width * height }, (_, cell) => {
    const [top, left] = [Math.floor(cell / width), cell % width];
    // The far edges don't belong to the slot: one at top 0 with height 2 covers rows 0 and 1, but
    // not 2.
    const isHere = (slot: KZWEB2.LayoutSlot) =>
      top >= slot.top && top < slot.top + slot.height && left >= slot.left && left < slot.left + slot.width;
    // Base 36 keeps an index to one character: the last of 25 panels is 24, drawn as "o". A gap
    // appears as "." and an overlap as "0+1", so either spoils the expected text.
    return slots.flatMap((slot, index) => (isHere(slot) ? [index.toString(36)] : [])).join('+') || '.';
  });
  // Sets a space after each full row but the last, which has nothing behind it for the lookahead:
  // "001002" at width 3 becomes "001 002".
  return cells.join('').replace(new RegExp(`.{${width}}(?=.)`, 'g'), '$& ');
}

// Where one panel would be left over, the first one takes the spare cells of its row. Nine panels
// in two columns begin with "00", and 25 in three columns begin with "000", which makes nine full
// rows.
test.each([
  { panels: 1, landscape: '0', portrait: '0' },
  { panels: 2, landscape: '01', portrait: '0 1' },
  { panels: 3, landscape: '001 002', portrait: '0 1 2' },
  { panels: 4, landscape: '01 23', portrait: '0 1 2 3' },
  { panels: 6, landscape: '001 002 345', portrait: '01 23 45' },
  { panels: 9, landscape: '012 345 678', portrait: '00 12 34 56 78' },
  { panels: 12, landscape: '0123 4567 89ab', portrait: '01 23 45 67 89 ab' },
  { panels: 16, landscape: '0123 4567 89ab cdef', portrait: '01 23 45 67 89 ab cd ef' },
  {
    panels: 25,
    landscape: '01234 56789 abcde fghij klmno',
    portrait: '000 123 456 789 abc def ghi jkl mno',
  },
])('$panels panels stand as "$landscape", and upright as "$portrait"', ({ panels, landscape, portrait }) => {
  const layout = layoutOf(panels);
  const upright = portraitLayoutForLayout(layout);
  expect([draw(layout), draw(upright)]).toEqual([landscape, portrait]);
  expect([portraitLayoutForLayout(layout), portraitLayoutForLayout(upright)]).toEqual([upright, upright]);
  // Equal isn't enough: the very same object has to come back, since upright forms are kept for
  // each layout.
  expect(portraitLayoutForLayout(layout)).toBe(upright);
});

test.each([
  { device: 'phones', platform: PlatformTypes.phone, offered: PhoneLayouts },
  { device: 'tablets', platform: PlatformTypes.tablet, offered: TabletLayouts },
])('$device are offered the scroll view, a single panel, and as many as they can show', (given) => {
  const panels = given.offered.map(({ length }) => length);
  // The scroll view counts as a single panel, so it doesn't disturb the maximum.
  expect(Math.max(...panels)).toBe(MaxPanelsByPlatform[given.platform]);
  // Phones with Android do without the first one.
  expect(given.offered.slice(1)).toContain(ScrollViewLayoutType);
  // Asked of phones only, because the single panel is the first entry for tablets and the slice
  // would drop it.
  if (given.platform === PlatformTypes.phone) expect(given.offered.slice(1)).toContain(layoutOf(1));
});

describe('a view from a larger device', () => {
  const server = new KZWEB2.Server(new KZWEB2.Service('http://gate.example/'), 'Gate', '1');
  // A camera bears the number of its slot as its id unless other ids are given, so "7→2" reads as
  // the camera from slot 7 now standing in slot 2.
  const shownAt = (slots: readonly number[], ids = slots) =>
    slots.map((slot, index) => ({ slot, camera: new Camera(new KZWEB2.Camera(server, ids[index] ?? slot)) }));
  const slotsOf = (cameras: readonly { slot: number; camera: Camera }[]) =>
    cameras.map(
      ({ slot, camera }) => `${camera.source && 'id' in camera.source && camera.source.id}→${slot}`,
    );

  const SCATTERED = [0, 3, 7, 12, 15];
  const ALL = Array.from({ length: 16 }, (_, slot) => slot);

  // `left` tells where the cameras end up. A phone shows nine panels, so five scattered cameras of
  // a 16-panel view close up to 0 to 4, while a nine-panel view fits and keeps its gap between 0
  // and 8. In a browser even 25 panels stay as they are.
  const cases = [
    { device: 'a phone', size: [390, 844], panels: 16, slots: SCATTERED, left: [0, 1, 2, 3, 4], length: 9 },
    { device: 'a phone', size: [390, 844], panels: 16, slots: ALL, left: ALL.slice(0, 9), length: 9 },
    { device: 'a phone', size: [390, 844], panels: 9, slots: [0, 8], left: [0, 8], length: 9 },
    { device: 'a tablet', size: [768, 1024], panels: 25, slots: [3, 20], left: [0, 1], length: 16 },
    { device: 'a tablet', size: [768, 1024], panels: 16, slots: SCATTERED, left: SCATTERED, length: 16 },
    { device: 'a browser', size: undefined, panels: 25, slots: [3, 20], left: [3, 20], length: 25 },
  ];
  test.each(cases)('of $panels panels shows on $device the slots $slots at $left', (given) => {
    if (given.size) {
      startFakePhone();
      fakeScreen(given.size[0] ?? 0, given.size[1] ?? 0);
    }
    const layout = layoutOf(given.panels);
    const shown = shownAt(given.slots);
    const items = given.slots.map((slot) => new KZWEB2.ViewSlotItem(`${slot}`, server, KZWEB2.Camera, slot));
    const folder = new KZWEB2.ViewFolder(3, 'Night', 0);
    const view = new KZWEB2.View('Yard', folder, items, given.panels, layout, 5, null, 'All', '77');
    const cut = reduceViewToMax(layout, view, shown);
    // Cameras beyond the cut are expected to vanish: of 16 on a phone, only "0→0" to "8→8" remain.
    const expected = given.slots.slice(0, given.left.length).map((id, index) => `${id}→${given.left[index]}`);
    expect(slotsOf(cut.cameras)).toEqual(expected);
    expect([cut.layout.length, cut.view.layout]).toEqual([given.length, given.length]);
    expect(cut.view).toMatchObject({ name: 'Yard', folder, order: 5, description: 'All', id: '77' });

    const serverKey = getServerKey(server);
    const clientItems = given.slots.map((slot) => ({ index: slot, serverKey, item: slot, type: 1 }));
    const clientView = { name: 'Yard', size: given.panels, items: clientItems };
    const cutClient = reduceClientViewToMax(layout, clientView, shown);
    expect(slotsOf(cutClient.cameras)).toEqual(expected);
    expect(cutClient.view.items.map(({ index }) => index)).toEqual(given.left);
    // Only the items of a client view are replaced, so its size still tells the old number of
    // panels, where the recorder's view above is built anew with the reduced one.
    expect([cutClient.layout.length, cutClient.view.size]).toEqual([given.length, given.panels]);
  });

  test('that shows one camera twice keeps both places, and a camera that is cut off takes nobody else’s', () => {
    startFakePhone();
    fakeScreen(390, 844);
    const serverKey = getServerKey(server);
    // Camera 5 has the first two places, and cameras 0 to 13 follow from index 2 on. Camera 13 is
    // thus at index 15, beyond the nine that are kept. As cameras hold all nine places, none is
    // spare and it is dropped, although some of their cameras aren't shown.
    const items = [5, 5, ...ALL.slice(0, 14)].map((item, index) => ({ index, serverKey, item, type: 1 }));
    const view = { name: '', size: 16, items };
    const { cameras } = reduceClientViewToMax(layoutOf(16), view, shownAt([1, 2, 8], [5, 5, 13]));
    expect(slotsOf(cameras)).toEqual(['5→0', '5→1']);
  });

  test('leaves the panel of a map to the next camera', () => {
    startFakePhone();
    fakeScreen(390, 844);
    // The map keeps its item in slot 3 but isn't counted as a camera's place, so that slot is
    // spare. Camera 9 is the ninth one shown and its own item is cut off, hence "9→3".
    const kinds = ALL.map((slot) => (slot === 3 ? KZWEB2.Map : KZWEB2.Camera));
    const items = kinds.map((kind, slot) => new KZWEB2.ViewSlotItem(`${slot}`, server, kind, slot));
    const view = new KZWEB2.View('', new KZWEB2.ViewFolder(), items, 16);
    const { cameras } = reduceViewToMax(layoutOf(16), view, shownAt(ALL.filter((slot) => slot !== 3)));
    const inPlace = [0, 1, 2, 4, 5, 6, 7, 8].map((slot) => `${slot}→${slot}`);
    expect(slotsOf(cameras)).toEqual([...inPlace, '9→3']);
  });
});
