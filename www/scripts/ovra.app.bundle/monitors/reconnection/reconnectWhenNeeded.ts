import { Repetition } from '@brinmoor/chain';
import type * as KZWEB2 from '../../../api-v2';
import { endServiceLogin } from '../../actions/endServiceLogin';
import ServiceActions, { type CutOff } from '../../actions/ServiceActions';
import { appFlux } from '../../libs/appFlux';
import { runLater } from '../../libs/flux/runLater';
import { Logger } from '../../libs/Logger';
import { UxConstants } from '../../libs/UxConstants';
import APIFetchStore from '../../stores/APIFetchStore';
import ApplicationStore from '../../stores/ApplicationStore';
import { hasListedServers, isCutOff } from '../../stores/aggregators/Service';
import ServerStore from '../../stores/ServerStore';
import ServiceStore from '../../stores/ServiceStore';
import { isReconnecting } from '../../utils/managers/suspensions';
import { isUnreachable } from '../../utils/steps/addressInitItems';
import { answersAnywhere } from './followService';
import { playbackHold } from './playbackHold';
import { Refresh } from './Refresh';

const logger = Logger.getLogger('Restore');

const isSilent = (service: KZWEB2.Service) => !hasListedServers(service) && isUnreachable(service);

/**
 * Refreshes the connections after a pause, when the network returns, and when a session has ended, until the returned
 * function is called. Video and sound stand still from the pause, or the loss, to the end of the refresh.
 */
export function reconnectWhenNeeded(): () => void {
  const listening = new AbortController();
  const refresh = new Refresh(() => {
    logger.info('refresh complete');
    playbackHold.release('refreshing');
  });
  const startRefresh = (why: string) => {
    logger.info(why);
    playbackHold.suspend('refreshing');
    refresh.start();
  };

  const onPause = () => {
    playbackHold.suspend('paused');
    refresh.interrupt();
    repetition.stop();
  };
  const onResume = () => {
    startRefresh('refresh due to app resume');
    playbackHold.release('paused');
  };
  const onOnline = () => {
    if (isReconnecting()) refresh.repeatIfFailed();
    else startRefresh('refresh due to network state change');
  };

  // Every new log-in is checked at once: a check that always fails would else make one log-in chase the other.
  let quietUntil = 0;
  const onSessionLost = (serverKey: string) => {
    const server = ServerStore.getServerByKey(serverKey);
    if (!server || isCutOff(server.service) || isReconnecting() || performance.now() < quietUntil) return;
    quietUntil = performance.now() + UxConstants.interval.keepAlive;
    endServiceLogin(server.service); // a web service that has restarted knows its own log-in no more than the session
    startRefresh('Some servers sessions are destroyed. Resuming sessions..');
  };
  // A refresh that has found a web service silent has made no log-in there: the next loss is no echo of one.
  const onCutOff = ({ service }: CutOff) => {
    if (isCutOff(service)) quietUntil = 0;
  };

  // A refresh holds all video while it waits. For a web service that is cut off, one starts only if that helps.
  const lookForCutOff = async (service: KZWEB2.Service) => {
    const answers = await answersAnywhere(service);
    if (!answers || listening.signal.aborted || !isCutOff(service) || isReconnecting()) return;
    endServiceLogin(service);
    startRefresh('refresh due to a web service that answers again');
  };

  // One that answers when it was silent before, and still can't be used, is left alone until it has been silent again.
  const tried = new WeakSet<KZWEB2.Service>();
  const lookForSilent = async (service: KZWEB2.Service) => {
    const answers = await answersAnywhere(service);
    if (listening.signal.aborted || isReconnecting()) return;
    if (!answers) tried.delete(service);
    if (!answers || !isSilent(service) || tried.has(service)) return;
    tried.add(service);
    startRefresh('refresh due to a web service that answers at last');
  };

  const getAway = () => ServiceStore.getEnabledServices().filter((each) => isCutOff(each) || isSilent(each));
  const repetition = new Repetition({
    owner: '',
    getState: () => (getAway().length > 0 ? 'failed' : 'known'),
    ask() {
      for (const service of getAway()) void (isCutOff(service) ? lookForCutOff : lookForSilent)(service);
      repetition.follow();
    },
    isHeld: isReconnecting,
  });

  // Stores tell of their changes during a dispatch, when no other can begin.
  const later = (react: () => void) => runLater(() => listening.signal.aborted || react());
  let wasPaused = false;
  const followPauses = () => {
    if (ApplicationStore.isAppPaused() === wasPaused) return;
    wasPaused = !wasPaused;
    later(wasPaused ? onPause : onResume);
  };
  let lossCount = ServerStore.getInvalidSessionServers().length;
  const followLosses = () => {
    const losses = ServerStore.getInvalidSessionServers();
    for (const serverKey of losses.slice(lossCount)) later(() => onSessionLost(serverKey));
    lossCount = losses.length;
  };

  const unsubscribes = [
    ApplicationStore.listen(followPauses),
    ServerStore.listen(followLosses),
    APIFetchStore.listen(() => repetition.follow()),
    appFlux.listenTo(ServiceActions.setCutOff, onCutOff),
  ];
  window.addEventListener('online', onOnline, { signal: listening.signal });
  repetition.follow();
  followPauses(); // start-up may have ended in the background

  return () => {
    listening.abort();
    repetition.stop();
    for (const unsubscribe of unsubscribes) unsubscribe();
    refresh.stop();
    playbackHold.release('paused');
    playbackHold.release('refreshing');
  };
}
