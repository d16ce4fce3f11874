import type { ServiceConfig } from '../admin/ServiceConfig';
import { urls } from '../head/urls';
import { type Callback, call, confirmed } from '../request/call';
import { idOf, needed } from '../request/reading';
import { configCall } from './configCall';

/** The token's own header. A reply that came as a script shows none, and has the token in its body. */
const HEADER = 'X-Service-Authorization';

export function getAuthorization(
  config: ServiceConfig,
  callback: Callback<[config: ServiceConfig]>,
  username: string,
  password: string,
): void {
  const data = { u: username, p: password };
  const request = { path: urls.serviceConfigToken, method: 'POST', data } as const;
  call(config.service, request, callback, ({ auth }, headers) => {
    const header = headers.get(HEADER);
    const authToken = header || `${needed(idOf)(auth, 'auth')}`;
    Object.assign(config, { authToken, secureAuthTokenMethod: Boolean(header) });
    return [config];
  });
}

export function destroyAuthorization(
  config: ServiceConfig,
  callback: Callback<[config: ServiceConfig]>,
): void {
  const { authToken } = config;
  const request = { path: urls.serviceConfigToken, method: 'DELETE' } as const;
  const forget = confirmed((): [config: ServiceConfig] => {
    if (config.authToken === authToken) config.authToken = null; // unless there has been another log-in meanwhile
    return [config];
  });
  configCall(config, request, callback, forget);
}
