/*
 * Shows a folder with a count of its direct content, and lets a text be matched against the same
 * name and summary without rendering.
 */
import * as KZWEB2 from '../../../api-v2';
import { describeCounts } from '../../common/list/describeCounts';
import { FolderListItem } from '../../common/list/FolderListItem';
import { matchesText } from '../../common/list/listState';
import type { ListedView } from './viewSelections';

type FolderItemProps = {
  folder: KZWEB2.ViewFolder;
  /** What lies directly in it. */
  items: readonly ListedView['item'][];
  /** The key of the folder's record. */
  id: string;
  listId: string;
  isExpanded: boolean;
};

/** A folder of views. */
export const FolderItem = ({ folder, items, ...row }: FolderItemProps) => (
  <FolderListItem {...row} name={folder.name} summary={FolderItem.summaryText(items)} />
);

// What is not a folder counts as a view: five items with two folders give 2 folders and 3 views.
// Content of subfolders is not added.
FolderItem.summaryText = (items: FolderItemProps['items']): string => {
  const folders = items.filter((item) => item instanceof KZWEB2.ViewFolder).length;
  return (
    describeCounts(
      { count: folders, one: KZ._('{0} folder'), many: KZ._('{0} folders') },
      { count: items.length - folders, one: KZ._('{0} view'), many: KZ._('{0} views') },
    ) || KZ._('No items')
  );
};

// Needs only the folder and its items, so it can be asked before a row exists.
FolderItem.containsText = (
  { folder, items }: Pick<FolderItemProps, 'folder' | 'items'>,
  text: string,
): boolean => matchesText([folder.name, FolderItem.summaryText(items)], text);
