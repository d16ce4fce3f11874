import { Page } from '../../common/components/page/Page';
import { MenuButton } from '../../header/MenuButton';
import { Toolbar } from '../../header/Toolbar';

export const EventMonitorProfilesPage = () => (
  <Page
    pageName="event-monitoring-profiles-page"
    header={<Toolbar left={[<MenuButton key="menu" />]} title={KZ._('Profiles')} />}
  >
    {null}
  </Page>
);
