import { VideoPushMessageTypes } from '../head/mediaTypes';
import type { ItemId } from '../ItemId';
import { countOf, nameOf, recordsOf } from '../request/damagedReply';
import type { Server } from '../Server';
import { findById } from '../server/find';
import { itemKinds, type LayoutReply, readLayout } from '../service/views';
import { Tour, TourFolder, TourItem } from './Tour';
import type { VideoPushContent } from './VideoPushMessage';
import { View, ViewFolder } from './View';
import { ViewSlotItem } from './viewItems';

/* Whoever may push content can send anything. What is read here can be shown, and costs no more than it looks like. */

/** More panels than any display has. */
const MAX_PANELS = 1000;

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
      return { content: Array.isArray(content) ? content.filter(Number.isInteger) : [] };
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

const isPanelCount = (count: number) => count >= 1 && count <= MAX_PANELS;

function readView({ name, id, layout, layout_info, items }: PushedView, servers: readonly Server[]): View {
  const slotItems = recordsOf(items).flatMap(({ id, server, type, slot, digitalPtzType }) => {
    const index = countOf(slot, -1);
    if (!isPanelCount(index + 1)) return [];
    const kind = itemKinds[type] ?? null;
    return new ViewSlotItem(
      nameOf(id),
      findById(servers, server),
      kind,
      index,
      nameOf(digitalPtzType) || null,
    );
  });
  const [info] = recordsOf([layout_info ?? null]);
  const grid = info && isPanelCount(countOf(info.length)) ? readLayout(info) : null;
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
  const names = Array.isArray(folders) ? folders : [];
  const chain = names.map(
    (each, depth) => new TourFolder(`${depth}`, nameOf(each), `${Math.max(depth - 1, 0)}`),
  );
  const steps = recordsOf(views).map(
    ({ index, dwell, view }) => new TourItem(countOf(index), Math.max(countOf(dwell), 0), nameOf(view)),
  );
  return { content: new Tour(nameOf(name), chain.at(-1), steps, nameOf(description)), folders: chain };
}
