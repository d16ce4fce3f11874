import { type Copies, groupCopies, type ListParts } from './copies';
import { FolderTree } from './FolderTree';
import { type ByServerKey, type Filed, type Folder, mergeFolders } from './KZWEB2FolderUtil';

/**
 * The views or the tours of all recorders in their folders.
 *
 * @param merge makes one of what several recorders have of it
 */
export function createTree<Item extends Filed>(
  items: ByServerKey<Item>,
  folders: ByServerKey<Folder>,
  listParts: ListParts<Item>,
  merge: (copies: Copies<Item>) => Item,
): FolderTree<Item> {
  const found = groupCopies(items, listParts);
  const owners = new Map(found.map(({ copies, serverKeys }) => [merge(copies), serverKeys]));
  return new FolderTree(owners, mergeFolders(folders), Object.keys(items));
}
