import type { SecurityIntegrationsDevice } from '../events';
import { deviceRecord, readDevice } from '../events/readDevice';
import { urls } from '../head/urls';
import { askForNewerList } from '../request/askForNewerList';
import type { Callback } from '../request/call';
import { readList, type Sent } from '../request/reading';
import { updateRequestForXss } from '../request/script';
import type { Server } from '../Server';

export function getSecurityIntegrationsDevices(
  server: Server,
  callback: Callback<[SecurityIntegrationsDevice[]]>,
): void {
  const read = (reply: Sent): [SecurityIntegrationsDevice[]] => [
    readList(reply, 'devices', deviceRecord).map((device) => readDevice(device, server)),
  ];
  const request = { path: urls.securityIntegrationDevices, data: { s: server.sessionId } };
  // Across sites this list is only ever given as a script, whatever the version.
  const sent = server.service.isXss() ? updateRequestForXss(request) : request;
  askForNewerList(server.service, sent, callback, read);
}
