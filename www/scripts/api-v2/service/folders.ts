import type { ItemId } from '../ItemId';
import { idOf, recordOf, textOf } from '../request/reading';

/** View folders name their sub-folders by key, tour folders each by its own name. */
const folderRecord = recordOf({ id: idOf, name: textOf, folders: (sent) => sent });

const ROOT_ID = 0;

/**
 * Every folder of a tree, each before its sub-folders. The root has no name and is its own parent. A folder whose id can't be
 * read still leads to those below it.
 */
export function parseFolders<Folder>(
  root: unknown,
  FolderRecord: new (id: ItemId, name: string, parentId: ItemId) => Folder,
): Folder[] {
  const parse = (sent: unknown, key?: string, parentId?: ItemId): Folder[] => {
    const folder = folderRecord(sent);
    if (!folder) return [];
    const { id = parentId === undefined ? ROOT_ID : '', name = '', folders } = folder;
    const isList = Array.isArray(folders);
    return [
      new FolderRecord(id, key ?? name, parentId ?? id),
      ...Object.entries(folders ?? {}).flatMap(([subKey, subFolder]) =>
        parse(subFolder, isList ? undefined : subKey, id),
      ),
    ];
  };
  return parse(root, '');
}

type FolderRecord = { id: ItemId; name: string; parentId: ItemId };

/** The names from the root down to each folder. One whose parents lead to no root counts as lying in a nameless one. */
export function getFolderPaths<Folder extends FolderRecord>(
  folders: readonly Folder[],
): Map<Folder, readonly string[]> {
  const byId = new Map(folders.toReversed().map((folder) => [`${folder.id}`, folder]));
  return new Map(folders.map((folder) => [folder, climb(folder, byId)]));
}

function climb(start: FolderRecord, byId: ReadonlyMap<string, FolderRecord>): readonly string[] {
  const passed = new Set<FolderRecord>();
  for (let folder = start; !passed.has(folder); ) {
    passed.add(folder);
    const parent = byId.get(`${folder.parentId}`);
    if (`${folder.id}` === `${folder.parentId}`) return namesOf(passed);
    if (!parent) return ['', ...namesOf(passed)];
    folder = parent;
  }
  return ['', start.name]; // the parents run in a circle
}

const namesOf = (folders: ReadonlySet<FolderRecord>) => [...folders].map(({ name }) => name).toReversed();
