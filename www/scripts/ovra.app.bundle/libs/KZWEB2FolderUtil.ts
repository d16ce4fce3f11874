import type * as KZWEB2 from '../../api-v2';

type Folder = KZWEB2.ViewFolder | KZWEB2.TourFolder;

/** A view or a tour. */
type Filed = { name: string; folder: Folder | null };

type ByServerKey<Item> = Readonly<Record<string, readonly Item[]>>;

/** The names of an item's folders from the top down and its own, each on a line. The root folder is left out. */
export function getPathId({ name, folder }: Filed, folders: ByServerKey<Folder>): string {
  // Each recorder numbers its folders in its own way.
  const tree = Object.values(folders).find((list) => folder && list.includes(folder)) ?? [];
  return [...getAncestors(folder, tree).map((ancestor) => ancestor.name), name].join('\n');
}

function getAncestors(folder: Folder | null | undefined, tree: readonly Folder[]): Folder[] {
  if (!folder || folder.id === folder.parentId) return [];
  // Without the folder itself, so that the climb ends even where the ids run in a circle.
  const others = tree.filter((other) => other !== folder);
  const parent = others.find(({ id }) => id === folder.parentId);
  return [...getAncestors(parent, others), folder];
}

/** Of several recorders that have such an item, the first one's counts. */
export function findByPathId<Item extends Filed>(
  items: ByServerKey<Item>,
  folders: ByServerKey<Folder>,
  id: string,
): Item | undefined {
  return Object.values(items)
    .flat()
    .find((item) => id.endsWith(item.name) && getPathId(item, folders) === id);
}
