/*
 * Asks a web service for the ports of its socket and gives the callback a status with a
 * configuration, whose host is the service's own and not part of the reply.
 */
import { urls } from '../head/urls';
import { ResponseStatus } from '../ResponseStatus';
import { ajax } from '../request/ajax';
import type { Callback } from '../request/call';
import { GENERAL_ERROR } from '../request/errorText';
import { flagOf, numberOf, recordOf, textOf } from '../request/reading';
import type { Service } from '../Service';
import { WebsocketConfig } from './WebsocketConfig';

const brokerRecord = recordOf({ success: flagOf, errorText: textOf, port: numberOf, sslPort: numberOf });

/** Where a web service has its socket. The callback gets the configuration of a refusal, too. */
export function getBrokerConfig(
  service: Service | null,
  callback: Callback<[config: WebsocketConfig]>,
  hasSslPort = true,
): void {
  // Ends every path that has no configuration: no service, a failed request or an unreadable
  // reply. The callback then gets the status alone.
  const fail = () => callback(new ResponseStatus(false, GENERAL_ERROR));
  if (!service) {
    fail();
    return;
  }
  const success = (reply: unknown) => {
    const broker = brokerRecord(reply);
    if (!broker) return fail();
    const host = service.hostUrl.replace(/\/$/, '');
    // Without `hasSslPort`, 0 stands in whatever port the reply names.
    const config = new WebsocketConfig(host, broker.port, hasSslPort ? broker.sslPort : 0);
    callback(new ResponseStatus(broker.success, broker.errorText), config);
  };
  ajax({ url: service.url() + urls.brokerConfig, success, error: fail }, service);
}
