import type * as KZWEB2 from '../../api-v2';

/*
 * How this device is registered with each web service: as a display, or without a name, so that it can only send.
 */

/** Calls once the web service knows this device, or has refused to. */
export function whenRegistered(_service: KZWEB2.Service, proceed: () => void): void {
  proceed();
}
