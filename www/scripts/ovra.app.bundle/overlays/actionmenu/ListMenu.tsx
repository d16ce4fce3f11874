import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { TextButton } from '../../common/buttons/TextButton';
import { Dialog } from '../../common/components/Dialog';
import { DialogLine } from '../../common/components/DialogLine';
import styles from './ListMenu.module.css';
import { useSteadyItems } from './useSteadyItems';

type ListMenuProps = { children?: ReactNode; onDismiss?: () => void };

/** All actions of a panel group as the lines of a dialog. */
export const ListMenu = ({ children, onDismiss }: ListMenuProps) => (
  <Dialog
    title={KZ._('Actions')}
    buttons={() => <TextButton onTap={onDismiss}>{KZ._('Dismiss')}</TextButton>}
    onRequestClose={onDismiss}
  >
    <ListMenuItems>{children}</ListMenuItems>
  </Dialog>
);

function ListMenuItems({ children }: Pick<ListMenuProps, 'children'>) {
  const items = useSteadyItems(children);
  const list = useRef<HTMLDivElement>(null);
  const firstHeight = useRef<number>(undefined);
  // The dialog stands in the middle of the window. When a line is added, it grows downwards as far as there is room.
  useLayoutEffect(() => {
    const dialog = list.current?.closest<HTMLElement>('[role="dialog"]');
    if (!dialog?.parentElement) return;
    const { offsetHeight: height } = dialog;
    firstHeight.current ??= height;
    const room = dialog.parentElement.clientHeight - height;
    dialog.style.marginBottom = `${-Math.min(height - firstHeight.current, room)}px`;
  });
  return <div ref={list}>{items.length > 0 ? items : <ListMenuErrorItem />}</div>;
}

const ListMenuErrorItem = () => (
  <DialogLine className={styles.item}>
    <span className={styles.texts}>
      <span className={styles.title}>{KZ._('No Available Actions')}</span>
      <span>{KZ._('There are no actions currently available.')}</span>
    </span>
  </DialogLine>
);
