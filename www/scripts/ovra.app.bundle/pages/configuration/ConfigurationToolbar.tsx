/*
 * Gives the configuration page its toolbar, with a menu button that props may replace.
 */
import { MenuButton } from '../../header/MenuButton';
import { Toolbar, type ToolbarProps } from '../../header/Toolbar';

export const ConfigurationToolbar = (props: ToolbarProps) => (
  <Toolbar left={[<MenuButton key="menu" />]} title={KZ._('Configuration')} {...props} />
);
