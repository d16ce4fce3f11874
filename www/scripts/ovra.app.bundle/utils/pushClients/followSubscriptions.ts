import ApplicationActions from '../../actions/ApplicationActions';
import ServerActions from '../../actions/ServerActions';
import { appFlux } from '../../libs/appFlux';
import { followStores } from '../../libs/followStores';
import PushNotificationsStore from '../../stores/PushNotificationsStore';
import ServerStore from '../../stores/ServerStore';
import { getServerKey, getServiceKey, isOwnedBy } from '../../types/StoreUtils';
import { dismissLeftClients } from './dismissLeftClients';
import { PushClientUpkeep } from './PushClientUpkeep';

/** Keeps each web service in line with what the user wants, until the returned function is called. */
export function followSubscriptions(): () => void {
  /** By service key. */
  const upkeeps = new Map<string, PushClientUpkeep>();
  /** The keys of the recorders that have logged in since their web service was last asked whether it knows this device. */
  let loggedIn: readonly string[] = ServerStore.getServers().map((server) => getServerKey(server));

  const follow = () => {
    const { clients, subscriptions, ending } = PushNotificationsStore.getState();
    const concerned = [clients, subscriptions, ending].flatMap((each) => Object.values(each));
    for (const { service } of concerned) {
      const key = getServiceKey(service);
      const upkeep = upkeeps.get(key);
      if (upkeep) upkeep.service = service;
      else upkeeps.set(key, new PushClientUpkeep(service));
    }
    for (const upkeep of upkeeps.values()) upkeep.proceed();
  };

  void dismissLeftClients();
  const stops = [
    followStores(follow),
    appFlux.listenTo(ApplicationActions.setRunState, (isPaused) => isPaused || void dismissLeftClients()),
    // What has failed may work now. Where a recorder logs in again, its web service may have restarted and forgotten this
    // device. Then all its recorders do so, and to ask at the first of them is enough.
    appFlux.listenTo(ServerActions.performLoginSuccess, ({ server }) => {
      const [key, serviceKey] = [getServerKey(server), getServiceKey(server.service)];
      const isAgain = loggedIn.includes(key);
      if (isAgain) loggedIn = loggedIn.filter((other) => !isOwnedBy(other, [serviceKey]));
      loggedIn = [...loggedIn, key];
      const upkeep = upkeeps.get(serviceKey);
      if (isAgain) upkeep?.checkAgain();
      else upkeep?.tryAgain();
    }),
  ];
  return () => {
    for (const stop of stops) stop();
  };
}
