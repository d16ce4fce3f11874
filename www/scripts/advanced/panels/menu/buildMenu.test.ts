/*
 * Checks what buildMenu offers for given facts, with no panels or mouse involved. Each test makes
 * a full set of facts from defaults for a live layout and overrides what matters to it. The
 * entries that come back are either turned into short texts and compared as a list, or looked up
 * by their text and chosen, while the messages they publish are recorded. The quick replay tests
 * at the end also stop the clock, because their time ranges count back from now.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { userPermissions } from '../../../api-v2/head/permissionTables';
import { UserGroup, UserGroupPermissions } from '../../../api-v2/permissions/UserGroup';
import {
  LiveUserPermissions,
  SearchUserPermissions,
  UserPermissions,
} from '../../../api-v2/permissions/UserPermissions';
import { Server } from '../../../api-v2/Server';
import { Service } from '../../../api-v2/Service';
import { AudioDevice } from '../../../api-v2/video/AudioDevice';
import { Camera } from '../../../api-v2/video/Camera';
import { RecorderMap } from '../../../api-v2/video/RecorderMap';
import { Search } from '../../../api-v2/video/Search';
import { ThumbnailSearchInfo } from '../../../api-v2/video/ThumbnailSearchInfo';
import { record } from '../../address/testing/record';
import type { MenuEntries, MenuEntry } from '../../kit/menu/entries';
import { buildMenu } from './buildMenu';
import type { MenuFacts } from './MenuFacts';

/**
 * Live and search rights in one object, because createServer copies the same one into both kinds
 * of permissions.
 */
type Rights = Partial<LiveUserPermissions & SearchUserPermissions>;

const service = new Service('http://nowhere.test');
const allRights: Rights = {
  base: true,
  cameras: true,
  ptz: true,
  quickReplay: true,
  exportVideo: true,
  saveImage: true,
};

/**
 * Quick replay is granted in two places, by the flag among the permissions and by a named
 * permission of the group. Both follow from the same right here, so a case can't set one and
 * forget the other.
 */
function createServer(id: string, rights: Rights = allRights): Server {
  const server = new Server(service, `System ${id}`, id, false);
  server.passthroughPermissions = new UserPermissions(
    Object.assign(new LiveUserPermissions(), rights),
    Object.assign(new SearchUserPermissions(), rights),
  );
  const named = rights.quickReplay ? [userPermissions.livePermissions.quickReplay] : [];
  server.passthroughGroup = new UserGroup('', undefined, new UserGroupPermissions(named));
  return server;
}

/**
 * The default server is made anew for each call. Two cameras created without one therefore have
 * different Server objects with the same id 1, and the menu has to take them for one system.
 */
const createCamera = (name: string, set: Partial<Camera> = {}, server = createServer('1')): Camera =>
  Object.assign(new Camera(server, name, undefined, name), set);

const gate = createCamera('Gate');
const plan = new RecorderMap(service, '1_7', gate.server, '0', 'Ground Floor');
const frame = new ThumbnailSearchInfo('search', gate, 1, 0);
/**
 * A span of one hour in milliseconds, but an interval of one minute in seconds. With no time to
 * read, no export marker can be set.
 */
const noMarks = { span: 3_600_000, interval: 60, readTime: () => null };
/**
 * The text names no time zone, so it is read as local time. The tests compare such dates only with
 * each other, and give the same result in any zone.
 */
const at = (time: string) => new Date(`2026-01-10T${time}`);

/**
 * The item stands in panel 1, the second of four, and the others are empty. The given facts are
 * spread last and replace whole values: a case that passes marks has to bring all of them, which
 * is why the cases spread noMarks first.
 */
function factsOf(item: MenuFacts['item'], facts: Partial<MenuFacts> = {}): MenuFacts {
  return {
    panel: 1,
    item,
    mode: 'live',
    searchMode: 'timeline',
    items: [-1, item ?? -1, -1, -1],
    isZoomed: false,
    isMapZoomed: false,
    isSearched: false,
    played: undefined,
    marks: noMarks,
    exportMarks: { start: null, end: null },
    servers: [gate.server],
    hasSound: false,
    audioInput: undefined,
    presets: [],
    ...facts,
  };
}

const build = (facts: MenuFacts, highlight: (panels: readonly number[]) => void = () => {}) =>
  buildMenu(facts, highlight);

/** One text for each entry: "(Save Image)" can't be chosen, "+Panorama" is checked, and "Video >" has more beside it. */
const read = (entries: MenuEntries = []): string[] =>
  entries.map((entry) => {
    if (entry === 'separator') return '-';
    const { text, disabled, checked, entries: more } = entry;
    const said = `${checked ? '+' : ''}${text}${more ? ' >' : ''}`;
    return disabled ? `(${said})` : said;
  });

