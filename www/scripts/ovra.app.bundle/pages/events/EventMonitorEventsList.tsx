/*
 * Draws the received events as cards below a header that counts them and notes where some may be
 * missing. The events arrive already filtered; the list itself reads only the gap and the cut mark
 * from the store. Each event becomes a row with a key of its own.
 */
import { List } from '../../common/list/List';
import type { ListEntry } from '../../common/list/ListEntry';
import { ListHeader } from '../../common/list/ListHeader';
import { ListNote } from '../../common/list/ListNote';
import { dateTimeText, formatString } from '../../libs/UiUtils';
import { useStores } from '../../libs/useStores';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import type { ReceivedEvent } from '../../types/Occurrence';
import { EventCard } from './EventCard';
import { EventMonitorEventsErrorItem } from './EventMonitorEventsErrorItem';
import styles from './EventMonitorEventsList.module.css';
import { FILTER_GROUPS } from './eventSelections';
import { useFocusAmongCards } from './useFocusAmongCards';

type EventRow = ListEntry<ReceivedEvent>;

type EventMonitorEventsListProps = {
  id: string;
  events: readonly ReceivedEvent[];
  /** How many there are with those that the filter text hides. */
  total: number;
};

export function EventMonitorEventsList({ id, events, total }: EventMonitorEventsListProps) {
  const isCut = useStores(() => EventMonitoringStore.getState().isListCut);
  const gap = useStores(() => EventMonitoringStore.getState().gap);
  const focusHandlers = useFocusAmongCards(events);

  // The notes belong to the header, so they are seen even when there is no event to show.
  const header = (
    <ListHeader
      id={id}
      displayed={events.length}
      total={total}
      texts={{
        filteredContent: KZ._('Displaying {0} of {1} events.'),
        totalContent: KZ._('Displaying {0} events.'),
        totalContentSingle: KZ._('Displaying {0} event.'),
      }}
      selections={FILTER_GROUPS}
    >
      {gap && (
        <ListNote>
          {formatString(KZ._('Events between {0} and {1} may be missing.'), [
            dateTimeText(gap.from),
            dateTimeText(gap.until),
          ])}
        </ListNote>
      )}
      {isCut && (
        <ListNote>
          {KZ._('There were more unread events than this list can hold. Some are missing.')}
        </ListNote>
      )}
    </ListHeader>
  );
  return (
    <div {...focusHandlers}>
      <List
        id={id}
        className={styles.cards}
        header={header}
        items={events.map(toRow)}
        noItems={<EventMonitorEventsErrorItem />}
      />
    </div>
  );
}

const toRow = (received: ReceivedEvent): EventRow => ({
  key: keyOf(received.event),
  content: drawEvent,
  ...received,
});

/**
 * Names the four fields one by one, so that the key and content of the row don't reach the card as
 * props.
 */
const drawEvent: EventRow['content'] = ({ event, from, time, acknowledged }) => (
  <EventCard event={event} from={from} time={time} acknowledged={acknowledged} />
);

/**
 * Holds the events weakly: an entry can go once nothing else refers to its event, so the map
 * doesn't keep cleared events alive.
 */
const keys = new WeakMap<ReceivedEvent['event'], string>();
let keyCount = 0;

/** Two events may say the very same. Each has its key for as long as it lives. */
function keyOf(event: ReceivedEvent['event']): string {
  // The first event gets "event-1" and keeps it on every later draw. Another object with equal
  // contents gets "event-2". A changing key would make React build the card anew and lose its
  // focus.
  const key = keys.get(event) ?? `event-${++keyCount}`;
  keys.set(event, key);
  return key;
}
