/*
 * Draws a folder's row with a count of its direct content, and answers whether a filter text
 * matches it. Both use the same summary, so a folder can be found by its count as well as by its
 * name.
 */
import * as KZWEB2 from '../../../api-v2';
import { describeCounts } from '../../common/list/describeCounts';
import { FolderListItem } from '../../common/list/FolderListItem';
import { matchesText } from '../../common/list/listState';
import type { ListedTour } from './tourSelections';

type ToursListItemFolderProps = {
  folder: KZWEB2.TourFolder;
  /** What lies directly in it. */
  items: readonly ListedTour['item'][];
  /** The key of the folder's record. */
  id: string;
  listId: string;
  isExpanded: boolean;
};

/** A folder of tours. */
export const ToursListItemFolder = ({ folder, items, ...row }: ToursListItemFolderProps) => (
  <FolderListItem {...row} name={folder.name} summary={ToursListItemFolder.summaryText(items)} />
);

// Whatever isn't a folder counts as a tour: three items with one folder among them give 1 folder
// and 2 tours. When both counts are zero, "No items" takes the place of the empty description.
ToursListItemFolder.summaryText = (items: ToursListItemFolderProps['items']): string => {
  const folders = items.filter((item) => item instanceof KZWEB2.TourFolder).length;
  return (
    describeCounts(
      { count: folders, one: KZ._('{0} folder'), many: KZ._('{0} folders') },
      { count: items.length - folders, one: KZ._('{0} tour'), many: KZ._('{0} tours') },
    ) || KZ._('No items')
  );
};

ToursListItemFolder.containsText = (
  { folder, items }: Pick<ToursListItemFolderProps, 'folder' | 'items'>,
  text: string,
): boolean => matchesText([folder.name, ToursListItemFolder.summaryText(items)], text);
