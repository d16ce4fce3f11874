import type * as KZWEB2 from '../../../api-v2';
import { endServiceLogin } from '../../actions/endServiceLogin';
import ServerActions, { type CheckedSession } from '../../actions/ServerActions';
import ServiceActions, { type CutOff } from '../../actions/ServiceActions';
import { appFlux } from '../../libs/appFlux';
import { runLater } from '../../libs/flux/runLater';
import { Logger } from '../../libs/Logger';
import { UxConstants } from '../../libs/UxConstants';
import ApplicationStore from '../../stores/ApplicationStore';
import { getServersWithSession } from '../../stores/aggregators/Server';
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
    clearInterval(looking);
  };
  const onResume = () => {
    looking = setInterval(lookForSilent, UxConstants.interval.slow);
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

  // A refresh holds all video while it waits. For a web service that is cut off, a check starts one only if that helps.
  const onSessionChecked = async ({ server }: CheckedSession) => {
    const { service } = server;
    const isWanted = () => !listening.signal.aborted && isCutOff(service) && !isReconnecting();
    if (!isWanted()) return;
    const first = getServersWithSession().find((checked) => checked.service === service); // speaks for them all
    if (server !== first || !(await answersAnywhere(service)) || !isWanted()) return;
    endServiceLogin(service);
    startRefresh('refresh due to a web service that answers again');
  };

  // A web service that was silent when it was to be brought up has no sessions whose checks would tell of its return.
  // One that answers, and still can't be used, is left alone until it has been silent again.
  const tried = new WeakSet<KZWEB2.Service>();
  const lookForSilent = async () => {
    const silent = ServiceStore.getEnabledServices().filter(isSilent);
    const ask = async (service: KZWEB2.Service) => ({ service, answers: await answersAnywhere(service) });
    const asked = await Promise.all(silent.map(ask));
    if (listening.signal.aborted || isReconnecting()) return;
    for (const { service, answers } of asked) if (!answers) tried.delete(service);
    const returned = asked.filter(
      ({ service, answers }) => answers && isSilent(service) && !tried.has(service),
    );
    if (returned.length === 0) return;
    for (const { service } of returned) tried.add(service);
    startRefresh('refresh due to a web service that answers at last');
  };
  let looking = setInterval(lookForSilent, UxConstants.interval.slow);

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
    appFlux.listenTo(ServerActions.checkSessionSuccess, onSessionChecked),
    appFlux.listenTo(ServerActions.checkSessionError, onSessionChecked),
    appFlux.listenTo(ServiceActions.setCutOff, onCutOff),
  ];
  window.addEventListener('online', onOnline, { signal: listening.signal });
  followPauses(); // start-up may have ended in the background

  return () => {
    listening.abort();
    clearInterval(looking);
    for (const unsubscribe of unsubscribes) unsubscribe();
    refresh.stop();
    playbackHold.release('paused');
    playbackHold.release('refreshing');
  };
}
