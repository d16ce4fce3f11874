import { partition } from 'es-toolkit';
import { ListItems, type ListOption } from '../../libs/ListTypes';
import { type ListSortType, ListSortTypes, sortItems } from '../../libs/SortUtils';
import { getSourceNameForLink } from '../../stores/aggregators/EventMonitorUtils';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import type { ReceivedEvent } from '../../types/Occurrence';

const UNREAD = 'unread';

/** The entries of the selection menu. */
export const FILTER_GROUPS: readonly ListOption[] = [
  ListItems.all,
  { key: UNREAD, display: KZ.N_('Unread') },
];

/** The events of a list for what the user has chosen there, the oldest first unless they are sorted. */
export function getEvents(selection: string, sort: ListSortType): readonly ReceivedEvent[] {
  const received = EventMonitoringStore.getReceivedEvents();
  const events = selection === UNREAD ? received.filter(({ acknowledged }) => !acknowledged) : received;
  return sort === ListSortTypes.normal ? events : sortEvents(events, sort);
}

/** By the kind of what has raised them, by its name, and by time. Those without a name come last, whichever way. */
function sortEvents(events: readonly ReceivedEvent[], sort: ListSortType): readonly ReceivedEvent[] {
  const described = events.map((received) => {
    const { eventLink, sourceId } = received.event;
    const source = eventLink?.source ?? null;
    return {
      received,
      type: source?.type,
      name: getSourceNameForLink(source, sourceId),
      time: received.time,
    };
  });
  return partition(described, ({ name }) => Boolean(name))
    .flatMap((group) => sortItems(group, ['type', 'name', 'time'], sort))
    .map(({ received }) => received);
}