/**
 * Follows one text per level and takes the first entry that starts with it, so "Last 15" is enough
 * for "Last 15 minutes". It also returns entries that can't be chosen, so finding one doesn't show
 * that it is enabled.
 */
function find(entries: MenuEntries, ...path: string[]): MenuEntry {
  const [text, ...rest] = path;
  const entry = entries.find(
    (candidate) => candidate !== 'separator' && candidate.text.startsWith(text ?? ''),
  );
  if (!entry || entry === 'separator') throw new Error(`There is no entry ${text}.`);
  return rest.length > 0 ? find(entry.entries ?? [], ...rest) : entry;
}

/**
 * The cases change this list by position: index 1 is the zoom, and audio is inserted before it.
 * Digital PTZ can't be chosen because gate has no digitalPtzTypes.
 */
const live = [
  'Disconnect Camera: Gate',
  'Zoom in Video',
  'Search This Camera',
  'Quick Replay >',
  '(Digital PTZ)',
];
/**
 * The first two set a marker and the last two need one, so the cases cut the list at 2 to disable
 * one half.
 */
const exports = ['Start Export Here', 'End Export Here', 'Export and Download Video', 'Clear Export Markers'];
const disabled = (texts: readonly string[]) => texts.map((text) => `(${text})`);
/**
 * A search without anything to play: markers can be set at 10:00, but there is no image to save.
 */
const searched = {
  mode: 'search',
  isSearched: true,
  marks: { ...noMarks, readTime: () => at('10:00') },
} as const;
/**
 * Adding the played search is all that makes Save Image available.
 */
const played = { ...searched, played: new Search('7', [gate]) };
const thumbnails = { ...searched, searchMode: 'thumbnail' } as const;
/**
 * A system whose permissions haven't arrived. That differs from one that grants nothing: put first
 * among the servers, it makes the export and image entries vanish instead of being disabled.
 */
const silent = Object.assign(createServer('2'), { passthroughPermissions: null });

// The last cases fix the limits of a thumbnail search. At 300000 ms, five minutes, it can't get
// shorter. At 604800000 ms, seven days, it may still get longer, and one millisecond more ends
// that. The camera of which little is allowed has ptz and a preset, yet gets no presets entry,
// since its system grants the base right alone.
test.each<{ of: string; item?: MenuFacts['item']; facts?: Partial<MenuFacts>; offers: string[] }>([
  { of: 'an empty panel', offers: ['(Disconnect Camera)', '(Zoom in Video)'] },
  {
    of: 'an enlarged panel that waits for its camera',
    facts: { isZoomed: true },
    offers: ['(Disconnect Camera)', 'Zoom out Video'],
  },
  { of: 'a live camera', item: gate, offers: live },
  { of: 'the only panel', item: gate, facts: { items: [gate] }, offers: live.with(1, '(Zoom in Video)') },
  {
    of: 'a zoomed camera where there is sound',
    item: gate,
    facts: { isZoomed: true, hasSound: true },
    offers: live.with(1, 'Zoom out Video').toSpliced(1, 0, '(Disconnect Audio)'),
  },
  {
    of: 'a camera beside which one hears something',
    item: gate,
    facts: { hasSound: true, audioInput: new AudioDevice(gate.server, 1, 'Lobby') },
    offers: live.toSpliced(1, 0, 'Disconnect Audio: Lobby'),
  },
  {
    of: 'a camera of which little is allowed',
    item: createCamera('Gate', { ptz: true }, createServer('1', { base: true })),
    facts: { presets: [{ id: '1', name: 'Road' }] },
    offers: ['Disconnect Camera: Gate', 'Zoom in Video', '(Digital PTZ)'],
  },
  {
    of: 'a map of which a part is shown',
    item: plan,
    facts: { isMapZoomed: true, isZoomed: true },
    offers: ['Clear Map: Ground Floor', 'Zoom out Map', '+Digital PTZ'],
  },
  {
    of: 'a camera before anything is searched',
    item: gate,
    facts: { mode: 'search' },
    offers: ['Zoom in Video', '(Save Image)', '-', ...disabled(exports), '(Digital PTZ)'],
  },
  {
    of: 'a recording',
    item: gate,
    facts: played,
    offers: [
      'Zoom in Video',
      'Save Image',
      '-',
      ...exports.slice(0, 2),
      ...disabled(exports.slice(2)),
      '(Digital PTZ)',
    ],
  },
  {
    of: 'a camera of a search that has nothing to play from that time on, or not yet',
    item: gate,
    facts: searched,
    offers: [
      'Zoom in Video',
      '(Save Image)',
      '-',
      ...exports.slice(0, 2),
      ...disabled(exports.slice(2)),
      '(Digital PTZ)',
    ],
  },
  {
    of: 'a recording in which the export starts',
    item: gate,
    facts: { ...played, exportMarks: { start: at('10:00'), end: null } },
    offers: [
      'Zoom in Video',
      'Save Image',
      '-',
      'Start Export Here',
      'End Export Here',
      '(Export and Download Video)',
      'Clear Export Markers',
      '(Digital PTZ)',
    ],
  },
  {
    of: 'a recording whose system grants nothing, while another does',
    item: createCamera('Gate', {}, createServer('2', {})),
    facts: played,
    offers: ['Zoom in Video', '(Save Image)', '-', ...disabled(exports), '(Digital PTZ)'],
  },
  {
    of: 'a recording before the first system has said what it grants',
    item: gate,
    facts: { ...played, servers: [silent, gate.server] },
    offers: ['Zoom in Video', '(Digital PTZ)'],
  },
  {
    of: 'a thumbnail of the shortest search',
    item: frame,
    facts: { ...thumbnails, marks: { ...noMarks, span: 300_000 } },
    offers: ['Play from here', '(Shorter time range)', 'Longer time range'],
  },
  {
    of: 'a thumbnail of a search of a week',
    item: frame,
    facts: { ...thumbnails, marks: { ...noMarks, span: 604_800_000 } },
    offers: ['Play from here', 'Shorter time range', 'Longer time range'],
  },
  {
    of: 'a thumbnail of a longer one',
    item: frame,
    facts: { ...thumbnails, marks: { ...noMarks, span: 604_800_001 } },
    offers: ['Play from here', 'Shorter time range', '(Longer time range)'],
  },
])('the menu offers what fits $of', ({ item, facts, offers }) => {
  // Compares the whole list, so a surplus entry, a moved separator or another order fails too.
  expect(read(build(factsOf(item, facts)))).toEqual(offers);
});

