import { errors } from '../../api-v2/head/errors';
import type { ResponseStatus } from '../../api-v2/ResponseStatus';
import type { Callback } from '../../api-v2/request/call';
import type { Server } from '../../api-v2/Server';
import { serverLoginError } from '../../api-v2/server/login';
import { publish } from '../core/bus';
import type { SystemRecord, TokenEntry } from '../core/records';
import { state } from '../state/state';
import { ask } from './ask';
import { cameraMoves } from './cameraMoves';
import { endLogin } from './endLogin';
import { loadSystem, tellOfNoAccess } from './loadSystem';
import { beginStep, isCurrent, progressOf } from './progress';

/** What proves who the user is. `kept` is what the web service keeps for the system. */
export type Proof =
  | ({ by: 'token' } & Pick<TokenEntry, 'username' | 'token'>)
  | { by: 'kept' }
  /** `isCorrectedInPlace`: the user can type them again where they were typed, and isn't asked in a dialog. */
  | { by: 'password'; username: string; password: string; isCorrectedInPlace?: true };

/** Logs in to a system and loads it. One that refuses the proof is asked about; a log-in that holds stays until then. */
export async function logIn(system: SystemRecord, proof: Proof): Promise<void> {
  const { server } = system;
  if (progressOf(system) === 'loggingIn') endLogin(system); // the other log-in would answer as well
  const earlier = server.isLoggedIn() ? server.withSession(server.sessionId) : undefined;
  const step = beginStep(system, 'loggingIn');
  const isWanted = () => isCurrent(system, step);
  const isTyped = proof.by === 'password';
  const answer = await ask<[Server, string]>(isTyped ? 'urgent' : 'logIn', isWanted, (callback) =>
    send(server, proof, callback),
  );
  if (!answer || !isWanted()) return;
  const [status, , token] = answer;

  if (status.success) {
    earlier?.endSession();
    cameraMoves.repeatStops(); // the lost session may have left a camera on the move
    if (token || isTyped) keepToken(server, token);
    await loadSystem(system, 'urgent');
    if (isTyped && progressOf(system) === 'failed') tellOfNoAccess(server);
    return;
  }
  publish('loginServerResponse', status, server.id);
  const isCorrectedInPlace = isTyped && proof.isCorrectedInPlace;
  if (isRefusal(status) && !isCorrectedInPlace) {
    askForPassword(system);
    return;
  }
  beginStep(system, system.loaded ? 'loaded' : 'failed');
  if (isTyped && !isRefusal(status)) tellOfNoAccess(server);
}

function send(server: Server, proof: Proof, callback: Callback<[server: Server, token: string]>): void {
  if (proof.by === 'token') server.loginToken(callback, proof.username, proof.token);
  else if (proof.by === 'kept') server.loginStoredCredentials(callback);
  else {
    const isAskedEachTime = state.localStorageInfo.prompt.includes(server.id);
    server.login(callback, proof.username, proof.password, !isAskedEachTime);
  }
}

/** Whether the system has turned the user down, and not merely failed to answer. */
const isRefusal = ({ errorCode, errorText, isPresumed }: ResponseStatus): boolean =>
  (errorCode === serverLoginError.invalidCredentials && !isPresumed) || errorText === errors.jsonLoginFailed;

/** Has the user asked for a name and a password. The system waits for them, unless it is loaded already. */
export function askForPassword(system: SystemRecord): void {
  const { id, name, detailInfo } = system.server;
  beginStep(system, system.loaded ? 'loaded' : 'asking');
  publish('displayLoginCredentialsDialog', detailInfo?.address || name, detailInfo?.port ?? '', id);
}

/** Keeps what the next start logs in with, unless the user wants to be asked each time. */
function keepToken({ id, username }: Server, token: string | undefined): void {
  const { localStorageInfo } = state;
  const others = localStorageInfo.token.filter(({ serverId }) => serverId !== id);
  const isKept = token && !localStorageInfo.prompt.includes(id);
  const entries = isKept ? [...others, { serverId: id, username, token }] : others;
  localStorageInfo.token.splice(0, localStorageInfo.token.length, ...entries);
  publish('updateLocalStorage', localStorageInfo);
  publish('restoreSavedUiState');
}
