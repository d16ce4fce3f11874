/*
 * Pins down how addresses are written and read, in today's form and in the older ones. Fixed texts
 * guard the format that people have saved, and a table of cases shows what becomes of bad fields,
 * missing parts and old notations. Two further tests draw many damaged addresses and live screens
 * from a seed and send them through writing and reading, to check rules that hold for whatever
 * comes out.
 */
import { expect, test } from 'vitest';
import { diceFor } from '../../../../demo/pictures/dice';
import { createDamagedAddress, createLiveScreen } from '../../../../test/addresses';
import { layouts } from '../core/layouts';
import { defaultSearchTime, maximumInputsAllowed, minimumSearchTimeMs, panelCount } from '../core/limits';
import { encodeHash } from './encoding';
import { readOlderAddress } from './legacyHashes';
import { readAddress } from './readAddress';
import type { Screen } from './Screen';
import { writeAddress } from './writeAddress';

const camera = { systemId: '2', itemId: 513, kind: 1 } as const;
const noon = Date.UTC(2026, 4, 12, 12);
const hour = 3_600_000;
/** As far as thumbnails can be zoomed out. */
const longestSpan = 14 * 24 * hour;

/** Of whatever age the address is. */
function read(hash: object | string) {
  // Objects are encoded as today's addresses are, while texts go in untouched, which the cases of
  // the first form need.
  const address = typeof hash === 'string' ? hash : encodeHash(hash);
  // The older forms are tried when today's reader gives nothing, in the same order as readScreen
  // does it.
  return readAddress(address) ?? readOlderAddress(address);
}

test('an address of today has the keys and the order of those that people keep', () => {
  const slots = [{ top: 0, left: 0, width: 2, height: 1 }];
  const layout = { name: 'Wide', width: 2, height: 1, length: 1, slots, aspectRatio: 1.5, ws: false };
  // The mode comes first here but last in the expected text: the order of keys is that of the
  // writer, not of the screen passed in.
  const live = writeAddress({
    mode: 'live',
    sidebar: 'views',
    layout,
    zoomedPanel: 0,
    items: [{ ...camera, panel: 0 }],
    audioInput: { systemId: '2', itemId: 7 },
    view: { name: 'Dock, Süd', systemIds: ['2', '3'], folderId: '["","Site"]' },
  });
  // Neither sidebar nor layout has a value here, yet the text has "sb":1 and "l":-1. Of the marks,
  // the end alone is given, so "x" has no "st".
  const search = writeAddress({
    mode: 'search',
    layout,
    items: [],
    audioInputs: [{ systemId: '2', itemId: 7 }],
    span: { start: noon, end: noon + hour },
    isServerTime: true,
    moment: noon + 1,
    marks: { end: noon + 2 },
    searchMode: 'thumbnail',
    videoExport: { systemId: '2', cameraIds: [513], start: noon, end: noon + hour, format: 'mp4' },
  });

  // atob gives one character for each byte, but the "ü" of the view's name takes two bytes in
  // UTF-8, so the bytes have to be decoded once more.
  const textOf = (address: string) =>
    new TextDecoder().decode(Uint8Array.from(atob(address), (c) => c.charCodeAt(0)));
  expect(textOf(live)).toBe(
    `{"l":${JSON.stringify(layout)},"z":0,"items":[{"p":0,"s":"2","i":513,"t":1}],"a":{"s":"2","i":7},` +
      '"v":{"n":"Dock, Süd","s":["2","3"],"f":"[\\"\\",\\"Site\\"]"},"sb":2,"m":1}',
  );
  // The span stays in milliseconds, whereas the export has its times as ISO texts: noon becomes
  // "2026-05-12T12:00:00.000Z".
  expect(textOf(search)).toBe(
    `{"l":-1,"items":[],"a":[{"s":"2","i":7}],"st":${noon},"et":${noon + hour},"c":1,"t":${noon + 1},"x":{"et":${noon + 2}},` +
      '"ve":{"st":"2026-05-12T12:00:00.000Z","et":"2026-05-12T13:00:00.000Z","f":"mp4","s":"2","i":[513]},' +
      '"sm":2,"sb":1,"m":2}',
  );
});

