/*
 * Draws a toolbar item that dismisses the alerts handed to it, and is disabled when there are
 * none.
 */
import SystemAlertsActions from '../../actions/SystemAlertsActions';
import { Icons } from '../../common/icons/Icons';
import type { OwnedItemProps } from '../../header/OwnedItemProps';
import { ToolbarItem } from '../../header/ToolbarItem';
import type { SystemAlert } from '../../libs/SystemAlerts';

type DismissAllButtonProps = OwnedItemProps & { alerts: readonly SystemAlert[] };

/** Dismisses the alerts that the page shows. */
export const DismissAllButton = ({ alerts, onTap, ...others }: DismissAllButtonProps) => (
  <ToolbarItem
    {...others}
    icon={Icons.clearAll}
    title={KZ._('Dismiss All')}
    disabled={alerts.length === 0}
    onTap={() => {
      // The owner's onTap is taken out of the other props and called here, after the dismissal;
      // passed on with them, it would be replaced by this handler.
      SystemAlertsActions.dismissAll(alerts);
      onTap?.();
    }}
  />
);
