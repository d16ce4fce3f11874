import { MenuButton } from '../../../header/MenuButton';
import { Toolbar } from '../../../header/Toolbar';

/** The tool bar of the live page, as long as nothing else is going on there. */
export const LiveToolbar = () => <Toolbar left={[<MenuButton key="menu" />]} title={KZ._('Live')} />;
