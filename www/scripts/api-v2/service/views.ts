import { ViewSlotItemTypes } from '../head/itemTypes';
import { urls } from '../head/urls';
import type { ItemId } from '../ItemId';
import { ResponseStatus } from '../ResponseStatus';
import { ask, type Callback } from '../request/call';
import {
  flagOf,
  idOf,
  listOf,
  needed,
  numberOf,
  placeOf,
  type Read,
  type Reader,
  readList,
  recordOf,
  type Sent,
  textOf,
} from '../request/reading';
import type { Server } from '../Server';
import type { Servers, Service } from '../Service';
import { findById, findBySession, sessionsOf } from '../server/find';
import {
  AudioDevice,
  Camera,
  Layout,
  LayoutSlot,
  Map as RecorderMap,
  View,
  ViewAudioInputInfo,
  ViewCameraInfo,
  ViewFolder,
  type ViewItemKind,
  ViewSlotItem,
} from '../video';
import { parseFolders } from './folders';
import { keyField } from './resourceKey';

const slotRecord = recordOf({
  x: placeOf,
  y: placeOf,
  width: needed(numberOf),
  height: needed(numberOf),
});

/** Panels are numbered by the slots of their layout. So one that can't be read stays among them, and takes no room. */
const slotOf = (sent: unknown): LayoutSlot => {
  const { x, y, width, height } = slotRecord(sent) ?? {};
  return new LayoutSlot(y, x, width, height);
};

export const layoutRecord = recordOf({
  name: textOf,
  width: numberOf,
  height: numberOf,
  length: numberOf,
  slots: listOf(slotOf),
  widescreen: flagOf,
});

/** What the id of a view item belongs to. No panel shows the kinds that are missing here. */
const itemKinds: Partial<Record<number, ViewItemKind>> = {
  [ViewSlotItemTypes.camera]: Camera,
  [ViewSlotItemTypes.audio]: AudioDevice,
  [ViewSlotItemTypes.group]: RecorderMap,
};

const kindOf: Reader<ViewItemKind> = (sent) => itemKinds[numberOf(sent) ?? ViewSlotItemTypes.none];

export const itemRecord = recordOf({
  id: needed(idOf),
  server: idOf,
  type: kindOf,
  slot: placeOf,
  digitalPtzType: textOf,
});

const cameraRecord = recordOf({ camera: needed(idOf), server: idOf, digitalPtzType: textOf });

const viewRecord = recordOf({
  id: textOf,
  name: textOf,
  folder: idOf,
  layout: numberOf,
  layout_info: layoutRecord,
  order: numberOf,
  description: textOf,
  items: listOf(itemRecord),
  /** What older web services send in place of items: one entry per panel, null for an empty one. */
  cameras: listOf((sent) => cameraRecord(sent) ?? null),
  audioInput: recordOf({ id: needed(idOf), server: idOf }),
});

type ViewsCallback = Callback<[views: View[], folders: ViewFolder[]]>;

/** For older callers, which know recorders and no web service. */
export function getViewsOfServers(callback: ViewsCallback, servers: Servers): void {
  const [first] = [servers].flat();
  if (first) first.service.getViews(callback, servers);
  else callback(new ResponseStatus(false, 'No servers defined'));
}

export function getViews(own: Service, callback: ViewsCallback, servers: Servers): void {
  const asked = [servers].flat();
  // Sessions, key and token go to the web service that they come from, and to no other.
  const service = asked[0]?.service ?? own;
  const needsKey = service.isXss() && asked.some((server) => server.isPassthroughServer());
  const data = { s: sessionsOf(asked), ...keyField(service, needsKey) };
  const read = (reply: Sent): [View[], ViewFolder[]] => {
    const folders = parseFolders(reply.Folders, ViewFolder);
    const views = readList(reply, 'Views', viewRecord).map((view) => readView(view, folders, asked));
    return [views, folders];
  };
  ask(service, { path: urls.getViewList, data }, callback, read);
}

function readView(
  view: Read<typeof viewRecord>,
  folders: readonly ViewFolder[],
  servers: readonly Server[],
): View {
  const { id, name, folder, layout, layout_info, order, description, audioInput } = view;
  const items = view.items?.map(
    ({ id, server, type, slot, digitalPtzType }) =>
      new ViewSlotItem(id, findServer(servers, server), type, slot, digitalPtzType, server),
  );
  const cameras = view.cameras?.map(
    (panel) =>
      panel && new ViewCameraInfo(panel.camera, findServer(servers, panel.server), panel.digitalPtzType),
  );
  return new View(
    name,
    findById(folders, folder),
    items ?? cameras ?? [],
    layout,
    layout_info && readLayout(layout_info),
    order,
    audioInput && new ViewAudioInputInfo(audioInput.id, findServer(servers, audioInput.server)),
    description,
    id,
  );
}

const readLayout = ({ name, width, height, length, slots, widescreen }: Read<typeof layoutRecord>): Layout =>
  new Layout(name, width, height, length, slots, undefined, widescreen);

/** A view names a recorder by its id or by its session, which web services before 8.2 write in decimal. */
function findServer(servers: readonly Server[], named: ItemId | undefined): Server | undefined {
  const text = `${named}`;
  // It may be larger than a number holds exactly.
  const sessionId = /^\d+$/.test(text) ? `0x${BigInt(text).toString(16)}` : text;
  return findById(servers, text) ?? findBySession(servers, sessionId);
}
