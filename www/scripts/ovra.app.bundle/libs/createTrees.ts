import { memoize } from 'es-toolkit';
import { type Copies, groupCopies, type ListParts } from './copies';
import { FolderTree } from './FolderTree';
import { type ByServerKey, type Filed, type Folder, mergeFolders } from './KZWEB2FolderUtil';

/**
 * Gives the views or the tours of all recorders in their folders, or those that a recorder or a web service means.
 *
 * @param merge makes one of what several recorders have of it
 */
export const createTrees = <Item extends Filed>(
  items: ByServerKey<Item>,
  folders: ByServerKey<Folder>,
  listParts: ListParts<Item>,
  merge: (copies: Copies<Item>) => Item,
) =>
  memoize((ownerKey?: string) => {
    const found = groupCopies(items, listParts, ownerKey);
    const owners = new Map(found.map(({ copies, serverKeys }) => [merge(copies), serverKeys]));
    return new FolderTree(owners, mergeFolders(folders));
  });
