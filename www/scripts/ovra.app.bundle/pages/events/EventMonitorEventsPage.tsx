import { Page } from '../../common/components/page/Page';
import { EventMonitorEventsList } from './EventMonitorEventsList';
import { EventMonitorEventsToolbar } from './EventMonitorEventsToolbar';

const LIST_ID = 'event-monitor-events';

/** What the active profile has received, with what the user can do about it. */
export const EventMonitorEventsPage = () => (
  <Page pageName="event-monitoring-events-page" header={<EventMonitorEventsToolbar id={LIST_ID} />}>
    <EventMonitorEventsList id={LIST_ID} />
  </Page>
);
