import type { ReactNode } from 'react';
import { IconButton } from '../common/buttons/IconButton';
import { classNames } from '../libs/classNames';
import { ToolbarIcon } from './ToolbarIcon';
import styles from './ToolbarItem.module.css';

export type ToolbarItemProps = {
  /** One of the values of `Icons`. */
  icon: string;
  /** Already translated. */
  title: string;
  /** Switched on, and lit. */
  active?: boolean;
  /** Something waits there. */
  badged?: boolean;
  disabled?: boolean;
  /** A row with the title in place of the icon: how the item looks in the menu "More Items". */
  displayTitle?: boolean;
  onTap?: () => void;
  className?: string;
  /** A pop-up that belongs to the item. */
  children?: ReactNode;
};

/** An icon that can be tapped, with its name. */
export const ToolbarItem = ({
  icon,
  title,
  active,
  badged,
  disabled,
  onTap,
  className,
  children,
}: ToolbarItemProps) => (
  <div className={classNames(styles.item, className)} data-active={active || undefined}>
    <IconButton
      label={title}
      disabled={disabled}
      disableAction={active}
      displayBadge={badged}
      onTap={() => onTap?.()}
    >
      <ToolbarIcon icon={icon} disabled={disabled} />
    </IconButton>
    {children}
  </div>
);
