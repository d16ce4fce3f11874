import { type ReactNode, useLayoutEffect, useState } from 'react';
import { classNames } from '../../../libs/classNames';
import styles from './DropdownMenu.module.css';
import { Menu } from './Menu';
import { Tether } from './Tether';

type DropdownMenuProps = {
  /** What opens the menu, or what draws it for a closed and an open menu: a `Button` without `onTap`. */
  button: ReactNode | ((isOpen: boolean) => ReactNode);
  /** The rows of the menu. */
  children: ReactNode;
  /** Closes an open menu, too. */
  disabled?: boolean;
  /** Names what the rows are about. When that changes, an open menu closes: nobody has read the new rows. */
  subject?: string;
  /** Stands at the top of the open menu. */
  title?: ReactNode;
  className?: string;
};

/** A button with a menu below it. */
export function DropdownMenu({
  button,
  children,
  disabled = false,
  subject,
  title,
  className,
}: DropdownMenuProps) {
  const [active, setActive] = useState(false);
  const [lastSubject, setLastSubject] = useState(subject);
  if (subject !== lastSubject) setLastSubject(subject);
  if (active && (disabled || subject !== lastSubject)) setActive(false);
  const [trigger, setTrigger] = useState<HTMLElement | null>(null);

  // The button is drawn by the owner, who needn't know what a screen reader wants to hear of the menu.
  useLayoutEffect(() => {
    const control = trigger?.querySelector('button');
    control?.setAttribute('aria-haspopup', 'menu');
    control?.setAttribute('aria-expanded', String(active));
    control?.setAttribute('aria-disabled', String(disabled));
  });

  return (
    // biome-ignore lint/a11y: the button inside is what is operated
    <span
      ref={setTrigger}
      className={classNames(styles.dropdown, className)}
      data-disabled={disabled || undefined}
      onClick={(event) => {
        if (disabled) return;
        event.stopPropagation();
        setActive(!active);
      }}
    >
      {typeof button === 'function' ? button(active) : button}
      {active && trigger && (
        <Tether target={trigger} placement="bottom-end">
          <Menu title={title} onRequestClose={() => setActive(false)}>
            {children}
          </Menu>
        </Tether>
      )}
    </span>
  );
}
