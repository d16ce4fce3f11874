import type { MouseEvent, ReactNode } from 'react';

export type MenuItemProps = {
  onTap?: (event: MouseEvent) => void;
  showHover?: boolean;
  className?: string;
  children?: ReactNode;
};

/** A row of a menu that is tied to the element which opens it. */
export const MenuItem = ({ onTap, className, children }: MenuItemProps) => (
  <button type="button" role="menuitem" className={className} onClick={onTap}>
    {children}
  </button>
);
