import { administer } from '../admin/administer';
import type { Callback } from '../request/call';
import type { Service } from '../Service';

/** Registers this device for the push notifications of a web service. */
export class PushNotification {
  constructor(readonly service: Service) {}

  /** The web service's RSA key. Only a token of type `MPNS` that travels without TLS has to be encrypted with it. */
  getPublicKey(callback: Callback<[key: string]>): void {
    administer(callback, (calls) => calls.getPublicKey(this.service, callback));
  }

  /**
   * @param callback gets the client id, which every subscription has to name
   * @param type the push network, one of `PushNotificationClientType`
   * @param token by which the push network knows the device
   */
  registerClient(
    callback: Callback<[clientId: string]>,
    type: number,
    token: string,
    encrypted?: boolean,
  ): void {
    administer(callback, (calls) => calls.registerClient(this.service, callback, type, token, encrypted));
  }

  /** For a device that its push network knows by another token now. The client keeps its id and its subscriptions. */
  updateClientToken(
    callback: Callback<[clientId: string]>,
    clientId: string,
    newToken: string,
    encrypted?: boolean,
  ): void {
    administer(callback, (calls) =>
      calls.updateClientToken(this.service, callback, clientId, newToken, encrypted),
    );
  }

  /**
   * Ends a client, and with it all its subscriptions.
   *
   * @param outlivesPage sends it to its end also when the page goes
   */
  unregisterClient(callback: Callback, clientId: string, outlivesPage?: boolean): void {
    administer(callback, (calls) => calls.unregisterClient(this.service, callback, clientId, outlivesPage));
  }
}
