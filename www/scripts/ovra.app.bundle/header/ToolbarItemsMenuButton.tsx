import { type ReactNode, useState } from 'react';
import { Icons } from '../common/icons/Icons';
import { late } from '../common/late';
import type { OwnedItemProps } from './OwnedItemProps';
import { ToolbarItem } from './ToolbarItem';

const ToolbarItemsMenu = late(async () => (await import('./ToolbarItemsMenu')).ToolbarItemsMenu);

export const preloadItemsMenu = (): void => void ToolbarItemsMenu.preload();

type ToolbarItemsMenuButtonProps = OwnedItemProps & {
  /** The tool bar items that the menu offers. */
  children?: ReactNode;
};

/** Opens and closes the menu of the tool bar items that have no room in the bar. */
export function ToolbarItemsMenuButton({ children, onTap, ...others }: ToolbarItemsMenuButtonProps) {
  const [isShown, setIsShown] = useState(false);
  const toggle = () => {
    setIsShown(!isShown);
    onTap?.();
  };
  return (
    <ToolbarItem
      {...others}
      icon={Icons.moreOptionsVert}
      title={KZ._('More Items')}
      aria-haspopup="menu"
      aria-expanded={isShown}
      onTap={toggle}
    >
      {isShown && <ToolbarItemsMenu items={children} onDismiss={() => setIsShown(false)} />}
    </ToolbarItem>
  );
}
