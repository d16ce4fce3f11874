import { type ReactNode, useState } from 'react';
import { Menu } from './Menu';

export type DropdownMenuProps = {
  /** What opens the menu, or what draws it for a closed and an open menu. */
  button: ReactNode | ((isOpen: boolean) => ReactNode);
  /** The rows of the menu. */
  children: ReactNode;
  disabled?: boolean;
  /** Stands at the top of the open menu. */
  title?: ReactNode;
  className?: string;
};

/** A button with a menu below it. */
export function DropdownMenu({ button, children, disabled = false, title, className }: DropdownMenuProps) {
  const [isOpen, setIsOpen] = useState(false);
  return (
    <span className={className}>
      <button type="button" aria-disabled={disabled} onClick={() => !disabled && setIsOpen(!isOpen)}>
        {typeof button === 'function' ? button(isOpen) : button}
      </button>
      {isOpen && (
        <Menu title={title} onRequestClose={() => setIsOpen(false)}>
          {children}
        </Menu>
      )}
    </span>
  );
}
