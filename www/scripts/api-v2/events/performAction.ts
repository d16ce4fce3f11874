import { urls } from '../head/urls';
import { ResponseStatus } from '../ResponseStatus';
import { noteRefusal } from '../request/answers';
import { type Callback, call, confirmed } from '../request/call';
import { numberOf, type Sent } from '../request/reading';
import type { SecurityIntegrationsDeviceSensor } from './SecurityIntegrationsDeviceSensor';

export type ActionCallback = (
  status: ResponseStatus,
  isCarriedOut?: boolean,
  operationStatus?: number,
) => void;

export function performAction(
  { device, id, defaultActionTimeout }: SecurityIntegrationsDeviceSensor,
  callback: ActionCallback | undefined,
  action: number,
  timeout = defaultActionTimeout,
  signal?: AbortSignal,
): void {
  if (!device.isLoggedIn()) {
    callback?.(noteRefusal(new ResponseStatus(false, 'Not logged in')));
    return;
  }
  const { server, token } = device;
  const data = { s: server.sessionId, token, device: device.id, sensor: id, action, timeout };
  const read = ({ actionSuccessful, operationStatus }: Sent): [boolean, number | undefined] => {
    // Without a word on it, nobody knows whether the door has opened.
    if (typeof actionSuccessful !== 'boolean') throw new TypeError('an outcome was expected');
    return [actionSuccessful, numberOf(operationStatus)];
  };
  const report: Callback<[boolean, number | undefined]> = (status, isCarriedOut = false, ...more) =>
    callback?.(status, isCarriedOut, ...more);
  const request = { path: urls.securityIntegrationsDeviceSensors, method: 'POST', data, signal } as const;
  call(server.service, request, report, confirmed(read));
}
