import type { SystemConfig } from '../admin/SystemConfig';
import { urls } from '../head/urls';
import { type Callback, confirmed, readConfirmation } from '../request/call';
import { callOwner } from '../request/callOwner';
import type { Parameters } from '../request/Request';

export function setSystemName(
  { server }: SystemConfig,
  callback: Callback<[systemName: string]> | undefined,
  systemName: string,
): void {
  const read = confirmed((): [string] => {
    if (server) server.name = systemName;
    return [systemName];
  });
  callOwner(server?.service, changeOf(server, { systemName }), callback, read, { allowsFormPost: true });
}

export function enableSystemUtf8({ server }: SystemConfig, callback: Callback | undefined): void {
  const request = changeOf(server, { utf8Enabled: true });
  callOwner(server?.service, request, callback, readConfirmation, { allowsFormPost: true });
}

const changeOf = (server: SystemConfig['server'], changes: Parameters) =>
  ({ path: urls.systemInfo, method: 'POST', data: { s: server?.sessionId, ...changes } }) as const;
