import type * as KZWEB2 from '../../api-v2';
import { DeviceUtils } from '../libs/device/DeviceUtils';
import { getServiceKey } from '../types/StoreUtils';
import { outdateCalls } from './outdatedCalls';
import { stopMoves } from './ptzMoves';

/** Ends all that goes on with a web service: moving cameras, calls under way, the log-in to the web service itself. */
export function leaveService(service: KZWEB2.Service): void {
  stopMoves(getServiceKey(service));
  outdateCalls(service);
  endServiceLogin(service);
}

/** Ends the log-in to a web service itself. In a browser the pages that it serves share that log-in. */
export function endServiceLogin({ auth }: KZWEB2.Service): void {
  if (DeviceUtils.isBrowser()) return;
  if (auth.isAuthenticated()) auth.logout();
  auth.forget(); // whether or not the log-out arrives: what follows may belong to another user
}
