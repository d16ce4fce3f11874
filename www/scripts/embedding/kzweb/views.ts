import { listIn, type Reply } from './replies';
import { askForList, type Callback, pairs } from './requests';
import { idOf, isServer, keyFor, type ServerOrId } from './Server';
import { askOtherSite, createHandler, requireCallback } from './scriptCalls';

type ViewEntry = { name?: string; layout?: number; order?: number; cameras?: unknown[]; folder?: unknown };

/** A stored view: which camera stands in which panel of a layout. */
export class View {
  name = '';
  /** The names of the folders from the root, which has none, down to its own. */
  folder: string[] = [];
  /** One for each panel, as the web service describes it; null for an empty one. */
  cameras: unknown[] = [];
  layout = -1;
  order = -1;

  set(entry: ViewEntry, folder?: string[]): void;
  set(name?: string, folder?: string[], layout?: number, order?: number, cameras?: unknown[]): void;
  set(
    first?: string | ViewEntry,
    folder: string[] = [],
    layout?: number,
    order?: number,
    cameras?: unknown[],
  ): void {
    const entry = typeof first === 'object' ? first : { name: first, layout, order, cameras };
    this.name = entry.name ?? 'Unnamed View';
    this.layout = entry.layout ?? 0;
    this.order = entry.order ?? 0;
    this.folder = folder;
    this.cameras = Array(this.layout).fill(null);
    for (const [slot, camera] of (entry.cameras ?? []).entries()) if (camera) this.cameras[slot] = camera;
  }
}

/** @param servers the recorders to ask; on another site only one */
export function getViews(servers: ServerOrId | ServerOrId[], callback?: Callback): View[] | 2 | -1 {
  const asked = [servers].flat().map((server) => (isServer(server) ? (server.sID ?? '') : server));
  const s = asked.map(idOf);
  if (kzweb.targetHost !== -1) {
    requireCallback(callback);
    const path = `${kzweb.viewListURL}?${pairs({ s, ...keyFor(...asked) })}`;
    return askOtherSite('processViews', path, callback, { servers });
  }
  return askForList(`${kzweb.viewListURL}?${pairs({ s })}`, callback, (reply) => [createViews(reply)]);
}

export const processViews = createHandler((reply) => [createViews(reply)]);

function createViews(reply: Reply): View[] {
  const paths = new Map<unknown, string[]>();
  walk(reply.Folders as Folder | undefined, [''], paths); // the reply enters here
  return listIn<ViewEntry>(reply, 'Views').map((entry) => {
    const view = new kzweb.View();
    view.set(entry, paths.get(entry.folder));
    return view;
  });
}

type Folder = { id?: unknown; folders?: Record<string, Folder> | null };

/** Notes the way to a folder and to all that lie in it. */
function walk(folder: Folder | undefined, path: string[], paths: Map<unknown, string[]>): void {
  if (!folder) return;
  paths.set(folder.id, path);
  for (const [name, inner] of Object.entries(folder.folders ?? {})) walk(inner, [...path, name], paths);
}
