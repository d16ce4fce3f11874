import { steadyNow } from '@brinmoor/chain';
import { uniqBy } from 'es-toolkit';
import * as KZWEB2 from '../../../api-v2';
import AnalyticActions from '../../actions/AnalyticActions';
import ApplicationActions from '../../actions/ApplicationActions';
import CameraActions from '../../actions/CameraActions';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import PushNotificationsActions from '../../actions/PushNotificationsActions';
import { noteOutsideActivity } from '../../host/deviceActivity';
import { appFlux } from '../../libs/appFlux';
import { playSystemSound } from '../../libs/audio/SystemSound';
import { isUntouched } from '../../libs/device/isUntouched';
import { followStores } from '../../libs/followStores';
import { PageTypes } from '../../libs/PageTypes';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import APIFetchStore from '../../stores/APIFetchStore';
import ApplicationStore from '../../stores/ApplicationStore';
import { getConnectedServers } from '../../stores/aggregators/Server';
import ClockStore from '../../stores/ClockStore';
import { getLinkSideKey } from '../../stores/eventMonitoring/linkSides';
import StartupStore from '../../stores/StartupStore';
import type { MessageDialogData } from '../../types/MessageDialog';
import { PTZControlDirections } from '../../types/PtzTypes';
import { getServerKey } from '../../types/StoreUtils';
import { clearTheWay } from '../../utils/clearTheWay';
import { leadsOn } from '../startup/StartPage';
import { type FoundEvent, findEvent } from './findEvent';
import { findLink } from './findLink';
import { createEventCard, showAwaited } from './notificationCards';
import type { Notification } from './readNotification';

/** Milliseconds for which the recorders may take to list what is to be opened, once they can be asked. */
const PATIENCE = 30_000;

/**
 * Milliseconds for which one that can have sent the notification may stay silent. Then the user says which web service it was, or the
 * likeliest event is opened.
 */
const PATIENCE_WITH_SILENT = 5000;

/** Milliseconds that a pause may last before the user has turned to something else, and an event would come as a surprise. */
const LONGEST_PAUSE = 180_000;

/** Milliseconds after which an event on the live page would pass for what happens there now. Clocks may differ by some minutes. */
const NEWS_TIME = 600_000;

/** The id of the notice that an event could not be opened. */
const FAILURE = 'unopenedEvent';

let latest = new AbortController();

/** Asks which web service has sent the latest one. */
let question: MessageDialogData | undefined;

/**
 * Opens the event of which a notification tells, which the user has asked for. That may have started the application, or
 * woken it up: it waits until the event can be shown, unless the user goes elsewhere. Only the latest one waits. After a long
 * pause the event is only offered, and so is one of long ago.
 *
 * @param service the web service that has sent it, once the user has said so
 * @param isDated whether the user has read when it was
 */
export function openNotification(
  notification: Notification,
  { service, isDated = false }: { service?: KZWEB2.Service; isDated?: boolean } = {},
): void {
  noteOutsideActivity();
  ApplicationActions.deleteSnackbar(FAILURE); // it would be read as being about this event
  if (question && ApplicationStore.getMessageDialogData() === question)
    ApplicationActions.hideMessageDialog();
  latest.abort();
  const opening = new AbortController();
  latest = opening;
  const { signal } = opening;
  const end = () => opening.abort();

  PushNotificationsActions.awaitEvent.defer(notification.kind);
  const hasUserLeft = watchPage();
  const wish = { since: steadyNow(), service };
  /** Since when the recorders can be asked, by `steadyNow`. */
  let askedSince: number | undefined;
  /** Since when the application is aside, by the same clock. */
  let pausedSince: number | undefined;
  let timer: number | undefined;

  const look = () => {
    clearTimeout(timer);
    if (signal.aborted) return;
    if (ApplicationStore.isAppPaused()) {
      hasUserLeft(); // the pause itself leaves some pages
      askedSince = undefined;
      pausedSince ??= steadyNow();
      return;
    }
    if (pausedSince !== undefined && steadyNow() - pausedSince > LONGEST_PAUSE) {
      end();
      return offer(notification, (known) => openNotification(known, { service, isDated: true }));
    }
    pausedSince = undefined;
    if (hasUserLeft()) return end();
    if (!StartupStore.isComplete()) return;
    const found = findEvent(notification, wish);
    const senders = 'services' in found ? found.services : [];
    const isHeld =
      senders.length === 0 && (APIFetchStore.isRefreshing() || getConnectedServers().length === 0);
    askedSince = isHeld ? undefined : (askedSince ?? steadyNow());
    const isUnclear = senders.length > 0 || (found.kind === 'link' && found.awaits === 'recorder');
    const patience = isUnclear ? PATIENCE_WITH_SILENT : PATIENCE;
    const rest = (askedSince ?? steadyNow()) + patience - steadyNow();
    // Where only what it shows is out of reach, the live page tells so, and brings it as soon as it can.
    if ('event' in found && (isReady(found) || rest <= 0)) {
      end();
      const open = () => show(found, notification.time);
      if (isDated || !isLongAgo(notification)) open();
      else offer(notification, open);
    } else if (found.kind === 'several' || (senders.length > 0 && rest <= 0)) {
      if (ApplicationStore.getMessageDialogData()) return; // the user is answering something else
      end();
      question = askForSender(senders, (chosen) =>
        openNotification(notification, { service: chosen, isDated }),
      );
    } else if (found.kind === 'unknown' || rest <= 0) {
      end();
      ApplicationActions.setSnackbar({ id: FAILURE, message: KZ._('This event could not be opened.') });
    } else {
      timer = window.setTimeout(look, rest);
    }
  };
  const stopFollowing = followStores(look);
  const hideAwaited = showAwaited(notification, end);

  // Whoever steers a camera has turned to something else, too.
  const stopListening = [
    appFlux.listenTo(
      CameraActions.ptzMove,
      ({ direction }) => direction !== PTZControlDirections.none && end(),
    ),
    appFlux.listenTo(CameraActions.recallPtzPreset, end),
  ];

  const cleanUp = () => {
    stopFollowing();
    hideAwaited();
    for (const stop of stopListening) stop();
    PushNotificationsActions.awaitEvent.defer('none'); // a dispatch may have led here
    clearTimeout(timer);
  };
  if (signal.aborted) cleanUp();
  else signal.addEventListener('abort', cleanUp, { once: true });
}

