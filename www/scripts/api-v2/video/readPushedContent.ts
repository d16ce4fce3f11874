import { VideoPushMessageTypes } from '../head/mediaTypes';
import type { ItemId } from '../ItemId';
import { countOf, countsOf, nameOf, recordsOf, textsOf } from '../request/damagedReply';
import type { Server } from '../Server';
import { findById } from '../server/find';
import { itemKinds, type LayoutReply, readLayout } from '../service/views';
import { Layout } from './Layout';
import { Tour, TourFolder, TourItem } from './Tour';
import type { VideoPushContent } from './VideoPushMessage';
import { View, ViewFolder } from './View';
import { ViewSlotItem } from './viewItems';

/* Whoever may push content can send anything. What is read here can be shown, and costs no more than it looks like. */

/** More panels than any display has, and more steps or folders than any tour. */
const MAX_ENTRIES = 1000;

type PushedView = {
  name?: string;
  id?: ItemId;
  layout?: number;
  layout_info?: LayoutReply | null;
  items?: { id: ItemId; server: ItemId; type: number; slot: number; digitalPtzType?: string | null }[];
};

type PushedTour = {
  name?: string;
  description?: string;
  /** From the root down. */
  folders?: string[];
  views?: { index: number; dwell: number; view: string }[];
};

/** What a message brings, and the folders of its tour. An unknown type brings nothing. */
export function readPushedContent(
  type: number,
  content: unknown,
  servers: readonly Server[],
): { content: VideoPushContent; folders?: readonly TourFolder[] } {
  switch (type) {
    case VideoPushMessageTypes.displaySettings:
      return { content: countsOf(Array.isArray(content) ? content : []) };
    case VideoPushMessageTypes.liveViews:
      return { content: readView(recordOf(content), servers) };
    case VideoPushMessageTypes.liveTours:
      return readTour(recordOf(content));
    default:
      return { content: '' };
  }
}

const recordOf = <Content extends object>(content: unknown): Content => {
  const [record] = recordsOf([content as Content]);
  if (!record) throw new TypeError('a record was expected');
  return record;
};

const isPanelCount = (count: number) => count >= 1 && count <= MAX_ENTRIES;

/** The layout, if every panel lies within a grid that can be drawn. */
function readGrid(reply: LayoutReply | undefined): Layout | null {
  if (!reply) return null;
  const { name, width, height, length, slots } = readLayout(reply);
  const [columns, rows, panels] = [countOf(width), countOf(height), countOf(length)];
  const isInside = (start: number, size: number, end: number) =>
    countOf(start, -1) === start && start >= 0 && countOf(size) === size && size >= 1 && start + size <= end;
  const isUsable =
    [columns, rows, panels, slots.length].every(isPanelCount) &&
    slots.length === panels &&
    slots.every((slot) => isInside(slot.left, slot.width, columns) && isInside(slot.top, slot.height, rows));
  return isUsable ? new Layout(nameOf(name) || undefined, columns, rows, panels, slots) : null;
}

function readView({ name, id, layout, layout_info, items }: PushedView, servers: readonly Server[]): View {
  const slotItems = recordsOf(items)
    .slice(0, MAX_ENTRIES)
    .flatMap(({ id, server, type, slot, digitalPtzType }) => {
      const index = countOf(slot, -1);
      if (!isPanelCount(index + 1)) return [];
      const kind = itemKinds[countOf(type)] ?? null;
      const recorder = findById(servers, nameOf(server));
      return new ViewSlotItem(nameOf(id), recorder, kind, index, nameOf(digitalPtzType) || null);
    });
  const [info] = recordsOf([layout_info ?? null]);
  const grid = readGrid(info);
  const counts = [
    countOf(layout),
    grid?.length ?? 0,
    1 + Math.max(0, ...slotItems.map(({ slotIndex }) => slotIndex)),
  ];
  const folder = new ViewFolder('0', '', '0');
  return new View(
    nameOf(name),
    folder,
    slotItems,
    counts.find(isPanelCount),
    grid,
    undefined,
    undefined,
    undefined,
    nameOf(id),
  );
}

function readTour({ name, description, folders, views }: PushedTour) {
  const chain = textsOf(folders)
    .slice(0, MAX_ENTRIES)
    .map((folder, depth) => new TourFolder(`${depth}`, folder, `${Math.max(depth - 1, 0)}`));
  const steps = recordsOf(views)
    .slice(0, MAX_ENTRIES)
    .map(({ index, dwell, view }) => new TourItem(countOf(index), Math.max(countOf(dwell), 0), nameOf(view)));
  return { content: new Tour(nameOf(name), chain.at(-1), steps, nameOf(description)), folders: chain };
}
