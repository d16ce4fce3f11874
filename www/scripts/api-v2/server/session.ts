import { giveUpAll } from '@brinmoor/chain/sendInTurn';
import { endHolds } from '../events/TriggerSwitch';
import { urls } from '../head/urls';
import { getAccess } from '../permissions/rights';
import { ResponseStatus } from '../ResponseStatus';
import { ajax } from '../request/ajax';
import { ask, type Callback, confirmed, requireCallback } from '../request/call';
import { GENERAL_ERROR } from '../request/errorText';
import type { FailedRequest, Request } from '../request/Request';
import { flagOf, type Sent, textOf } from '../request/reading';
import type { Server } from '../Server';
import { isLoginRefused } from './loginReply';
import { follow } from './turns';

export function logout(server: Server, callback?: Callback): void {
  follow(server, 'logout');
  endHolds(server);
  const { sessionId } = server;
  closeSession(server, (status) => {
    // By now a new log-in may hold, which has been answered first.
    if (server.sessionId === sessionId) {
      resetLogin(server);
      if (server.loginRequired) server.macAddress = undefined;
    }
    callback?.(status);
  });
}

/** Any reply counts as the end of the session. A search that has found nothing may have none. */
export function closeSession(server: Server, callback?: Callback): void {
  if (!server.sessionId) {
    callback?.(new ResponseStatus(true));
    return;
  }
  sendLogout(server, server.sessionId, {
    success: () => callback?.(new ResponseStatus(true)),
    error: () => callback?.(new ResponseStatus(false, GENERAL_ERROR)),
  });
}

export function endSession(server: Server, callback?: Callback, sessionId = server.sessionId): void {
  const explain = ({ status, statusText }: FailedRequest) =>
    status >= 200 && status < 300 ? `${status} : ${statusText}` : 'An error has occured.';
  sendLogout(server, sessionId, {
    successStatus: 200, // others come from something in between, which has ended nothing
    success: () => callback?.(new ResponseStatus(true)),
    error: (failed) => callback?.(new ResponseStatus(false, explain(failed))),
  });
}

/** Gives a way to end what a request that leaves now opens on the recorder, by its session, whatever happens until then. */
export function closerOf(server: Server): (sessionId: unknown) => void {
  const reach = server.keepInReach();
  return (sessionId) => {
    const session = textOf(sessionId);
    if (session && session !== server.sessionId) endSession(reach(), undefined, session);
  };
}

function sendLogout(
  { service }: Server,
  sessionId: string,
  outcome: Pick<Request, 'successStatus' | 'success' | 'error'>,
): void {
  giveUpAll(service.url(), sessionId);
  const request = { url: service.url() + urls.logout, data: { s: sessionId }, outlivesPage: true };
  ajax({ ...request, ...outcome, dataType: 'text' }, service); // nobody reads the reply, so that any text will do
}

export function forgetLogin(server: Server): void {
  follow(server, 'logout');
  resetLogin(server);
}

function resetLogin(server: Server): void {
  server.username = '';
  server.sessionId = server.id;
  server.userPermissions = null;
  if (!server.loginRequired || !server.detailInfo) return;
  server.detailInfo.version = '';
  server.detailInfo.daysRecordedVideo = 0;
}

export function notifyUse(server: Server, callback?: Callback): void {
  if (getAccess(server) === 'locked')
    callback?.(new ResponseStatus(false, 'Non-logged in servers do not need notification.'));
  else askAboutSession(server, 'notify', callback, () => []);
}

export function checkSession(server: Server, callback: Callback<[isValid: boolean]>): void {
  requireCallback(callback);
  askAboutSession(server, 'verify', callback, ({ isValid }) => [flagOf(isValid) !== false]);
}

/** Gives a way to find out whether the web service itself has refused: then it still lists its recorders. */
export const checkerOf =
  ({ service }: Server): Request['checkService'] =>
  (callback) =>
    service.getServers(callback);

function askAboutSession<Results extends readonly unknown[] | []>(
  server: Server,
  action: 'notify' | 'verify',
  callback: Callback<Results> | undefined,
  read: (reply: Sent) => Results,
): void {
  const data = { s: server.sessionId, action };
  const request = { path: urls.login, data, checkService: checkerOf(server) };
  ask(server.service, request, callback, confirmed(read), { isRefusal: isLoginRefused });
}
