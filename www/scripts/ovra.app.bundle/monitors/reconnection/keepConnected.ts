import { noteNewNetwork } from '@brinmoor/renderer';
import * as KZWEB2 from '../../../api-v2';
import { searchBeforeLogins } from '../../actions/proofs';
import ServerActions from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
import { appFlux } from '../../libs/appFlux';
import { listenToNetwork } from '../../libs/connection/listenToNetwork';
import { DeviceUtils } from '../../libs/device/DeviceUtils';
import { runLater } from '../../libs/flux/runLater';
import { Logger } from '../../libs/Logger';
import APIFetchStore from '../../stores/APIFetchStore';
import ApplicationStore from '../../stores/ApplicationStore';
import ServerStore from '../../stores/ServerStore';
import ServiceStore from '../../stores/ServiceStore';
import { getServerKey } from '../../types/StoreUtils';
import { repeatRefusedLogin } from './repeatRefusedLogin';
import { ServiceConnection } from './ServiceConnection';

const logger = Logger.getLogger('Restore');

/**
 * Keeps a web service connected through pauses, dead spots and restarts. The returned function ends that, and the log-in to
 * the web service itself.
 */
export function keepConnected(service: KZWEB2.Service): () => void {
  const connection = new ServiceConnection(service);
  const listening = new AbortController();
  // Stores tell of their changes during a dispatch, when no other can begin.
  const later = (react: () => void) => runLater(() => listening.signal.aborted || react());

  const onNewNetwork = () => {
    noteNewNetwork();
    if (!ApplicationStore.isAppPaused()) later(() => connection.changeNetwork());
  };
  const lookAtNetwork = listenToNetwork(onNewNetwork, listening.signal);
  let wasPaused = false;
  const followPauses = () => {
    const isPaused = ApplicationStore.isAppPaused();
    if (isPaused === wasPaused) return;
    wasPaused = isPaused;
    if (!isPaused) logger.info('refresh due to app resume', service.name);
    later(() => (isPaused ? connection.suspend() : connection.begin()));
  };
  const unsubscribes = [
    searchBeforeLogins(service, () => connection.find()),
    repeatRefusedLogin(service, () => connection.repeatLogin()),
    ApplicationStore.listen(followPauses),
    APIFetchStore.listen(() => {
      lookAtNetwork();
      connection.follow();
    }),
    ServerStore.listen(() => connection.follow()), // another window may have switched on its first recorder
    appFlux.listenTo(ServerActions.checkSessionError, ({ server, isLost }) => {
      // One that a new log-in replaces already is no news, though the log-in may have ended by the next turn.
      if (server.service !== service || APIFetchStore.isRefreshing(getServerKey(server))) return;
      later(() => (isLost ? connection.renewSession(server) : connection.doubtSession(server)));
    }),
  ];
  const onOnline = () => ApplicationStore.isAppPaused() || connection.renew();
  window.addEventListener('online', onOnline, { signal: listening.signal });
  service.auth.onUnauthorized = () => {
    if (service.auth.type === KZWEB2.serviceAuthTypes.none) later(() => connection.checkLoginType());
    // What was sent without a log-in says nothing of the one that there may be by the next turn.
    if (service.auth.token) later(() => connection.renewLogin());
  };
  followPauses(); // start-up may have ended in the background
  connection.begin();

  return () => {
    listening.abort();
    for (const unsubscribe of unsubscribes) unsubscribe();
    service.auth.onUnauthorized = undefined;
    connection.end();
    if (!ServiceStore.getAuthState(service)?.loggedIn) return;
    if (DeviceUtils.isBrowser()) service.auth.forget(); // other windows go on with that log-in
    ServiceActions.performExternalAuthLogout.defer(service);
  };
}
