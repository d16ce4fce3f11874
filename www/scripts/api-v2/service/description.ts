import { urls } from '../head/urls';
import { ResponseStatus } from '../ResponseStatus';
import { ask, type Callback } from '../request/call';
import { getErrorText } from '../request/errorText';
import { flagOf, needed, readText, recordOf, type Sent } from '../request/reading';
import type { Service } from '../Service';

/** What a web service can do beyond what its version says. */
export class ServiceCapabilites {
  /** @param pushnotifications_fcm whether it delivers push notifications through Firebase Cloud Messaging */
  constructor(readonly pushnotifications_fcm = false) {}
}

/** The name that a web service gives itself. Once known, it is not asked again. */
export class FriendlyName {
  #name = '';

  constructor(readonly service: Service) {}

  ask(callback: Callback<[name: string]>): void {
    if (this.#name) {
      callback(new ResponseStatus(true), this.#name);
      return;
    }
    const read = (reply: Sent): [string] => {
      this.#name = readText(reply, 'name');
      return [this.#name];
    };
    ask(this.service, { path: urls.serviceInfo }, callback, read, {
      content: 'name',
      explain: getErrorText,
    });
  }
}

const capabilitiesRecord = needed(recordOf({ pushnotifications_fcm: flagOf }));

export function getCapabilites(
  service: Service,
  callback: Callback<[capabilities: ServiceCapabilites]>,
): void {
  const read = ({ capabilities }: Sent): [ServiceCapabilites] => [
    new ServiceCapabilites(capabilitiesRecord(capabilities).pushnotifications_fcm),
  ];
  const options = { explain: getErrorText, refusalText: 'service does not support capabilites' };
  ask(service, { path: urls.serviceInfo }, callback, read, options);
}
