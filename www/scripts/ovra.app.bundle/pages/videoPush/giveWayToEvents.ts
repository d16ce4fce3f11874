import { noop } from 'es-toolkit';
import ApplicationActions from '../../actions/ApplicationActions';
import { IdleTimer } from '../../inactivity/IdleTimer';
import { listenToActivity } from '../../inactivity/listenToActivity';
import { followStores } from '../../libs/followStores';
import { PageTypes } from '../../libs/PageTypes';
import { findTarget } from '../../stores/aggregators/eventLinks';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import { isUnread } from '../../stores/eventMonitoring/occurrences';
import type { EventPart } from '../../types/Occurrence';
import { mayShow } from '../../utils/eventMonitoring/eventContent';

/** Milliseconds for which what was sent stays in any case, and so does whatever the user has last done with it. */
const SHORTEST_STAY = 30_000;

/**
 * Goes to the live page as soon as an event is to be shown there, unless somebody uses this one. Nobody has opened it, so whoever
 * sits there takes its silence for a quiet night. The returned function ends that.
 */
export function giveWayToEvents(): () => void {
  let unfollow = noop;
  const timer = new IdleTimer(SHORTEST_STAY, {
    onIdle: () => {
      unfollow = followStores(() => {
        if (isAwaited('picture') || isAwaited('sound')) ApplicationActions.changePage(PageTypes.live);
      });
    },
    onActive: () => unfollow(),
  });
  const stopListening = listenToActivity(() => timer.noteActivity());
  return () => {
    stopListening();
    timer.stop();
    unfollow();
  };
}

/** Whether an event has its turn on the live page that can be shown there, and nobody has seen or heard it yet. */
function isAwaited(part: EventPart): boolean {
  const event = EventMonitoringStore.getActiveEvent(part);
  const occurrence = event && EventMonitoringStore.findOccurrence(event);
  if (!EventMonitoringStore.isPlaying() || !occurrence || !isUnread(occurrence)) return false;
  const target = findTarget(event);
  return target !== undefined && mayShow(target);
}
