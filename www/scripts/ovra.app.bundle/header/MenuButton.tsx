/*
 * Draws the menu button from the number of alerts; a tap opens the drawer first and then tells the
 * owner.
 */
import { memo } from 'react';
import ApplicationActions from '../actions/ApplicationActions';
import { Icons } from '../common/icons/Icons';
import { useTexts } from '../libs/useTexts';
import type { OwnedItemProps } from './OwnedItemProps';
import { ToolbarItem } from './ToolbarItem';
import { useAlertCount } from './useAlertCount';

/** Opens the navigation drawer, and tells when alerts wait there. */
export const MenuButton = memo(function MenuButton({ onTap, ...others }: OwnedItemProps) {
  // With `memo`, a drawing of the owner with the same props doesn't reach this component, so it
  // has to follow changes of the texts by itself.
  useTexts();
  const hasAlerts = useAlertCount() > 0;
  const openDrawer = () => {
    ApplicationActions.showNavigationDrawer(true);
    onTap?.();
  };
  return (
    <ToolbarItem
      {...others}
      icon={Icons.contextMenu}
      title={KZ._('Menu')}
      badged={hasAlerts}
      aria-description={hasAlerts ? KZ._('Alerts are waiting.') : undefined}
      onTap={openDrawer}
    />
  );
});