/** They have asked for this very event, and so its card stays until they answer, whatever else comes of the same kind. */
function offer(notification: Notification, onOpen: (known: Notification) => void): void {
  const card = createEventCard(notification, true, onOpen);
  const id = `${card.id}/${notification.time.getTime()}`;
  ApplicationActions.setInAppNotification({ ...card, id, givesWay: 'always' });
}

/** The page of a rule's event says itself when that was. */
export function isLongAgo(notification: Notification): boolean {
  if (notification.kind !== 'link') return false;
  const source = findLink(notification).link?.source;
  const now = ClockStore.getNow(source ? getLinkSideKey(source) : undefined).getTime();
  // A notification that tells no time has that of this device, whose clock may be behind the recorder's.
  return Math.min(now, Date.now()) - notification.time.getTime() > NEWS_TIME;
}

/** Has the user say which web service has sent a notification. */
function askForSender(
  services: readonly KZWEB2.Service[],
  onChoose: (service: KZWEB2.Service) => void,
): MessageDialogData {
  const isAmbiguous = uniqBy(services, ({ name }) => name).length < services.length;
  const message = {
    message: KZ._('Which web service has sent this notification?'),
    choices: services.map((service) => ({
      text: isAmbiguous ? `${service.name} (${service.hostUrl})` : service.name,
      onChoose: () => onChoose(service),
    })),
    outlivesPage: true, // a start may lead on to another one, and others may send a view
  };
  ApplicationActions.showMessageDialog(message);
  return message;
}

/**
 * Tells whether the user has gone elsewhere since the last look. A start also changes the page, as does whatever others send, and
 * on the live page they look for the event.
 */
function watchPage(): () => boolean {
  const look = () => ({
    page: ApplicationStore.getCurrentPageInfo().pageId,
    isStarted: StartupStore.isComplete(),
  });
  let last = look();
  return () => {
    const before = last;
    last = look();
    const mayLeadOn = !before.isStarted || isUntouched();
    const isExpected =
      last.page === PageTypes.live ||
      last.page === PageTypes.videoPush ||
      (mayLeadOn && leadsOn(before.page, last.page));
    return last.page !== before.page && !isExpected;
  };
}

type ListedEvent = Extract<FoundEvent, { event: unknown }>;

const isReady = (found: ListedEvent): boolean =>
  !(found.kind === 'link' && found.awaits !== 'nothing') &&
  !listOwners(found).some(APIFetchStore.isRefreshing);

/** The keys of the recorders on which an event begins and ends. All others may take as long as they like. */
function listOwners({ kind, event }: ListedEvent): readonly string[] {
  if (kind === 'rule') return event.rule.server ? [getServerKey(event.rule.server)] : [];
  const { source, target } = event.eventLink ?? {};
  return [source, target].flatMap((side) => (side && getLinkSideKey(side)) ?? []);
}

function show(found: ListedEvent, time: Date): void {
  if (found.kind === 'rule') {
    AnalyticActions.setActiveEvent(found.event);
    ApplicationActions.changePage(PageTypes.analyticRuleEvent);
  } else {
    ApplicationActions.changePage(PageTypes.live);
    clearTheWay(PanelGroupTypes.live); // they have finished with what they were looking at
    EventMonitoringActions.openEvent({ event: found.event, time });
    const { type, value } = found.event.eventLink?.target ?? {};
    if (type === KZWEB2.EventMonitorLinkTargetTypes.Sound) playSystemSound(`${value}`);
  }
  if (ApplicationStore.getNavigationDrawerState()) ApplicationActions.showNavigationDrawer(false);
}
