/*
 * Reads the received events by the selection, sort order and filter text that are kept under one
 * list id, then hands the same filtered array to the toolbar and to the list, so that both work on
 * exactly the same events.
 */
import { Page } from '../../common/components/page/Page';
import { useListState } from '../../common/list/listState';
import { useStores } from '../../libs/useStores';
import { EventCard } from './EventCard';
import { EventMonitorEventsList } from './EventMonitorEventsList';
import { EventMonitorEventsToolbar } from './EventMonitorEventsToolbar';
import { getEvents } from './eventSelections';

const LIST_ID = 'event-monitor-events';

/** What the active profile has received, with what the user can do about it. */
export function EventMonitorEventsPage() {
  const { filterText, sort, selection } = useListState(LIST_ID);
  const { events, total } = useStores(() => {
    const all = getEvents(selection, sort);
    const events = filterText ? all.filter((received) => EventCard.containsText(received, filterText)) : all;
    // Counted before the text filter: with 12 events selected and 3 of them matching, the list
    // gets 3 events and a total of 12.
    return { events, total: all.length };
  });

  return (
    <Page
      pageName="event-monitoring-events-page"
      header={<EventMonitorEventsToolbar id={LIST_ID} events={events} />}
    >
      <EventMonitorEventsList id={LIST_ID} events={events} total={total} />
    </Page>
  );
}
