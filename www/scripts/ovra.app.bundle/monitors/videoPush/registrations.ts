import type * as KZWEB2 from '../../../api-v2';
import { beforeLogout } from '../../actions/farewells';
import { followStores } from '../../libs/followStores';
import ApplicationStore from '../../stores/ApplicationStore';
import {
  getConnectedServers,
  getConnectedServersWithLive,
  withServerAggregator,
} from '../../stores/aggregators/Server';
import VideoPushStore from '../../stores/VideoPushStore';
import { getServiceKey } from '../../types/StoreUtils';
import { lacksExternalLogin } from '../../utils/steps/externalLogin';
import { DisplayRegistration, type Wish } from './DisplayRegistration';

/*
 * Keeps every web service informed of this device. It loads when that is first needed, and lasts as long as the page: a
 * reset, too, has to withdraw the device.
 */

/** By service key. */
const registrations = new Map<string, DisplayRegistration>();

beforeLogout((ownerKey) => {
  for (const registration of registrations.values()) registration.leave(ownerKey);
});

followStores(withServerAggregator([ApplicationStore, VideoPushStore]), () => {
  if (VideoPushStore.getReceivingEnabled()) {
    for (const { service } of getConnectedServersWithLive()) getRegistration(service);
  }
  for (const registration of registrations.values()) registration.check();
});

/** Calls once a web service knows this device, or can't be told. */
export function register(service: KZWEB2.Service, proceed: () => void): void {
  getRegistration(service).whenKnown(proceed);
}

/** Tells a web service again of this device, since it has lost what it was told. */
export function registerAnew(service: KZWEB2.Service): void {
  getRegistration(service).repeat();
}

function getRegistration(service: KZWEB2.Service): DisplayRegistration {
  const key = getServiceKey(service);
  const registration = registrations.get(key) ?? new DisplayRegistration(() => getWish(key));
  registrations.set(key, registration);
  return registration;
}

function getWish(serviceKey: string): Wish {
  const isBehind = ({ service }: KZWEB2.Server) =>
    getServiceKey(service) === serviceKey && !lacksExternalLogin(service);
  const open = getConnectedServersWithLive().filter(isBehind);
  const isAwake = !ApplicationStore.isAppPaused();
  return {
    display: {
      guid: VideoPushStore.getGuid(),
      name: VideoPushStore.getName(),
      capabilities: VideoPushStore.getCapabilities(),
      maxPanels: VideoPushStore.getMaxVideoPanels(),
    },
    listedOn: isAwake && VideoPushStore.getReceivingEnabled() ? open : [],
    open,
    connected: getConnectedServers().filter(isBehind),
    isAwake,
  };
}
