import type { ReactNode } from 'react';
import { Dialog } from './Dialog';

type AlertDialogProps = { children?: ReactNode; className?: string; onDismiss?: () => void };

/** Tells the user something that only has to be read. */
export function AlertDialog({ children, className, onDismiss }: AlertDialogProps) {
  const ok = () => (
    <button type="button" onClick={onDismiss}>
      {KZ._('OK')}
    </button>
  );
  return (
    <Dialog title={KZ._('Alert')} className={className} buttons={ok} onRequestClose={onDismiss}>
      {children}
    </Dialog>
  );
}
