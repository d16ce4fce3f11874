import { MenuButton } from '../../header/MenuButton';
import { Toolbar, type ToolbarProps } from '../../header/Toolbar';
import { DismissAllButton } from './DismissAllButton';

export const SystemAlertsToolbar = (others: ToolbarProps) => (
  <Toolbar
    left={[<MenuButton key="menu" />]}
    title={KZ._('System Alerts')}
    right={[<DismissAllButton key="dismiss-all" />]}
    {...others}
  />
);
