/*
 * A tool bar item that keeps whether its menu is open. A tap opens the menu, which is mounted
 * inside the item only for that time, and the menu's own onDismiss closes it again.
 */
import { useState } from 'react';
import { Icons } from '../../../common/icons/Icons';
import type { OwnedItemProps } from '../../../header/OwnedItemProps';
import { ToolbarItem } from '../../../header/ToolbarItem';
import { MenuBarSelection } from '../lateTools';

/** Opens the menu of what is rarely done on the live page. */
export function MenuBar({ onTap, ...others }: OwnedItemProps) {
  const [showDialog, setShowDialog] = useState(false);
  // Sets the state rather than turning it over: a further tap leaves the menu open.
  const open = () => {
    setShowDialog(true);
    onTap?.();
  };
  return (
    <ToolbarItem
      {...others}
      icon={Icons.moreOptionsVert}
      title={KZ._('View More')}
      aria-haspopup="menu"
      aria-expanded={showDialog}
      onTap={open}
    >
      {showDialog && <MenuBarSelection onDismiss={() => setShowDialog(false)} />}
    </ToolbarItem>
  );
}