test.each<{ title: string; hash: object | string; screen: object | undefined }>([
  {
    title: 'a bad field is left out by itself',
    hash: {
      l: 1,
      z: 4,
      items: [{ p: 0, s: 2, i: 513, t: 1 }, { p: 4, s: '2', i: 5, t: 1 }, null, { p: 1 }],
      m: 1,
    },
    screen: {
      mode: 'live',
      sidebar: 'cameras',
      layout: layouts[1],
      items: [{ ...camera, panel: 0 }],
      zoomedPanel: undefined,
    },
  },
  {
    title: 'a layout with a panel outside of its grid is none',
    hash: { l: { width: 2, height: 2, slots: [{ top: 1, left: 1, width: 2, height: 1 }] }, m: 1 },
    screen: { mode: 'live', layout: undefined },
  },
  {
    title: 'a search is always among the cameras',
    hash: { sb: 2, m: 2 },
    screen: { mode: 'search', items: [], searchMode: 'timeline', span: undefined },
  },
  {
    title: 'a search that ends before it starts has the usual length',
    hash: { st: noon, et: noon - 1, m: 2 },
    screen: { span: { start: noon, end: noon + defaultSearchTime } },
  },
  {
    title: 'a search of a year is cut to the longest',
    hash: { st: noon, et: noon + 365 * 24 * hour, m: 2 },
    screen: { span: { start: noon, end: noon + longestSpan } },
  },
  {
    title: 'an unknown mode makes it unreadable',
    hash: { l: 1, sb: 1, m: 9 },
    screen: undefined,
  },
  {
    title: 'the second form has an entry for each panel',
    hash: {
      mode: 'live',
      quality: 99,
      size: 5,
      layout: 1,
      items: [
        { serverId: null, itemId: null },
        { serverId: 2, itemId: 513, type: 1 },
      ],
      audioInput: { server: 2, id: 7 },
      zoomedPanel: 1,
      sidebar: 3,
    },
    screen: {
      mode: 'live',
      sidebar: 'maps',
      quality: 10,
      size: 10,
      layout: layouts[1],
      items: [{ ...camera, panel: 1 }],
      audioInput: { systemId: '2', itemId: 7 },
      zoomedPanel: 1,
    },
  },
  {
    title: 'the second form knows panels as cameras too',
    hash: { mode: 'live', layout: 0, cameras: [{ serverId: '2', cameraId: 513 }] },
    screen: { items: [{ ...camera, panel: 0 }] },
  },
  {
    title: 'a view of the second form stands for all that the panels show',
    hash: {
      mode: 'live',
      layout: 1,
      items: [{ serverId: '2', itemId: 1, type: 1 }],
      viewName: 'Yard',
      viewServerIds: [2],
    },
    screen: { layout: undefined, items: [], view: { name: 'Yard', systemIds: ['2'] } },
  },
  {
    title: 'a search of the second form without a layout counts its cameras',
    hash: {
      mode: 'search',
      searchServerId: 2,
      searchCameraIds: [513],
      searchStart: noon,
      searchEnd: '2026-05-12T13:00:00Z',
    },
    screen: {
      mode: 'search',
      layout: layouts[1],
      items: [{ ...camera, panel: 0 }],
      span: { start: noon, end: noon + hour },
    },
  },
  {
    title: 'the second form may have the selectors alone',
    hash: { mode: 'configuration', quality: 3 },
    screen: { quality: 3 },
  },
  {
    title: 'the first form has empty panels',
    hash: '!Z4Z2Z513ZZZZZ2Z769Z7Z100Z3',
    screen: {
      mode: 'live',
      layout: layouts[1],
      items: [
        { ...camera, itemId: '513', panel: 0 },
        { ...camera, itemId: '769', panel: 3 },
      ],
      zoomedPanel: 3,
      quality: 7,
      size: 100,
    },
  },
  {
    title: 'a search of the first form may have no time yet',
    hash: '+Z2Z1Z513ZZZ7Z100',
    screen: { mode: 'search', items: [{ ...camera, itemId: '513', panel: 0 }], span: undefined },
  },
  { title: 'the first form needs all its panels', hash: '!Z4Z2Z513', screen: undefined },
  {
    title: 'and a number of panels that there is',
    hash: '!Z5Z2Z513Z2Z513Z2Z513Z2Z513Z2Z513',
    screen: undefined,
  },
  { title: 'a list is no address', hash: [{ m: 1 }], screen: undefined },
])('$title', ({ hash, screen }) => {
  const found = read(hash);
  // Fields that a case doesn't list are not compared. A case without a screen demands that reading
  // gives nothing at all.
  if (screen) expect(found).toMatchObject(screen);
  else expect(found).toBeUndefined();
});

