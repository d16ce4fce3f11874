import ApplicationActions from '../../actions/ApplicationActions';
import { IdleTimer } from '../../inactivity/IdleTimer';
import { listenToActivity } from '../../inactivity/listenToActivity';
import { followStores } from '../../libs/followStores';
import { PageTypes } from '../../libs/PageTypes';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import { findTarget } from '../../stores/aggregators/eventLinks';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import { isUnread } from '../../stores/eventMonitoring/occurrences';
import PanelStore from '../../stores/PanelStore';
import type { EventPart } from '../../types/Occurrence';
import { mayShow } from '../../utils/eventMonitoring/eventContent';

/** Milliseconds for which what was sent stays in any case, and so does whatever the user has last done with it. */
const SHORTEST_STAY = 30_000;

/** Milliseconds without an event after which it comes back. Whoever walks about triggers one after the other. */
const LULL = 5000;

const PARTS: readonly EventPart[] = ['picture', 'sound'];

const { videoPush } = PanelGroupTypes;

/** There from when something that was sent is opened until somebody leaves it, also while events have the display. */
let handover: Handover | undefined;

/**
 * Goes to the live page as soon as an event is to be shown there, and comes back after it, unless somebody uses the display. Nobody
 * has opened this page, so whoever sits there takes its silence for a quiet night. The returned function is for when the page goes.
 */
export function giveWayToEvents(): () => void {
  handover ??= new Handover();
  return () => {
    if (!isComingBack()) handover?.end();
  };
}

/** Whether the page that goes only gives way, and will be back as it was. */
export const isComingBack = (): boolean => handover?.isUnattended === true;

/**
 * Who has the display: what was sent, or events. An event that comes after the way back needn't wait for the shortest stay: that is
 * for what nobody has seen yet.
 */
class Handover {
  /** There while nobody uses the display. */
  #unfollow: (() => void) | undefined;
  /** There while what was sent is about to come back. */
  #lull: number | undefined;
  readonly #timer = new IdleTimer(SHORTEST_STAY, {
    onIdle: () => {
      this.#unfollow = followStores(() => this.#follow());
    },
    onActive: () => {
      // Whoever touches the display during an event decides themselves what comes after it.
      if (getPage() === PageTypes.videoPush) this.#wait();
      else this.end();
    },
  });
  readonly #stopListening = listenToActivity(() => this.#timer.noteActivity());

  get isUnattended(): boolean {
    return this.#unfollow !== undefined;
  }

  end(): void {
    this.#wait();
    this.#timer.stop();
    this.#stopListening();
    handover = undefined;
  }

  #wait(): void {
    this.#unfollow?.();
    this.#unfollow = undefined;
    this.#endLull();
  }

  #follow(): void {
    const page = getPage();
    if (page === PageTypes.videoPush && PARTS.some(isAwaited)) ApplicationActions.changePage(PageTypes.live);
    if (page === PageTypes.live && !PARTS.some(isActive) && isAnythingLeft()) {
      this.#lull ??= window.setTimeout(() => ApplicationActions.changePage(PageTypes.videoPush), LULL);
    } else {
      this.#endLull();
    }
  }

  #endLull(): void {
    clearTimeout(this.#lull);
    this.#lull = undefined;
  }
}

const getPage = () => ApplicationStore.getCurrentPageInfo().pageId;

/** Whether an event has its turn on the live page that can be shown there, and nobody has seen or heard it yet. */
function isAwaited(part: EventPart): boolean {
  const event = EventMonitoringStore.getActiveEvent(part);
  const occurrence = event && EventMonitoringStore.findOccurrence(event);
  if (!EventMonitoringStore.isPlaying() || !occurrence || !isUnread(occurrence)) return false;
  const target = findTarget(event);
  return target !== undefined && mayShow(target);
}

/** Whether an event has its turn. What a profile shows by default has no end, so nothing waits for that. */
const isActive = (part: EventPart): boolean => EventMonitoringStore.getState().active[part].kind === 'event';

/** Whether there is still something to come back to: its recorders may have been given up meanwhile. */
const isAnythingLeft = (): boolean =>
  PanelStore.getAudioInput(videoPush) !== undefined ||
  [
    PanelStore.getCameras(videoPush),
    PanelStore.getAwaitedServerKeys(videoPush),
    PanelStore.getAwaitedSoundKeys(videoPush),
  ].some(({ length }) => length > 0);