test('digital PTZ is switched on and off, and a fisheye view gives way to the next one', () => {
  const seen = record('createPanelDigitalPtz', 'destroyPanelDigitalPtz', 'createMapDigitalPtz');
  const choose = (set: Partial<Camera>, ...path: string[]) => {
    // Empties the recorded array in place, since record goes on adding to this same one. Each
    // choice is then compared without the messages of the one before.
    seen.length = 0;
    find(build(factsOf(createCamera('Hall', set))), ...path).onChoose?.();
    return seen;
  };
  // With the single type "normal" there is one entry that switches. Whether digitalPtzType is set
  // decides if choosing it creates the view or destroys it.
  const normal = { digitalPtzTypes: ['normal'] };
  expect(choose(normal, 'Digital PTZ')).toEqual([['createPanelDigitalPtz', 1, 'normal']]);
  expect(choose({ ...normal, digitalPtzType: 'normal' }, 'Digital PTZ')).toEqual([
    ['destroyPanelDigitalPtz', 1],
  ]);

  const fisheye = { digitalPtzTypes: ['dewarp', 'panorama'], digitalPtzType: 'panorama' };
  const views = find(build(factsOf(createCamera('Hall', fisheye))), 'Fisheye View').entries;
  expect(read(views)).toEqual(['None', 'Dewarp', '+Panorama']);
  // The order counts: the panorama has to be gone before the dewarped view is created in the same
  // panel.
  expect(choose(fisheye, 'Fisheye View', 'Dewarp')).toEqual([
    ['destroyPanelDigitalPtz', 1],
    ['createPanelDigitalPtz', 1, 'dewarp'],
  ]);
  expect(choose(fisheye, 'Fisheye View', 'None')).toEqual([['destroyPanelDigitalPtz', 1]]);

  // This choice doesn't go through choose, so the message left by None has to be cleared here.
  seen.length = 0;
  find(build(factsOf(plan)), 'Digital PTZ').onChoose?.();
  expect(seen).toEqual([['createMapDigitalPtz', 1, plan]]);
});

