import { TextButton } from '../../common/buttons/TextButton';
import { Dialog } from '../../common/components/Dialog';
import { useStores } from '../../libs/useStores';
import { AssociationDialogItem } from './AssociationDialogItem';
import { type BarItem, describeItem } from './barItems';

type AssociationDialogProps = { item: BarItem; onDismiss: () => void };

/** The details of one item. It stays after a tap on the item's row, and shows what comes of it. */
export const AssociationDialog = ({ item, onDismiss }: AssociationDialogProps) => (
  <Dialog
    title={useStores(() => describeItem(item).name.trim()) || KZ._('Association Item Details')}
    buttons={() => <TextButton onTap={onDismiss}>{KZ._('Close')}</TextButton>}
    onRequestClose={onDismiss}
  >
    <AssociationDialogItem item={item} />
  </Dialog>
);
