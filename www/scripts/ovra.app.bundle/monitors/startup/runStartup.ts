import { noop } from 'es-toolkit';
import type * as KZWEB2 from '../../../api-v2';
import { outdateCalls } from '../../actions/outdatedCalls';
import ServerActions from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
import StartupActions from '../../actions/StartupActions';
import SystemAlertsActions from '../../actions/SystemAlertsActions';
import { followStores } from '../../libs/followStores';
import { Logger } from '../../libs/Logger';
import { PageTypes } from '../../libs/PageTypes';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { loadPage } from '../../pages/loadPage';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import PanelStore from '../../stores/PanelStore';
import PushNotificationsStore from '../../stores/PushNotificationsStore';
import ServerStore from '../../stores/ServerStore';
import ServiceStore from '../../stores/ServiceStore';
import StartupStore from '../../stores/StartupStore';
import SystemAlertsStore from '../../stores/SystemAlertsStore';
import TourStore from '../../stores/TourStore';
import { announceAlerts } from '../../utils/managers/announceAlerts';
import { type QueuedItem, SequenceQueueItem } from '../../utils/queue/SequenceQueueItem';
import { fetchLiveConfigs, findService } from '../../utils/steps/ServiceInitItems';
import { createServiceSteps } from './createServiceSteps';
import { repeatIfInterrupted } from './repeatIfInterrupted';
import { runWithProgress } from './runWithProgress';
import { StartPage } from './StartPage';

const logger = Logger.getLogger('Startup');

/** Milliseconds for which whoever has tapped a notification waits for sites that needn't have sent it. */
const NOTIFICATION_PATIENCE = 3000;

/**
 * Brings up the web services in use, one after another and only as far as the first page needs them, then declares
 * start-up complete. The returned function gives that up.
 */
export function runStartup(): () => void {
  logger.info('begin startup initialization');
  const startTime = performance.now();
  const startPage = new StartPage();
  const createSteps = prepareSteps(startPage);
  const services = ServiceStore.getEnabledServices().filter(isNeeded);

  // Not deferred: a backup that is restored meanwhile would be declared started before it is.
  const complete = () => {
    const milliseconds = Math.round(performance.now() - startTime);
    logger.info(`startup initialization completed in ${milliseconds} milliseconds`);
    startPage.leaveSplashScreen(); // first, since a change of page takes away the messages that follow start-up
    StartupActions.completeStartup();
    reportErrors();
  };

  if (services.length === 0) {
    logger.info('nothing to initialize');
    complete();
    return noop;
  }

  void loadPage(PageTypes.live); // the first page of most users: its scripts load while the web services answer

  // A pause or a dead spot may cut any call. Nobody else repairs that before start-up is over.
  const stop = repeatIfInterrupted((isRepeat) => {
    const wanted = services.filter(ServiceStore.isEnabled);
    if (isRepeat) wanted.forEach(forgetCalls);
    const isFirst = !isRepeat && StartupStore.getResetCount() === 0;
    return runWithProgress(wanted.flatMap(createSteps), complete, isFirst);
  });
  const stopHurrying = hurryForNotification(() => {
    stop();
    startPage.update();
    complete();
  });
  return () => {
    stopHurrying();
    stop();
  };
}

/** During start-up, each web service waits for those before it. Once that is over, all come up side by side. */
function hurryForNotification(endStartup: () => void): () => void {
  let patience: number | undefined;
  const stopFollowing = followStores(() => {
    clearTimeout(patience);
    if (PushNotificationsStore.getAwaitedEvent() !== 'none')
      patience = window.setTimeout(endStartup, NOTIFICATION_PATIENCE);
  });
  return () => {
    stopFollowing();
    clearTimeout(patience);
  };
}

const isNeeded = (service: KZWEB2.Service) => ServerStore.checkMinServerEnabled(service.slug);

/** Reads once what the live page showed last, since bringing back a part of it changes what is stored. */
function prepareSteps(startPage: StartPage): (service: KZWEB2.Service) => QueuedItem[] {
  const storedView = PanelStore.getStoredLiveView();
  const profileName = EventMonitoringStore.getActiveProfileName();
  const tourId = TourStore.getActiveTourId(PanelGroupTypes.live);

  return (service) => {
    logger.info(`initialize service: ${service.name}`);
    return [
      findService(service),
      ...createServiceSteps(service),
      fetchLiveConfigs(service, storedView, profileName, tourId),
      SequenceQueueItem.fromSynchronous(() => startPage.update()),
    ];
  };
}

/** Neither what has failed nor what is still under way counts any longer. */
function forgetCalls(service: KZWEB2.Service): void {
  outdateCalls(service);
  ServiceActions.forgetCalls(service);
  const alert = SystemAlertsStore.getConfigAlerts().find((raised) => raised.service === service);
  if (alert) SystemAlertsActions.dismissConfigAlert(alert);
  for (const server of ServerStore.getServersForService(service).filter(ServerStore.isEnabled)) {
    ServerActions.forgetCalls(server);
  }
}

function reportErrors(): void {
  if (SystemAlertsStore.getConfigAlerts().length > 0) announceAlerts(KZ._('Encountered errors on startup'));
}