// All four cameras have mechanical PTZ, and a case adds a digital view on top. The digital view
// then decides the label, and keeps its presets in a search, where those of the mechanical camera
// are left out. A case without a label expects no presets entry at all.
test.each<{ camera: string; set: Partial<Camera>; mode?: 'search'; label?: string }>([
  { camera: 'a mechanical one', set: {}, label: 'PTZ Presets >' },
  { camera: 'a mechanical one in a search', set: {}, mode: 'search' },
  {
    camera: 'a part of a picture',
    set: { digitalPtzType: 'normal', digitalPtzTypes: ['normal'] },
    mode: 'search',
    label: 'Digital PTZ Presets >',
  },
  {
    camera: 'a fisheye view',
    set: { digitalPtzType: 'dewarp', digitalPtzTypes: ['dewarp'] },
    label: 'Fisheye Presets >',
  },
])('presets are those of $camera', ({ set, mode, label }) => {
  // The name contains markup on purpose: it has to reach the entry as it is, behind the id.
  const presets = [{ id: '2', name: '<b>Road</b>' }];
  const camera = createCamera('Yard', { ptz: true, ptzType: 'standard', ...set });
  const menu = build(factsOf(camera, { mode: mode ?? 'live', presets }));
  expect(read(menu).filter((text) => text.includes('Presets'))).toEqual(label ? [label] : []);
  // Cuts off the two characters of the arrow that read has added, because find compares with the
  // bare text of the entry.
  if (label) expect(read(find(menu, label.slice(0, -2)).entries)).toEqual(['2 <b>Road</b>']);
});

describe('quick replay', () => {
  beforeEach(() => {
    // Only Date is faked, so real timers go on running. Now is 10000000 ms, from which the
    // expected ranges are counted back.
    vi.useFakeTimers({ now: 10_000_000, toFake: ['Date'] });
    // Vitest calls the returned function after each test, which gives the real clock back.
    return () => void vi.useRealTimers();
  });

  test('an export is marked where the search has come to rest since the menu has opened', () => {
    let time = at('10:00:00.100');
    const menu = build(factsOf(gate, { ...played, marks: { ...noMarks, readTime: () => time } }));
    // The search moves on by 600 ms after the menu was built. A time read while building would
    // mark 10:00:00.100, but the marker has to be at 10:00:00.700.
    time = at('10:00:00.700');
    const seen = record('setVideoExportEndTime');
    find(menu, 'End Export Here').onChoose?.();
    expect(seen).toEqual([['setVideoExportEndTime', time]]);
  });

  test('shows the camera, or the layout of the only system', () => {
    const seen = record('quickReplayHash');
    // Gate, the map and Yard all belong to system 1, though Yard has a Server object of its own.
    // Layout therefore offers the times directly, without a level for systems.
    const menu = build(factsOf(gate, { items: [-1, gate, plan, createCamera('Yard')] }));
    const times = ['Last 5 minutes', 'Last 15 minutes', 'Last 30 minutes', 'Last 60 minutes'];
    expect(read(find(menu, 'Quick Replay', 'Video').entries)).toEqual(times);
    expect(read(find(menu, 'Quick Replay', 'Layout').entries)).toEqual(['Live', ...times]);
    find(menu, 'Quick Replay', 'Video', 'Last 15').onChoose?.();
    find(menu, 'Quick Replay', 'Layout', 'Live').onChoose?.();
    find(menu, 'Quick Replay', 'Layout', 'Last 60').onChoose?.();
    // Fifteen minutes are 900000 ms, so that range starts at 9100000, and sixty minutes are
    // 3600000 ms, which gives 6400000. Video names panel 1 and no system, Layout names system 1
    // and no panel, and Live carries no range.
    expect(seen).toEqual([
      ['quickReplayHash', 'video', 'search', 1, undefined, { startTime: 9_100_000, endTime: 10_000_000 }],
      ['quickReplayHash', 'layout', 'live', undefined, '1'],
      ['quickReplayHash', 'layout', 'search', undefined, '1', { startTime: 6_400_000, endTime: 10_000_000 }],
    ]);
  });

  test('lists several systems as the panels do, and shows which panels belong to each', () => {
    const highlight = vi.fn();
    const other = createServer('2');
    // System 2 comes first because its camera A is in the first panel, although the servers in the
    // facts name just system 1.
    const items = [createCamera('A', {}, other), gate, -1 as const, createCamera('B', {}, other)];
    const layout = find(build(factsOf(gate, { items }), highlight), 'Quick Replay', 'Layout').entries;
    expect(read(layout)).toEqual(['System 2 >', 'System 1 >']);
    find(layout ?? [], 'System 2').onPoint?.(true);
    find(layout ?? [], 'System 2').onPoint?.(false);
    // Each call is listed with its arguments. Pointing at System 2 means panels 0 and 3, and
    // leaving it passes an empty list, which takes the highlight away.
    expect(highlight.mock.calls).toEqual([[[0, 3]], [[]]]);
  });
});
