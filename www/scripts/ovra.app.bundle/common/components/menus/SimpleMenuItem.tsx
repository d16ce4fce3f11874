import type { ReactNode } from 'react';

export type SimpleMenuItemProps = {
  onTap?: () => void;
  showHover?: boolean;
  className?: string;
  children?: ReactNode;
};

/** A row of a pop-up menu. It closes nothing: that is for the owner of the menu. */
export const SimpleMenuItem = ({ onTap, className, children }: SimpleMenuItemProps) => (
  <button type="button" role="menuitem" className={className} onClick={() => onTap?.()}>
    {children}
  </button>
);
