import { MenuButton } from '../../header/MenuButton';
import { Toolbar, type ToolbarProps } from '../../header/Toolbar';

export const ConfigurationToolbar = (others: Partial<ToolbarProps>) => (
  <Toolbar left={[<MenuButton key="menu" />]} title={KZ._('Configuration')} {...others} />
);
