import { type ReactNode, useState } from 'react';
import type * as KZWEB2 from '../../../api-v2';
import { Icons } from '../../common/icons/Icons';
import { ListItem } from '../../common/list/ListItem';
import { RowButton } from '../../common/list/RowButton';
import { RowSummary } from '../../common/list/RowSummary';
import { ViewThumbnail } from '../../common/thumbnail/ViewThumbnail';
import { ViewDetailsDialog } from './ViewDetailsDialog';
import styles from './ViewListItem.module.css';

type ViewListItemProps = {
  view: KZWEB2.View;
  /** Its name, its kind and what it holds. */
  lines: readonly [string, string, string];
  /** Stands before the button that tells what the view shows. */
  buttons?: ReactNode;
  onTap: () => void;
};

/** What the rows of all views have in common. */
export function ViewListItem({ view, lines: [name, kind, summary], buttons, onTap }: ViewListItemProps) {
  const [isDialogOpen, setIsDialogOpen] = useState(false);
  return (
    <>
      <ListItem
        left={<ViewThumbnail view={view} className={styles.thumbnail} />}
        lines={[name, kind, <RowSummary key="summary">{summary}</RowSummary>]}
        right={
          <>
            {buttons}
            <RowButton icon={Icons.info} label={KZ._('Info')} onTap={() => setIsDialogOpen(true)} />
          </>
        }
        onTap={onTap}
      />
      <ViewDetailsDialog display={isDialogOpen} view={view} onDismiss={() => setIsDialogOpen(false)} />
    </>
  );
}
