import { Page } from '../../common/components/page/Page';
import { MenuButton } from '../../header/MenuButton';
import { Toolbar } from '../../header/Toolbar';

/** What the application is, and who helps with it. */
export const AboutSettingsPage = () => (
  <Page pageName="about" header={<Toolbar left={[<MenuButton key="menu" />]} title={KZ._('About')} />}>
    {null}
  </Page>
);
