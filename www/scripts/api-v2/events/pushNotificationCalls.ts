import { urls } from '../head/urls';
import { ask, type Callback, call, confirmed, readConfirmation } from '../request/call';
import { callOwner } from '../request/callOwner';
import { getErrorText } from '../request/errorText';
import { idOf, needed, readText } from '../request/reading';
import type { Service } from '../Service';
import type { AnalyticRule } from './AnalyticRule';

const path = urls.pushNotification;
const explained = { explain: getErrorText };

/** A client without an id could subscribe to nothing. */
const readId = confirmed(({ id }): [clientId: string] => [`${needed(idOf)(id, 'id')}`]);

export function getPublicKey(service: Service, callback: Callback<[key: string]>): void {
  const read = confirmed((reply): [string] => [readText(reply, 'key')]);
  ask(service, { path }, callback, read, explained);
}

export function registerClient(
  service: Service,
  callback: Callback<[clientId: string]>,
  type: number,
  token: string,
  encrypted?: boolean,
): void {
  const data = { type, token, ...(encrypted !== undefined && { encrypted }) };
  call(service, { path, method: 'POST', data }, callback, readId, explained);
}

export function updateClientToken(
  service: Service,
  callback: Callback<[clientId: string]>,
  clientId: string,
  newtoken: string,
  encrypted?: boolean,
): void {
  const data = { id: clientId, newtoken, ...(encrypted !== undefined && { encrypted }) };
  call(service, { path, method: 'PUT', data }, callback, readId, explained);
}

export function unregisterClient(
  service: Service,
  callback: Callback,
  clientId: string,
  outlivesPage?: boolean,
): void {
  const request = { path, method: 'DELETE', data: { id: clientId }, outlivesPage } as const;
  call(service, request, callback, readConfirmation, explained);
}

/** Subscribes a push client to an analytic rule, or unsubscribes it. */
export function changeRulePush(
  { server, deviceId, id }: AnalyticRule,
  method: 'POST' | 'DELETE',
  callback: Callback,
  clientId: string,
): void {
  const data = { s: server?.sessionId, clientId, deviceId, ruleId: id };
  const request = { path: urls.analyticRulePush, method, data } as const;
  callOwner(server?.service, request, callback, readConfirmation, { ...explained, refusalText: '' });
}
