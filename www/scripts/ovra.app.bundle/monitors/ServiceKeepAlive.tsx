import type * as KZWEB2 from '../../api-v2';
import ServiceActions from '../actions/ServiceActions';
import { useStores } from '../libs/useStores';
import APIFetchStore from '../stores/APIFetchStore';
import { getConnectedServices } from '../stores/aggregators/Service';
import ServiceStore from '../stores/ServiceStore';
import { getServiceKey } from '../types/StoreUtils';
import { lacksExternalLogin } from '../utils/steps/externalLogin';
import { KeepAlivePoll } from './KeepAlivePoll';

/** Keeps the resource key of every connected web service from expiring. Draws nothing. */
export function ServiceKeepAlive() {
  const keys = useStores(() => getConnectedServices().filter(canRenewKey).map(getServiceKey));
  return keys.map((key) => {
    const service = ServiceStore.getService(key);
    return (
      service && <KeepAlivePoll key={key} peer={service} action={ServiceActions.fetchResourceKey.defer} />
    );
  });
}

/** Not while it is looked for: the key of whoever has its address in another network would be of no use. */
const canRenewKey = (service: KZWEB2.Service) =>
  ServiceStore.getResourceKeyTime(service) !== undefined &&
  !APIFetchStore.isRefreshing(getServiceKey(service)) &&
  !lacksExternalLogin(service);
