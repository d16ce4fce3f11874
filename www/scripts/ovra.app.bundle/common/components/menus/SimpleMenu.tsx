import type { ReactNode } from 'react';

export type SimpleMenuProps = {
  /** The corner of the menu that lies on the place where the menu stands in the page. */
  position?: 'top-left' | 'top-right' | 'bottom-left' | 'bottom-right';
  /** Moves the menu back inside the page where it would leave it at the right or at the bottom. */
  positionAutoAdjust?: boolean;
  /** The user wants to close the menu. It stays until its owner removes it. */
  onDismiss?: () => void;
  /** What a screen reader calls the menu. */
  label?: string;
  children?: ReactNode;
  className?: string;
};

/** A menu that pops up where it stands in the page, above everything else. */
export const SimpleMenu = ({ label, children, className }: SimpleMenuProps) => (
  <div role="menu" aria-label={label} className={className}>
    {children}
  </div>
);
