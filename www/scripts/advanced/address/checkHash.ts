/*
 * Turns the decoded fields of an address into a screen, or into the two selector values alone when
 * no usable mode is named. The mode decides which fields are read at all: configuration needs the
 * least, while live video and search each read panels, items and their own extras. Every reader
 * takes an unknown value and leaves out what it can't use, so one bad entry doesn't cost the
 * others. Nothing is shared or stored. Older addresses also end here, once they have been put into
 * the same short keys.
 */
import { clamp } from 'es-toolkit';
import type { ItemId } from '../../api-v2/ItemId';
import type { ListedRecorder } from '../../api-v2/server/listedRecorders';
import { modeMap, panelItem, searchModeMap, sidebarMap } from '../core/addressCodes';
import {
  defaultSearchTime,
  maximumInputsAllowed,
  maximumSearchTimeMs,
  minimumSearchTimeMs,
  panelCount,
} from '../core/limits';
import { type Fields, isRecord, listOf } from '../core/values';
import { fieldsOf, idOf, indexOf, meaningOf, selectionOf, systemIdOf, textOf, timeOf } from './fields';
import { readLayout } from './readLayout';
import type {
  ExportReference,
  ItemReference,
  NoScreen,
  PanelEntry,
  Screen,
  SearchScreen,
  Span,
  ViewReference,
} from './Screen';

/**
 * Makes a screen of what stands in an address, which may be anything. Each field is looked at by itself: a bad one is left
 * out, and the others count all the same.
 */
export function checkHash(hash: Fields): Screen | NoScreen | undefined {
  const quality = selectionOf('quality', hash.quality);
  const size = selectionOf('size', hash.size);
  const screen = readScreen(hash);
  const systems = readSystems(hash.sn);
  const disconnected = readSystemIds(hash.d);
  if (screen) return { ...screen, quality, size, systems, disconnected, isQuickReplay: hash.er === 1 };
  // Quality and size count even without a mode. If neither can be read, the result is undefined
  // and not an empty object, so a caller can tell that the address said nothing.
  return quality === undefined && size === undefined ? undefined : { quality, size };
}

function readScreen(hash: Fields): Screen | undefined {
  const mode = meaningOf(modeMap, hash.m);
  const sidebar = meaningOf(sidebarMap, hash.sb) ?? 'cameras';
  if (!mode) return undefined;
  if (mode === 'configuration') return { mode, sidebar };
  const layout = readLayout(hash.l);
  if (mode === 'search') return readSearch(hash, layout);
  // The same count bounds the items and the zoom. With a layout of four panels, 3 is kept and 4 is
  // dropped; without a readable layout, panelCount is the limit.
  const panels = layout?.length ?? panelCount;
  const items = readPanels(hash.items, panels);
  const zoomedPanel = indexOf(hash.z, panels);
  return { mode, sidebar, layout, items, zoomedPanel, audioInput: readItem(hash.a), view: readView(hash.v) };
}

function readSearch(hash: Fields, layout: SearchScreen['layout']): SearchScreen {
  // Beside the panels that are seen, there is one for each camera that the user doesn't look at.
  const items = readPanels(hash.items, panelCount + maximumInputsAllowed);
  // Unreadable entries go before the list is cut to its maximum, so they don't use up places.
  const microphones = listOf(hash.a).flatMap((input) => readItem(input) ?? []);
  return {
    mode: 'search',
    layout,
    items: items.filter(({ kind }) => kind === panelItem.camera),
    audioInputs: microphones.slice(0, maximumInputsAllowed),
    span: readSpan(hash.st, hash.et),
    isServerTime: hash.c === 1 || undefined,
    moment: timeOf(hash.t),
    marks: readMarks(hash.x),
    searchMode: meaningOf(searchModeMap, hash.sm) ?? 'timeline',
    videoExport: readExport(hash.ve),
  };
}

/** Of several entries for one panel, the last one counts. */
function readPanels(value: unknown, panels: number): PanelEntry[] {
  // Setting a panel again replaces its entry but keeps its first place in the order: panels 2, 0,
  // 2 come out as 2, 0, with the last entry for 2.
  const entries = new Map<number, PanelEntry>();
  for (const entry of listOf(value)) {
    const { p, t } = fieldsOf(entry);
    const panel = indexOf(p, panels);
    const item = readItem(entry);
    // Compared with undefined, since panel 0 is a valid one.
    if (panel === undefined || !item || (t !== panelItem.camera && t !== panelItem.map)) continue;
    entries.set(panel, { panel, ...item, kind: t });
  }
  return [...entries.values()];
}

/**
 * An item needs both ids, and 0 counts as one. The system's id becomes a text, the item's stays as
 * it came: s 3 and i 8 give '3' and 8.
 */
function readItem(value: unknown): ItemReference | undefined {
  const { s, i } = fieldsOf(value);
  const systemId = systemIdOf(s);
  const itemId = idOf(i);
  return systemId === undefined || itemId === undefined ? undefined : { systemId, itemId };
}

const readSystems = (value: unknown): ListedRecorder[] =>
  listOf(value).flatMap((system) => {
    const { s, n } = fieldsOf(system);
    const id = systemIdOf(s);
    const serial = textOf(n);
    return id === undefined || serial === undefined ? [] : { id, serial };
  });

function readView(value: unknown): ViewReference | undefined {
  const { n, s, f } = fieldsOf(value);
  const name = textOf(n);
  return name ? { name, systemIds: readSystemIds(s), folderId: idOf(f) } : undefined;
}

/**
 * Duplicates are dropped after the ids have become texts, so 3 and '3' count as one system.
 */
const readSystemIds = (value: unknown): string[] => [
  ...new Set(listOf(value).flatMap((id) => systemIdOf(id) ?? [])),
];

/** Thumbnails of the longest span that can be typed can still be zoomed out once, which doubles it. */
const longestSpan = 2 * maximumSearchTimeMs;

/** A span without a usable end is as long as one that nobody has chosen. */
function readSpan(from: unknown, to: unknown): Span | undefined {
  const start = timeOf(from);
  const end = timeOf(to);
  if (start === undefined) return undefined;
  // An end equal to the start gives a length of 0, which is then raised to the minimum. The length
  // is clamped and not the end, so the start stays where the address put it.
  const length = end === undefined || end < start ? defaultSearchTime : end - start;
  return { start, end: start + clamp(length, minimumSearchTimeMs, longestSpan) };
}

/**
 * Either mark may stand alone, and unlike in a span their order isn't checked.
 */
function readMarks(value: unknown): Partial<Span> | undefined {
  const { st, et } = fieldsOf(value);
  const [start, end] = [timeOf(st), timeOf(et)];
  return start === undefined && end === undefined ? undefined : { start, end };
}

/**
 * Needs a system and at least one readable camera. The format may be any text here; whether the
 * web service offers it is for ServiceLists to tell.
 */
function readExport(value: unknown): ExportReference | undefined {
  if (!isRecord(value)) return undefined;
  const { s, i, st, et, f } = value;
  const systemId = systemIdOf(s);
  const cameraIds: ItemId[] = listOf(i).flatMap((id) => idOf(id) ?? []);
  if (systemId === undefined || cameraIds.length === 0) return undefined;
  return {
    systemId,
    cameraIds: cameraIds.slice(0, maximumInputsAllowed),
    start: timeOf(st),
    end: timeOf(et),
    format: textOf(f),
  };
}
