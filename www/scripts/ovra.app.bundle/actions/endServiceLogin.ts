import type * as KZWEB2 from '../../api-v2';
import { DeviceUtils } from '../libs/device/DeviceUtils';
import { getServiceKey } from '../types/StoreUtils';
import { addFarewell, afterFarewells } from './farewells';
import { afterMoves } from './ptzMoves';

/**
 * Ends the log-in to a web service itself, as soon as its cameras stand still and whatever is about to end has ended:
 * without it, neither could be done. In a browser the pages that it serves share that log-in.
 */
export function endServiceLogin(service: KZWEB2.Service): void {
  const key = getServiceKey(service);
  if (DeviceUtils.isBrowser()) return;
  const { auth } = service.snapshot();
  if (auth.token) {
    const answered = new Promise<unknown>((resolve) => {
      afterFarewells(key, () => afterMoves(key, () => auth.logout(resolve)));
    });
    addFarewell(key, answered);
  }
  service.auth.forget(); // whether or not the log-out arrives: what follows may belong to another user
}
