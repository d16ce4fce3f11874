import type { Callback } from '../request/call';
import type { Service } from '../Service';

/** What a web service can do beyond what its version says. */
export class ServiceCapabilites {
  /** @param pushnotifications_fcm whether it delivers push notifications through Firebase Cloud Messaging */
  constructor(readonly pushnotifications_fcm = false) {}
}

export class FriendlyName {
  constructor(readonly service: Service) {}
  ask(_callback: Callback<[string]>): void {
    throw new Error('not built yet');
  }
}

export function getCapabilites(_service: Service, _callback: Callback<[ServiceCapabilites]>): void {
  throw new Error('not built yet');
}
export function getResourceKey(_service: Service, _callback: Callback<[string]>): void {
  throw new Error('not built yet');
}
