import { uniqBy } from 'es-toolkit';
import type * as KZWEB2 from '../../api-v2';
import { getFolderPaths } from '../../api-v2/service/folders';

export type Folder = KZWEB2.ViewFolder | KZWEB2.TourFolder;

/** A view or a tour. Without a folder, or in one that nobody knows, it lies in the root. Only a view has a layout. */
export type Filed = { name: string; folder: Folder | null; layout?: number };

export type ByServerKey<Item> = Readonly<Record<string, readonly Item[]>>;

export const ROOT_ID = 0;

/**
 * Each recorder numbers its folders in its own way. This gives those of one recorder, in place, the ids that folders
 * of the same path have on the others, or new ones. Items point at these very records, so they move along.
 *
 * @param stored the folders that have been aligned before
 * @param nextId the first id that no path has had so far
 * @returns the same for the next time
 */
export function alignFolderIds(
  stored: ByServerKey<Folder>,
  folders: readonly Folder[],
  nextId: number,
): number {
  const ids = new Map<string, number>([['', ROOT_ID]]);
  for (const list of Object.values(stored)) {
    for (const [folder, path] of readPaths(list)) ids.set(toText(path), Number(folder.id));
  }
  let next = Math.max(nextId, ROOT_ID + 1);
  const paths = readPaths(folders);
  for (const path of paths.values()) {
    if (!ids.has(toText(path))) ids.set(toText(path), next++);
  }
  const idOf = (path: readonly string[]) => ids.get(toText(path)) ?? ROOT_ID;
  for (const [folder, path] of paths) {
    folder.id = idOf(path);
    folder.parentId = idOf(path.slice(0, -1));
  }
  return next;
}

/** Those of all recorders, each path once. */
export const mergeFolders = <Item extends Folder>(folders: ByServerKey<Item>): Item[] =>
  uniqBy(Object.values(folders).flat(), ({ id }) => id);

/** The folders' names from the top down, each on a line. The root, and a folder without a name, have none. */
const readPaths = (folders: readonly Folder[]) =>
  new Map([...getFolderPaths(folders)].map(([folder, [, ...names]]) => [folder, names]));

const toText = (path: readonly string[]) => path.join('\n');
