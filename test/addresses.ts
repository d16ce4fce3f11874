/*
 * Builds addresses out of numbered draws from seeded dice. createLiveScreen gives an intact
 * screen; createDamagedAddress picks one of the forms, spoils values while the form is still a
 * record, encodes it, and may then spoil the text as well. A form that is text from the start goes
 * straight to damageText.
 */
import { type Dice, diceFor, pick } from '../demo/pictures/dice';
import { encodeHash } from '../www/scripts/advanced/address/encoding';
import type { LiveScreen } from '../www/scripts/advanced/address/Screen';
import { writeAddress } from '../www/scripts/advanced/address/writeAddress';
import { panelItem } from '../www/scripts/advanced/core/addressCodes';
import { layouts } from '../www/scripts/advanced/core/layouts';

/**
 * Addresses of the browser client for tests and benchmarks: what stands behind the "#". The same seed always gives the same
 * ones. Nothing here needs a browser, or Node.js.
 */

/** Whose cameras the addresses name. */
export type Named = { systemId: string; cameraIds: readonly number[] };

/** Some layout with cameras in some of its panels, perhaps with one of them zoomed. */
export function createLiveScreen({ systemId, cameraIds }: Named, dice: Dice): LiveScreen {
  // Taking the list apart proves to the compiler that pick gets at least one layout. Without any
  // layout there are no panels, and so no items.
  const [first, ...others] = layouts;
  const layout = first && pick(dice, 0, [first, ...others]);
  const panels = Array.from({ length: layout?.length ?? 0 }, (_, panel) => panel);
  const items = panels
    .filter((panel) => dice(10 + panel) < 0.7)
    .map((panel) => {
      // With three cameras, a draw of 0.5 gives index 1. The same camera may come up in several
      // panels; an empty list of cameras leads to the id 0.
      const itemId = cameraIds[Math.floor(dice(40 + panel) * cameraIds.length)] ?? 0;
      return { panel, systemId, itemId, kind: panelItem.camera };
    });
  const zoomedPanel = dice(1) < 0.3 ? Math.floor(dice(2) * panels.length) : undefined;
  return { mode: 'live', sidebar: pick(dice, 3, ['cameras', 'maps', 'groups']), layout, items, zoomedPanel };
}

/** An address of any of the three forms that people may hold, with something wrong about it. */
export function createDamagedAddress(named: Named, seed: string, number: number): string {
  const dice = diceFor(seed, number);
  const hash = pick(dice, 0, forms)(named, dice);
  if (typeof hash === 'string') return damageText(hash, dice);
  // Between 0 and 3 wrong values: a draw of 0.6 gives 2.
  const damages = Math.floor(4 * dice(60));
  // damageValue asks for the same numbered draws in each round, so each round needs dice of its
  // own.
  for (let damage = 0; damage < damages; damage++) damageValue(hash, diceFor(`${seed}/${number}`, damage));
  const text = encodeHash(hash);
  // A record that got no wrong value has its text damaged in any case; of the others, about three
  // in ten suffer both.
  return damages > 0 && dice(61) < 0.7 ? text : damageText(text, dice);
}

type Hash = Record<string, unknown>;

/**
 * Fixed, not read from the clock, or the same seed would give other addresses later. Months count
 * from 0.
 */
const startOfSearch = Date.UTC(2026, 4, 12, 9);
const endOfSearch = startOfSearch + 3_600_000;

const forms: readonly [Form, ...Form[]] = [
  (named, dice) => JSON.parse(atob(writeAddress(createLiveScreen(named, dice)))),
  ({ systemId: s, cameraIds: [i] }) => {
    const ve = { st: new Date(startOfSearch), et: new Date(endOfSearch), f: 'mp4', s, i: [i] };
    return {
      l: 0,
      items: [{ p: 0, s, i, t: 1 }],
      st: startOfSearch,
      et: endOfSearch,
      ve,
      sm: 1,
      sb: 1,
      m: 2,
    };
  },
  ({ systemId, cameraIds }) => {
    const items = cameraIds.map((itemId) => ({ serverId: systemId, itemId, type: 1 }));
    return { mode: 'live', quality: 7, size: 50, layout: 3, items, zoomedPanel: 1, sidebar: 1 };
  },
  ({ systemId, cameraIds }) => ({
    mode: 'search',
    layout: 1,
    searchServerId: systemId,
    searchCameraIds: cameraIds.slice(0, 4),
    searchStart: startOfSearch,
    searchEnd: endOfSearch,
    searchMode: 'thumbnail',
  }),
  ({ systemId, cameraIds: [a, b] }) => `!Z4Z${systemId}Z${a}ZZZ${systemId}Z${b}ZZZ7Z100Z2`,
  ({ systemId, cameraIds: [a, b] }) => `+Z${systemId}Z2Z${a}Z${b}Z${startOfSearch}Z${endOfSearch}Z7Z100`,
];
type Form = (named: Named, dice: Dice) => Hash | string;

const nested = (depth: number): string => `${'['.repeat(depth)}${']'.repeat(depth)}`;

/**
 * Functions, so that each use makes a new value: a later round may reach into what an earlier one
 * has put in, and a shared object would carry that over to other addresses. JSON.parse makes
 * "__proto__" a key of its own, where a literal would set the prototype.
 */
const wrongValues: readonly [() => unknown, ...(() => unknown)[]] = [
  () => null,
  () => -1,
  () => 0.5,
  () => 1e300,
  () => 4_000_000_000,
  () => true,
  () => '',
  () => '<img src=x onerror="reportError(Error())">',
  () => '__proto__',
  () => 'x'.repeat(50_000),
  () => JSON.parse(nested(500)),
  () => Array.from({ length: 5000 }, (_, p) => ({ p, s: '2', i: p, t: 1 })),
  () => ({
    name: '',
    width: 1e9,
    height: 1e9,
    length: 1e9,
    slots: [{ top: 0, left: 0, width: 1e9, height: 1 }],
  }),
  () => JSON.parse('{ "__proto__": { "m": 1 }, "constructor": { "prototype": null } }'),
];

/** Puts a wrong value somewhere into a record or list, or takes a value away. */
function damageValue(hash: Hash, dice: Dice): void {
  let place = hash;
  for (let depth = 0; ; depth++) {
    const names = Object.keys(place);
    // An object without keys, such as an empty list or a Date, has no name to draw.
    const name = names[Math.floor(dice(depth) * names.length)] ?? 'm';
    const value = place[name];
    if (typeof value === 'object' && value !== null && dice(10 + depth) < 0.7) {
      place = value as Hash;
      continue;
    }
    if (dice(20) < 0.2) delete place[name];
    else place[name] = pick(dice, 21, wrongValues)();
    return;
  }
}

/** What happens to addresses on their way through letters, chats and clipboards. */
function damageText(text: string, dice: Dice): string {
  const place = Math.floor(dice(70) * text.length);
  // Functions again, so that just the chosen damage is worked out, not the huge texts too.
  return pick(dice, 71, [
    () => text.slice(0, place),
    () => text.slice(place),
    () => text.replace(/=+$/, ''),
    () => encodeURIComponent(text),
    () => `${text.slice(0, place)}%${text.slice(place)}`,
    () => `${text.slice(0, place)}<b>${text.slice(place)}`,
    () => text + text,
    () => 'A'.repeat(100_000),
    () => btoa(`{"m":1,"items":${nested(30_000)}}`),
  ])();
}
