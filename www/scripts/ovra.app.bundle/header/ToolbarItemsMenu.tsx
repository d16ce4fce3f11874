import { Children, cloneElement, isValidElement, type ReactNode } from 'react';
import { SimpleMenu } from '../common/components/menus/SimpleMenu';
import { SimpleMenuItem } from '../common/components/menus/SimpleMenuItem';
import type { ToolbarItemProps } from './ToolbarItem';

type ToolbarItemsMenuProps = {
  /**
   * Tool bar items: whatever takes `displayTitle` and `onTap`. They are no children, since a late component draws those before
   * it is there.
   */
  items: ReactNode;
  onDismiss?: () => void;
};

/** The menu "More Items": every tool bar item as a row with its title. */
export const ToolbarItemsMenu = ({ items, onDismiss }: ToolbarItemsMenuProps) => (
  <SimpleMenu position="top-right" positionAutoAdjust label={KZ._('More Items')} onDismiss={onDismiss}>
    {Children.toArray(items)
      .filter(isValidElement<Partial<ToolbarItemProps>>)
      .map((item) => (
        <SimpleMenuItem key={item.key}>
          {cloneElement(item, {
            displayTitle: true,
            onTap: (...tap) => {
              onDismiss?.();
              item.props.onTap?.(...tap);
            },
          })}
        </SimpleMenuItem>
      ))}
  </SimpleMenu>
);
