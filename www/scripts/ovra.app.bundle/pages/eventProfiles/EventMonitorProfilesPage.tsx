import { Page } from '../../common/components/page/Page';
import { EventMonitorProfilesList } from './EventMonitorProfilesList';
import { EventMonitorProfilesToolbar } from './EventMonitorProfilesToolbar';

const LIST_ID = 'event-monitor-profiles-list';

/** The event-monitoring profiles of all recorders, of which one can run on the live page. */
export const EventMonitorProfilesPage = () => (
  <Page pageName="event-monitoring-profiles-page" header={<EventMonitorProfilesToolbar id={LIST_ID} />}>
    <EventMonitorProfilesList id={LIST_ID} />
  </Page>
);
