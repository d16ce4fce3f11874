import type { ItemId } from '../ItemId';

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
  isList(folders) ? folders.map((folder) => [folder.name ?? '', folder]) : Object.entries(folders ?? {});

const isList = (folders: FolderReply['folders']): folders is readonly FolderReply[] => Array.isArray(folders);