test('an address is read also where it was percent-encoded, or has lost its padding', () => {
  const address = writeAddress({ mode: 'configuration', sidebar: 'maps' });
  // Without padding at its end, the address would pass through the second change below unaltered
  // and prove nothing.
  expect(address).toMatch(/=$/);
  for (const changed of [encodeURIComponent(address), address.replace(/=+$/, '')]) {
    expect(read(changed)).toMatchObject({ mode: 'configuration', sidebar: 'maps' });
  }
});

test('an address of a megabyte is read like any other, however deep it goes', () => {
  // These are 800,000 brackets, and base64 makes four characters of three bytes, so the address
  // has more than a million. A reader that called itself for each level could run out of stack.
  const nested = `${'['.repeat(400_000)}${']'.repeat(400_000)}`;
  // A row of "A" is valid base64 for zero bytes, which are no JSON.
  expect(read('A'.repeat(1_000_000))).toBeUndefined();
  // The one entry of the items is a list instead of a panel, so it is left out while the mode is
  // still read.
  expect(read(btoa(`{"items":${nested},"m":1}`))).toMatchObject({ mode: 'live', items: [] });
});

const named = { systemId: '2', cameraIds: [513, 769, 1025, 1281, 1537] };
/**
 * The clock gives each run other data. The seed stands in the titles of the tests, so that a
 * failing run can be repeated by writing that number here.
 */
const seed = `${Date.now()}`;

/** What everybody relies on who holds a screen. */
function expectSound(screen: Screen): void {
  if (screen.mode === 'configuration') return;
  const { layout, items } = screen;
  const panels = items.map(({ panel }) => panel);
  // The cameras of a search that the user doesn't look at have panels beyond the layout.
  const room = screen.mode === 'search' ? panelCount + maximumInputsAllowed : (layout?.length ?? panelCount);
  // Panels count from 0, so one equal to the room is already outside: a layout of four has panels
  // 0 to 3.
  const isInside = (panel: number) => Number.isInteger(panel) && panel >= 0 && panel < room;
  expect(panels.every(isInside)).toBe(true);
  // Two items in one panel would make the set smaller than the list.
  expect(new Set(panels).size).toBe(panels.length);
  if (layout) {
    expect(layout.slots).toHaveLength(layout.length);
    expect(layout.length).toBeLessThanOrEqual(panelCount);
    for (const { top, left, width, height } of layout.slots) {
      // A slot may touch the edge of the grid but not cross it: in two rows, top 1 with height 1
      // fits, and height 2 doesn't.
      expect(top + height).toBeLessThanOrEqual(layout.height);
      expect(left + width).toBeLessThanOrEqual(layout.width);
    }
  }
  if (screen.mode === 'live') {
    // No zoomed panel counts as panel 0 here, which lies inside any room above zero.
    expect(isInside(screen.zoomedPanel ?? 0)).toBe(true);
  } else {
    expect(screen.audioInputs.length).toBeLessThanOrEqual(maximumInputsAllowed);
    // A search may have no span yet; the range from 0 to the minimum then meets the checks below.
    const { start, end } = screen.span ?? { start: 0, end: minimumSearchTimeMs };
    expect(end - start).toBeGreaterThanOrEqual(minimumSearchTimeMs);
    expect(end - start).toBeLessThanOrEqual(longestSpan);
    // A date turns times beyond its range into NaN and cuts off fractions, so this holds just for
    // whole milliseconds that a date can represent.
    expect(new Date(end).getTime()).toBe(end);
  }
}

test(`every damaged address gives a sound screen or nothing (seed ${seed})`, () => {
  let screens = 0;
  for (let number = 0; number < 300; number++) {
    const found = read(createDamagedAddress(named, seed, number));
    // Some damages leave nothing to read, or a result without a mode; neither is a screen to be
    // checked.
    if (!found?.mode) continue;
    screens += 1;
    expectSound(found);
    // An address of today doesn't carry quality and size, so they are taken off before the
    // comparison.
    const { quality, size, ...screen } = found;
    // What was once read must survive being written and read again unchanged, or a reload would
    // alter the screen. The message tells which number to look at.
    expect(read(writeAddress(found)), `address ${number}`).toEqual(screen);
  }
  expect(screens).toBeGreaterThan(100); // otherwise the damages would leave nothing to look at
});

test(`every live screen comes back from its address (seed ${seed})`, () => {
  for (let number = 0; number < 300; number++) {
    const screen = createLiveScreen(named, diceFor(seed, number));
    // The screen read may have more fields than the one drawn, but must not lose or change one of
    // those.
    expect(read(writeAddress(screen)), `screen ${number}`).toMatchObject(screen);
  }
});
