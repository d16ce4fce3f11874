import { urls } from '../head/urls';
import { ResponseStatus } from '../ResponseStatus';
import { ajax } from '../request/ajax';
import type { Callback } from '../request/call';
import { GENERAL_ERROR } from '../request/errorText';
import type { Service } from '../Service';
import { WebsocketConfig } from './WebsocketConfig';

type BrokerReply = { success?: unknown; errorText?: unknown; port?: unknown; sslPort?: unknown };

/** Where a web service has its socket. The callback gets the configuration of a refusal, too. */
export function getBrokerConfig(
  service: Service | null,
  callback: Callback<[config: WebsocketConfig]>,
  hasSslPort = true,
): void {
  const fail = () => callback(new ResponseStatus(false, GENERAL_ERROR));
  if (!service) {
    fail();
    return;
  }
  const success = (reply: unknown) => {
    if (reply === null || typeof reply !== 'object' || Array.isArray(reply)) return fail();
    const { success: isGranted, errorText, port, sslPort }: BrokerReply = reply;
    const status = new ResponseStatus(isGranted === true, typeof errorText === 'string' ? errorText : '');
    const host = service.hostUrl.replace(/\/$/, '');
    callback(status, new WebsocketConfig(host, portOf(port), hasSslPort ? portOf(sslPort) : 0));
  };
  ajax({ url: service.url() + urls.brokerConfig, success, error: fail }, service);
}

const portOf = (value: unknown) => (typeof value === 'number' ? value : undefined);
