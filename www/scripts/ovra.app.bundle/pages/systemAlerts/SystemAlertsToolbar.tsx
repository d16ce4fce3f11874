import { MenuButton } from '../../header/MenuButton';
import { Toolbar } from '../../header/Toolbar';
import type { SystemAlert } from '../../libs/SystemAlerts';
import { DismissAllButton } from './DismissAllButton';

/** @param props.alerts those that the page shows */
export const SystemAlertsToolbar = ({ alerts }: { alerts: readonly SystemAlert[] }) => (
  <Toolbar
    left={[<MenuButton key="menu" />]}
    title={KZ._('System Alerts')}
    right={[<DismissAllButton key="dismiss-all" alerts={alerts} />]}
  />
);
