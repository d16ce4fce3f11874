import SystemAlertsActions from '../../actions/SystemAlertsActions';
import { Icons } from '../../common/icons/Icons';
import type { OwnedItemProps } from '../../header/OwnedItemProps';
import { ToolbarItem } from '../../header/ToolbarItem';
import { useStores } from '../../libs/useStores';
import SystemAlertsStore from '../../stores/SystemAlertsStore';

/** Dismisses every alert, also of the kinds that the user has left out. */
export function DismissAllButton({
  disabled = false,
  onTap,
  ...others
}: OwnedItemProps & { disabled?: boolean }) {
  const hasAlerts = useStores(SystemAlertsStore.hasAlerts);
  const dismissAll = () => {
    SystemAlertsActions.dismissAll();
    onTap?.();
  };
  return (
    <ToolbarItem
      {...others}
      icon={Icons.clearAll}
      title={KZ._('Dismiss All')}
      disabled={disabled || !hasAlerts}
      onTap={dismissAll}
    />
  );
}
