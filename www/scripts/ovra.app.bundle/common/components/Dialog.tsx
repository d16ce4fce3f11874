import type { ReactNode } from 'react';
import { createPortal } from 'react-dom';

export type DialogProps = {
  title?: ReactNode;
  children?: ReactNode;
  /** Draws the row of buttons below the body. It is given everything that the dialog was given. */
  buttons?: (props: DialogProps) => ReactNode;
  isOpen?: boolean;
  /** The user wants to close the dialog. It stays until its owner removes it. */
  onRequestClose?: () => void;
  className?: string;
};

/** A box in front of the page. Its body scrolls where the window is too small for it. */
export function Dialog(props: DialogProps) {
  const { title, children, buttons, isOpen = true, className } = props;
  if (!isOpen) return null;
  return createPortal(
    <div role="dialog" aria-modal="true" aria-label="dialogArea" className={className}>
      {title}
      {children}
      {buttons?.(props)}
    </div>,
    document.body,
  );
}
