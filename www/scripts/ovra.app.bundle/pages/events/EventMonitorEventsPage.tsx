import { Page } from '../../common/components/page/Page';
import { MenuButton } from '../../header/MenuButton';
import { Toolbar } from '../../header/Toolbar';

export const EventMonitorEventsPage = () => (
  <Page
    pageName="event-monitoring-events-page"
    header={<Toolbar left={[<MenuButton key="menu" />]} title={KZ._('Events')} />}
  >
    {null}
  </Page>
);
