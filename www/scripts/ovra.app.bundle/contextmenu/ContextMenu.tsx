import type { ReactNode } from 'react';
import { Dialog } from '../common/components/Dialog';
import styles from './ContextMenu.module.css';

type ContextMenuProps = {
  display?: boolean;
  title?: string;
  /** Stands above the rows. */
  status?: ReactNode;
  /** The user wants to close the menu. It stays until its owner stops displaying it. */
  onDismiss?: () => void;
  /** The rows, which decide by themselves whether there is anything for them to do. */
  children?: ReactNode;
};

/** What can be done with the panel that was held. */
export const ContextMenu = ({ display = false, title, status, onDismiss, children }: ContextMenuProps) =>
  display && (
    <Dialog title={title} className={styles.menu} onRequestClose={onDismiss}>
      {status && <p className={styles.status}>{status}</p>}
      {children}
    </Dialog>
  );
