/*
 * Passes its content to a Dialog with a fixed title and one OK button. That button and the
 * dialog's own wish to close both call onDismiss, and the owner then has to remove it.
 */
import type { ReactNode } from 'react';
import { TextButton } from '../buttons/TextButton';
import { Dialog } from './Dialog';

type AlertDialogProps = { children?: ReactNode; className?: string; onDismiss?: () => void };

/** Tells the user something that only has to be read. */
export const AlertDialog = ({ children, className, onDismiss }: AlertDialogProps) => (
  <Dialog
    title={KZ._('Alert')}
    className={className}
    buttons={() => <TextButton onTap={() => onDismiss?.()}>{KZ._('OK')}</TextButton>}
    onRequestClose={onDismiss}
  >
    {children}
  </Dialog>
);
