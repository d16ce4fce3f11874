import { groupBy } from '../../api-v2/util/groupBy';
import { isOwnedBy, serviceKeyFromServerKey } from '../types/StoreUtils';
import type { Filed, Folder } from './KZWEB2FolderUtil';
import { generateSort, type ListSortType, ListSortTypes } from './SortUtils';

/** A row of a list of views or tours. The path means the same in every run, which no folder's id does. */
export type ItemEntry<Item> = { path: string; item: Item; children?: undefined };
export type FolderEntry<Item> = { path: string; item: Folder; children: readonly TreeEntry<Item>[] };
export type TreeEntry<Item> = ItemEntry<Item> | FolderEntry<Item>;

/** The views or the tours of all recorders in their folders. */
export class FolderTree<Item extends Filed> {
  readonly items: readonly Item[];
  readonly #folders: ReadonlyMap<string, Folder>;
  readonly #owners: ReadonlyMap<Item, readonly string[]>;
  readonly #listedKeys: readonly string[];
  readonly #byId: ReadonlyMap<string, readonly Item[]>;

  /**
   * @param owners the items, each with the keys of the recorders that have it
   * @param folders with aligned ids
   * @param listedKeys the recorders that have listed what they have, be it nothing
   */
  constructor(
    owners: ReadonlyMap<Item, readonly string[]>,
    folders: readonly Folder[],
    listedKeys: readonly string[],
  ) {
    this.#listedKeys = listedKeys;
    this.items = [...owners.keys()];
    this.#folders = new Map(folders.map((folder) => [`${folder.id}`, folder]));
    this.#owners = owners;
    this.#byId = groupBy(this.items, (item) => this.getId(item));
  }

  /** The names of an item's folders from the top down and its own, each on a line. The root folder is left out. */
  getId(item: Filed): string {
    return toPath([...this.#getFolders(item), item]);
  }

  /**
   * @param ownerKeys the recorders or web services that are meant, if any are, since others may have something else by that name. The
   * first that has it decides.
   */
  find(id: string, ownerKeys: readonly string[] = []): Item | undefined {
    const items = this.#byId.get(id) ?? [];
    if (ownerKeys.length === 0) return items[0];
    for (const ownerKey of ownerKeys) {
      const found = items.find((item) => this.isOwnedBy(item, ownerKey));
      if (found) return found;
    }
    return undefined;
  }

  /** The same, or what their neighbours have by that name, once they have all listed that they have none. */
  findNear(id: string, ownerKeys: readonly string[]): Item | undefined {
    const found = this.find(id, ownerKeys);
    if (found || !ownerKeys.every((key) => this.#listedKeys.includes(key))) return found;
    return this.find(id, ownerKeys.map(serviceKeyFromServerKey));
  }

  /** @param ownerKey that of a recorder or a web service */
  isOwnedBy(item: Item, ownerKey: string): boolean {
    return this.getOwnerKeys(item).some((key) => isOwnedBy(key, [ownerKey]));
  }

  /** The recorders that have an item. */
  getOwnerKeys(item: Item): readonly string[] {
    return this.#owners.get(item) ?? [];
  }

  /** What other recorders have by the same path, though it is something else. */
  getNamesakes(item: Item): readonly Item[] {
    return this.#byId.get(this.getId(item))?.filter((other) => other !== item) ?? [];
  }

  /** Tells a row from all others, and means the same in every run. */
  getRowKey(item: Item): string {
    const id = this.getId(item);
    return this.getNamesakes(item).length > 0 ? `${id}\n${this.getOwnerKeys(item)[0]}` : id;
  }

  /** The items as a list shows them. A folder stands where its first item has called for it; empty ones are left out. */
  getEntries(items = this.items): readonly TreeEntry<Item>[] {
    const top: TreeEntry<Item>[] = [];
    const levels = new Map<Folder, TreeEntry<Item>[]>();
    for (const item of items) {
      let level = top;
      const folders = this.#getFolders(item);
      for (const [depth, folder] of folders.entries()) {
        const children = levels.get(folder) ?? [];
        if (!levels.has(folder)) {
          level.push({ path: toPath(folders.slice(0, depth + 1)), item: folder, children });
          levels.set(folder, children);
        }
        level = children;
      }
      level.push({ path: this.getId(item), item });
    }
    return top;
  }

  /** From the top down. */
  #getFolders({ folder }: Filed): readonly Folder[] {
    const found: Folder[] = [];
    let next = this.#folders.get(`${folder?.id}`);
    while (next && next.id !== next.parentId) {
      found.push(next);
      next = this.#folders.get(`${next.parentId}`);
    }
    return found.toReversed();
  }
}

const toPath = (named: readonly { name: string }[]) => named.map(({ name }) => name).join('\n');

type Sortable = { item: { name: string }; children?: readonly Sortable[] };

/** Sorts each level by itself, folders and items together. */
export function sortEntries<Entry extends Sortable>(
  entries: readonly Entry[],
  sort: ListSortType = ListSortTypes.normal,
): readonly Entry[] {
  if (sort === ListSortTypes.normal) return entries;
  const compare = generateSort(['item.name'], sort === ListSortTypes.reverseAlphabetical);
  return entries
    .toSorted(compare)
    .map((entry) => (entry.children ? { ...entry, children: sortEntries(entry.children, sort) } : entry));
}
