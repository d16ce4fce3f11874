import { ViewSlotItemTypes } from '../head/itemTypes';
import { urls } from '../head/urls';
import type { ItemId } from '../ItemId';
import { ResponseStatus } from '../ResponseStatus';
import { type Callback, call, listOf } from '../request/call';
import { countOf, nameOf, recordsOf } from '../request/damagedReply';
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
import { type FolderReply, parseFolders } from './folders';
import { keyField } from './resourceKey';

export type LayoutReply = {
  name?: string;
  width?: number;
  height?: number;
  length?: number;
  slots?: { x: number; y: number; width: number; height: number }[];
  widescreen?: boolean;
};

type CommonViewReply = {
  name?: string;
  folder?: ItemId;
  layout?: number;
  layout_info?: LayoutReply | null;
  order?: number;
  description?: string;
  audioInput?: { id: ItemId; server: ItemId } | null;
};

type ViewReply = CommonViewReply & {
  id?: string;
  items: { id: ItemId; server: ItemId; type: number; slot?: number; digitalPtzType?: string | null }[];
};

/** What older web services send: one entry per panel, null for an empty one. */
type LegacyViewReply = CommonViewReply & {
  cameras?: ({ camera: ItemId; server: ItemId; digitalPtzType?: string | null } | null)[];
};

type ViewListReply = { Folders?: FolderReply | null; Views?: (ViewReply | LegacyViewReply)[] };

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
  const read = ({ Folders, Views }: ViewListReply): [View[], ViewFolder[]] => {
    const folders = parseFolders(Folders, ViewFolder);
    const views = recordsOf(listOf(Views)).map((view) =>
      'items' in view
        ? processViewResponse(view, folders, asked)
        : processLegacyViewResponse(view, folders, asked),
    );
    return [views, folders];
  };
  call(service, { path: urls.getViewList, data }, callback, read, { required: ['Folders', 'Views'] });
}

/** What the id of a view item belongs to. No panel shows the kinds that are missing here. */
export const itemKinds: Partial<Record<number, ViewItemKind>> = {
  [ViewSlotItemTypes.camera]: Camera,
  [ViewSlotItemTypes.audio]: AudioDevice,
  [ViewSlotItemTypes.group]: RecorderMap,
};

function processViewResponse(
  view: ViewReply,
  folders: readonly ViewFolder[],
  servers: readonly Server[],
): View {
  const items = recordsOf(view.items).map(
    ({ id, server, type, slot, digitalPtzType }) =>
      new ViewSlotItem(
        id,
        findServer(servers, server),
        itemKinds[countOf(type)],
        countOf(slot),
        digitalPtzType,
      ),
  );
  return createView(view, items, folders, servers, view.id);
}

function processLegacyViewResponse(
  view: LegacyViewReply,
  folders: readonly ViewFolder[],
  servers: readonly Server[],
): View {
  const cameras = listOf(view.cameras).map(
    (panel) =>
      panel && new ViewCameraInfo(panel.camera, findServer(servers, panel.server), panel.digitalPtzType),
  );
  return createView(view, cameras, folders, servers);
}

const createView = (
  { name, folder, layout, layout_info, order, audioInput, description }: CommonViewReply,
  items: ViewSlotItem[] | (ViewCameraInfo | null)[],
  folders: readonly ViewFolder[],
  servers: readonly Server[],
  id?: string,
): View =>
  new View(
    nameOf(name),
    findById(folders, folder),
    items,
    countOf(layout, -1),
    layout_info && readLayout(layout_info),
    order,
    audioInput && new ViewAudioInputInfo(audioInput.id, findServer(servers, audioInput.server)),
    nameOf(description),
    id,
  );

export function readLayout({ name, width, height, length, slots, widescreen }: LayoutReply): Layout {
  const panels = recordsOf(slots).map((slot) => new LayoutSlot(slot.y, slot.x, slot.width, slot.height));
  return new Layout(name, width, height, length, panels, undefined, widescreen);
}

/** A view names a recorder by its id or by its session, which web services before 8.2 write in decimal. */
function findServer(servers: readonly Server[], named: ItemId): Server | undefined {
  const text = `${named}`;
  const sessionId = text.startsWith('0x') ? text : `0x${Number.parseInt(text, 10).toString(16)}`;
  return findById(servers, text) ?? findBySession(servers, sessionId);
}
