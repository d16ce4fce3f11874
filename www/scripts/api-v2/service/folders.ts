import type { ItemId } from '../ItemId';
import { nameOf, recordsOf } from '../request/damagedReply';

/** A folder of a reply. View folders name their sub-folders by key, tour folders each by its own name. */
export type FolderReply = {
  id: ItemId;
  name?: string;
  folders?: Record<string, FolderReply> | readonly FolderReply[] | null;
};

/** Every folder of a tree, each before its sub-folders. The root has no name and is its own parent. */
export function parseFolders<Folder>(
  root: FolderReply | null | undefined,
  FolderRecord: new (id: ItemId, name: string, parentId: ItemId) => Folder,
): Folder[] {
  const parse = (folder: FolderReply, name: string, parentId: ItemId): Folder[] => [
    new FolderRecord(folder.id, name, parentId),
    ...subFolders(folder).flatMap(([subName, subFolder]) => parse(subFolder, subName, folder.id)),
  ];
  return root ? parse(root, '', root.id) : [];
}

const subFolders = ({ folders }: FolderReply): [name: string, folder: FolderReply][] =>
  isList(folders)
    ? recordsOf(folders).map((folder) => [nameOf(folder.name), folder])
    : Object.entries(folders ?? {}).filter(([, folder]) => recordsOf([folder]).length > 0);

const isList = (folders: FolderReply['folders']): folders is readonly FolderReply[] => Array.isArray(folders);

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
