import { Icons } from '../icons/Icons';
import { ListIconPrimary } from './ListIcon';
import { ParentListItem } from './ParentListItem';
import { RowSummary } from './RowSummary';

type FolderListItemProps = {
  /** The key of the folder's record. */
  id: string;
  listId: string;
  name: string;
  /** What lies in it. */
  summary: string;
  isExpanded: boolean;
};

/** A folder in a list. */
export const FolderListItem = ({ name, summary, isExpanded, ...row }: FolderListItemProps) => (
  <ParentListItem
    {...row}
    left={<ListIconPrimary icon={isExpanded ? Icons.folderOpen : Icons.folder} />}
    lines={[name, <RowSummary key="summary">{summary}</RowSummary>]}
  />
);
