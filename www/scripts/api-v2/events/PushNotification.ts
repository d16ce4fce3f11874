import type { Service } from '../Service';

/** Registers this device for the push notifications of a web service. */
export class PushNotification {
  constructor(readonly service: Service) {}
}
