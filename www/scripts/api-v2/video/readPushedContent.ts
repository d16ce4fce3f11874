import { VideoPushMessageTypes } from '../head/mediaTypes';
import { listOf, numberOf, type Read, recordOf, textOf } from '../request/reading';
import type { Server } from '../Server';
import { findById } from '../server/find';
import { stepOf } from '../service/tours';
import { itemRecord, layoutRecord } from '../service/views';
import { Layout } from './Layout';
import { Tour, TourFolder } from './Tour';
import type { VideoPushContent } from './VideoPushMessage';
import { View, ViewFolder } from './View';
import { ViewSlotItem } from './viewItems';

/* Whoever may push content can send anything. What is read here can be shown, and costs no more than it looks like. */

/** More panels than any display has, and more steps or folders than any tour. */
const MAX_ENTRIES = 1000;

const isPanelCount = (count: number) => Number.isInteger(count) && count >= 1 && count <= MAX_ENTRIES;

const viewRecord = recordOf({
  name: textOf,
  id: textOf,
  layout: numberOf,
  layout_info: layoutRecord,
  items: listOf(itemRecord),
});

const tourRecord = recordOf({
  name: textOf,
  description: textOf,
  /** From the root down. */
  folders: listOf(textOf),
  views: listOf(stepOf),
});

type PushedContent = { content: VideoPushContent; folders?: readonly TourFolder[] };

/** What a message brings, and the folders of its tour. An unknown type brings nothing. */
export function readPushedContent(
  type: number,
  content: unknown,
  servers: readonly Server[],
): PushedContent | undefined {
  switch (type) {
    case VideoPushMessageTypes.displaySettings:
      return { content: listOf(numberOf)(content) ?? [] };
    case VideoPushMessageTypes.liveViews: {
      const view = viewRecord(content);
      return view && { content: readView(view, servers) };
    }
    case VideoPushMessageTypes.liveTours: {
      const tour = tourRecord(content);
      return tour && readTour(tour);
    }
    default:
      return { content: '' };
  }
}

/** The layout, if every panel lies within a grid that can be drawn. */
function readGrid({
  name,
  width = 0,
  height = 0,
  length = 0,
  slots = [],
}: Read<typeof layoutRecord>): Layout | null {
  const isInside = (start: number, size: number, end: number) =>
    Number.isInteger(start) && start >= 0 && isPanelCount(size) && start + size <= end;
  const isUsable =
    [width, height, length].every(isPanelCount) &&
    slots.length === length &&
    slots.every((slot) => isInside(slot.left, slot.width, width) && isInside(slot.top, slot.height, height));
  return isUsable ? new Layout(name || undefined, width, height, length, slots) : null;
}

function readView(
  { name, id, layout = 0, layout_info, items = [] }: Read<typeof viewRecord>,
  servers: readonly Server[],
): View {
  const shown = items
    .filter(({ slot }) => isPanelCount(slot + 1))
    .slice(0, MAX_ENTRIES)
    .map(({ id, server, type, slot, digitalPtzType }) => {
      const recorder = findById(servers, server);
      return new ViewSlotItem(`${id}`, recorder, type, slot, digitalPtzType || null);
    });
  const grid = layout_info && readGrid(layout_info);
  const counts = [layout, grid?.length ?? 0, 1 + Math.max(0, ...shown.map(({ slotIndex }) => slotIndex))];
  const folder = new ViewFolder('0', '', '0');
  return new View(name, folder, shown, counts.find(isPanelCount), grid, undefined, undefined, undefined, id);
}

function readTour({ name, description, folders = [], views = [] }: Read<typeof tourRecord>): PushedContent {
  const chain = folders
    .slice(0, MAX_ENTRIES)
    .map((folder, depth) => new TourFolder(`${depth}`, folder, `${Math.max(depth - 1, 0)}`));
  const steps = views.slice(0, MAX_ENTRIES);
  return { content: new Tour(name, chain.at(-1), steps, description), folders: chain };
}
