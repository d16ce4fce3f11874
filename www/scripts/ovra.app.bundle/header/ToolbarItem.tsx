import { type AriaAttributes, type MouseEvent, memo, type ReactNode } from 'react';
import { IconButton } from '../common/buttons/IconButton';
import { Row } from '../common/components/Row';
import { classNames } from '../libs/classNames';
import { ToolbarIcon } from './ToolbarIcon';
import styles from './ToolbarItem.module.css';

export type ToolbarItemProps = AriaAttributes & {
  /** One of the values of `Icons`. */
  icon: string;
  /** Already translated. */
  title: string;
  /** Switched on, and lit. Only for items that are switched on and off. */
  active?: boolean;
  /** Something waits there. */
  badged?: boolean;
  disabled?: boolean;
  /** A row with the title in place of the icon: how the item looks in the menu "More Items". */
  displayTitle?: boolean;
  onTap?: (event: MouseEvent) => void;
  className?: string;
  /** A pop-up that belongs to the item. */
  children?: ReactNode;
};

/** An icon that can be tapped, with its name. */
export const ToolbarItem = memo(function ToolbarItem({
  icon,
  title,
  active,
  badged = false,
  disabled = false,
  displayTitle = false,
  onTap,
  className,
  children,
  ...aria
}: ToolbarItemProps) {
  if (displayTitle) {
    const onClick = (event: MouseEvent) => {
      event.stopPropagation();
      onTap?.(event);
    };
    return (
      <div
        className={classNames('app-header-toolbar-item-title', className)}
        data-active={active || undefined}
      >
        <Row {...aria} isButton role="menuitem" disabled={disabled} onClick={onClick}>
          {title}
        </Row>
        {children}
      </div>
    );
  }
  return (
    <div className={classNames(styles.item, className)} data-active={active || undefined}>
      <IconButton
        aria-pressed={active}
        {...aria}
        label={title}
        disabled={disabled}
        disableAction={active}
        displayBadge={badged}
        onTap={onTap}
      >
        <ToolbarIcon icon={icon} disabled={disabled} />
      </IconButton>
      {children}
    </div>
  );
});
