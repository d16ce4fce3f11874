import { Page } from '../../common/components/page/Page';
import { MenuButton } from '../../header/MenuButton';
import { Toolbar } from '../../header/Toolbar';

/** The doors of every recorder. */
export const DoorsPage = () => (
  <Page pageName="doors-page" header={<Toolbar left={[<MenuButton key="menu" />]} title={KZ._('Doors')} />}>
    {null}
  </Page>
);
