import type * as KZWEB2 from '../../api-v2';
import { DeviceUtils } from '../libs/device/DeviceUtils';
import { getServiceKey } from '../types/StoreUtils';
import { addFarewell, afterFarewells, announceLogout } from './farewells';
import { outdateCalls } from './outdatedCalls';
import { afterMoves, stopMoves } from './ptzMoves';
import { endSearchSessions } from './searchSessions';

/**
 * Ends all that goes on with a web service: moving cameras, calls under way, the log-in to the web service itself. That
 * comes last, after the dispatch in which the stores log out of the recorders.
 */
export function leaveService(service: KZWEB2.Service): void {
  stopMoves(getServiceKey(service));
  announceLogout(getServiceKey(service));
  outdateCalls(service);
  queueMicrotask(() => endServiceLogin(service));
}

/**
 * Ends the log-in to a web service itself, as soon as its cameras stand still and its sessions have ended: without it,
 * neither could be done. In a browser the pages that it serves share that log-in.
 */
export function endServiceLogin(service: KZWEB2.Service): void {
  const key = getServiceKey(service);
  endSearchSessions(key);
  if (DeviceUtils.isBrowser()) return;
  const { auth } = service.snapshot();
  if (auth.isAuthenticated()) {
    const answered = new Promise<unknown>((resolve) => {
      afterFarewells(key, () => afterMoves(key, () => auth.logout(resolve)));
    });
    addFarewell(key, answered);
  }
  service.auth.forget(); // whether or not the log-out arrives: what follows may belong to another user
}
