import { partition, uniqBy } from 'es-toolkit';
import type * as KZWEB2 from '../../api-v2';
import { getFolderPaths } from '../../api-v2/service/folders';
import { groupBy } from '../../api-v2/util/groupBy';

export type Folder = KZWEB2.ViewFolder | KZWEB2.TourFolder;

/** A view or a tour. Without a folder, or in one that nobody knows, it lies in the root. */
export type Filed = { name: string; folder: Folder | null };

export type ByServerKey<Item> = Readonly<Record<string, readonly Item[]>>;

/** What has the same name in the same folder, the first one's in front. */
type Copies<Item> = [Item, ...Item[]];

const ROOT_ID = 0;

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

/** What several recorders have by the same name in the same folder belongs together. */
export function groupCopies<Item extends Filed>(items: ByServerKey<Item>): Copies<Item>[] {
  const copies = new Map<string, Copies<Item>>();
  for (const item of Object.values(items).flat()) {
    const place = `${item.folder?.id || ROOT_ID}\n${item.name}`;
    const known = copies.get(place);
    if (known) known.push(item);
    else copies.set(place, [item]);
  }
  return [...copies.values()];
}

/** What stands where in a view or a tour. */
type ListParts<Item> = (item: Item) => readonly (readonly [place: number, content: string])[];

/**
 * The same as a recorder means it, or a web service, since other sites may have something different by that name. The recorder's own is in
 * front, and others add their parts.
 */
export function groupCopiesOf<Item extends Filed>(
  ownerKey: string,
  items: ByServerKey<Item>,
  listParts: ListParts<Item>,
): Copies<Item>[] {
  const { [ownerKey]: own, ...others } = items;
  const serviceKey = getServiceOf(ownerKey);
  // Without the recorder's list, nobody can tell whether a neighbour's is of the same site.
  if (!own && ownerKey !== serviceKey) return [];
  const services = new Map(
    Object.entries(items).flatMap(([key, list]) => list.map((item) => [item, getServiceOf(key)])),
  );
  const isOneThing = (copies: readonly Item[]) => {
    const parts = copies.flatMap(listParts);
    const contents = new Map(parts);
    return parts.every(([place, content]) => contents.get(place) === content);
  };
  return groupCopies({ [ownerKey]: own ?? [], ...others }).flatMap<Copies<Item>>((copies) => {
    const [[first, ...neighbours], far] = partition(copies, (copy) => services.get(copy) === serviceKey);
    if (!first) return []; // only other web services have it
    const near: Copies<Item> = [first, ...neighbours];
    if (!own?.includes(first)) return [near]; // the recorder has none, so its neighbours' is meant
    if (!isOneThing(near)) return [[first]]; // one of them is of another site, and a gap misleads nobody
    // A web service that has something else in the same place is that of another site.
    const added = [...groupBy(far, (copy) => services.get(copy) ?? '').values()]
      .filter((parts) => isOneThing([...near, ...parts]))
      .flat();
    return [isOneThing(added) ? [...near, ...added] : near];
  });
}

const getServiceOf = (ownerKey: string): string => ownerKey.replace(/\/.*/s, '');

/** The folders' names from the top down, each on a line. The root, and a folder without a name, have none. */
const readPaths = (folders: readonly Folder[]) =>
  new Map([...getFolderPaths(folders)].map(([folder, [, ...names]]) => [folder, names]));

const toText = (path: readonly string[]) => path.join('\n');
