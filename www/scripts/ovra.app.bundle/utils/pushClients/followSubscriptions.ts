import ServerActions from '../../actions/ServerActions';
import { appFlux } from '../../libs/appFlux';
import { followStores } from '../../libs/followStores';
import PushNotificationsStore from '../../stores/PushNotificationsStore';
import { getServiceKey } from '../../types/StoreUtils';
import { PushClientUpkeep } from './PushClientUpkeep';

/** Keeps each web service in line with what the user wants, until the returned function is called. */
export function followSubscriptions(): () => void {
  /** By service key. */
  const upkeeps = new Map<string, PushClientUpkeep>();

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

  const stops = [
    followStores([PushNotificationsStore], follow),
    // The web service may have restarted, or what has failed may work now.
    appFlux.listenTo(ServerActions.performLoginSuccess, ({ server }) =>
      upkeeps.get(getServiceKey(server.service))?.checkAgain(),
    ),
  ];
  return () => {
    for (const stop of stops) stop();
  };
}
