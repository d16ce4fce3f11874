import { Children, type ReactNode } from 'react';
import { TextButton } from '../../common/buttons/TextButton';
import { Dialog } from '../../common/components/Dialog';
import { DialogLine } from '../../common/components/DialogLine';
import styles from './ListMenu.module.css';

type ListMenuProps = { children?: ReactNode; onDismiss?: () => void };

/** All actions of a panel group as the lines of a dialog. */
export const ListMenu = ({ children, onDismiss }: ListMenuProps) => (
  <Dialog
    title={KZ._('Actions')}
    buttons={() => <TextButton onTap={onDismiss}>{KZ._('Dismiss')}</TextButton>}
    onRequestClose={onDismiss}
  >
    {Children.count(children) > 0 ? children : <ListMenuErrorItem />}
  </Dialog>
);

const ListMenuErrorItem = () => (
  <DialogLine className={styles.item}>
    <span className={styles.texts}>
      <span className={styles.title}>{KZ._('No Available Actions')}</span>
      <span>{KZ._('There are no actions currently available.')}</span>
    </span>
  </DialogLine>
);
