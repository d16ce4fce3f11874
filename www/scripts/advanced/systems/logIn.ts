import { Repetition } from '@brinmoor/chain';
import { formatString } from '@brinmoor/localization/formatString';
import { isRefusal } from '../../api-v2/request/answers';
import type { Callback } from '../../api-v2/request/call';
import type { Server } from '../../api-v2/Server';
import { awaitRecorder } from '../../api-v2/server/awaitRecorder';
import { getRefusalReason } from '../../api-v2/server/login';
import { publish } from '../core/bus';
import type { SystemRecord, TokenEntry } from '../core/records';
import { _ } from '../core/texts';
import { showAlert } from '../kit/modal/showAlert';
import { getServerInfo } from '../state/queries';
import { state } from '../state/state';
import { ask } from './ask';
import { endLogin } from './endLogin';
import { resumeMoves } from './endMoves';
import { forgetUser, switchOffHeld } from './forgetUser';
import { loadSystem } from './loadSystem';
import { beginStep, isCurrent, progressOf, type Step } from './progress';
import { believeLists } from './systemLists';

/** What proves who the user is. `kept` is what the web service keeps for the system. */
export type Proof =
  | ({ by: 'token' } & Pick<TokenEntry, 'username' | 'token'>)
  | { by: 'kept' }
  /**
   * `isCorrectedInPlace`: the user can type them again where they were typed, and isn't asked in a dialog. `isAccepted`: they have
   * let the user in before, and nothing is kept for the next start any more.
   */
  | { by: 'password'; username: string; password: string; isCorrectedInPlace?: true; isAccepted?: true };

/**
 * Who wants a system connected: the user, who has pressed on it; a start; what the screen is to show, which may come from an
 * address; or this window, which has had it before.
 */
export type Asker = 'user' | 'start' | 'screen' | 'window';

/**
 * What this window logs in to each system with, whatever another one does. It is sent again after a failure, and when the session
 * is lost, but never once it was refused.
 */
const own = new WeakMap<SystemRecord, Proof>();

/** What each system has refused of that which gets it connected without anybody. It isn't sent again by itself. */
const refused = new WeakMap<SystemRecord, Proof>();

/** Tells a token from the next one. */
const nameOf = (proof: Proof | undefined) => (proof?.by === 'token' ? proof.token : proof?.by);

/** Gives what a system has refused another try, as the user wishes. */
export const forgetRefusal = (system: SystemRecord): boolean => refused.delete(system);

/**
 * What this window may use to get a system connected without anybody. There is none where a password has to be typed, or where
 * the start is to leave a system alone. `nothing`: the system is open to all.
 */
export function findProof(system: SystemRecord, asker: Asker): Proof | { by: 'nothing' } | undefined {
  const proof = own.get(system);
  if (proof) return proof;
  const { id, canAutoLogin, loginRequired } = system.server;
  const { prompt, token, autoLogin, enabled } = state.localStorageInfo;
  const isConnected = enabled.includes(id);
  if (!prompt.includes(id) && (isConnected || asker !== 'start')) {
    const entry = token.find(({ serverId }) => serverId === id);
    // Once somebody has disconnected a system, only a press uses their log-in again. Nor is it this window's, if it never had it.
    const isOffered = asker === 'user' || (isConnected && asker !== 'window');
    if (entry && isOffered) return { by: 'token', ...entry };
    if (canAutoLogin) return { by: 'kept' };
    if (!loginRequired) return { by: 'nothing' };
  }
  return canAutoLogin && autoLogin.includes(id) ? { by: 'kept' } : undefined;
}

export const isRefused = (system: SystemRecord, proof: Proof): boolean =>
  nameOf(refused.get(system)) === nameOf(proof);

/** What the same user may have been given in another window, for a system that has refused what this one has. */
export function findNewToken(system: SystemRecord): Proof | undefined {
  const proof = findProof(system, 'start');
  if (proof?.by !== 'token' || isRefused(system, proof)) return undefined;
  const before = refused.get(system);
  const isOfAnother = before?.by === 'token' && before.username !== proof.username;
  return isOfAnother ? undefined : proof;
}

/** Logs in to a system and loads it. One that refuses the proof is asked about; a log-in that holds stays until then. */
export async function logIn(system: SystemRecord, proof: Proof): Promise<void> {
  const { server } = system;
  if (progressOf(system) === 'loggingIn') endLogin(system); // the other log-in would answer as well
  const earlier = server.isLoggedIn() ? server.withSession(server.sessionId) : undefined;
  const step = beginStep(system, 'loggingIn');
  const isWanted = () => isCurrent(system, step);
  const isTyped = proof.by === 'password';
  const isNew = isTyped && own.get(system) !== proof;
  if (!system.loaded) own.set(system, proof); // or else what holds counts until the answer
  const answer = await ask<[Server, string]>(isNew ? 'urgent' : 'logIn', isWanted, (callback) =>
    send(server, proof, callback),
  );
  if (!answer || !isWanted()) return;
  const [status, , token] = answer;

  if (status.success) {
    const isOfAnother = earlier && earlier.username.toLowerCase() !== server.username.toLowerCase();
    if (isOfAnother) {
      switchOffHeld(system);
      forgetUser(system, 'loggingIn');
    }
    earlier?.endSession();
    resumeMoves(server);
    if (isNew) believeLists(system);
    const accepted = isTyped ? ({ ...proof, isAccepted: true } as const) : proof;
    own.set(system, token ? { by: 'token', username: server.username, token } : accepted);
    if (isTyped ? !proof.isAccepted : token && startsAs(server)) keepToken(server, token);
    await loadSystem(system, 'urgent');
    if (isNew && progressOf(system) === 'failed') tellOfNoAccess(server);
    return;
  }
  publish('loginServerResponse', status, server.id);
  const isTurnedDown = isRefusal(status) && (await isThere(server, isWanted));
  if (!isWanted()) return;
  if (!isTurnedDown) {
    beginStep(system, system.loaded ? 'loaded' : 'failed');
    if (isNew) tellOfNoAccess(server);
    return;
  }
  if (own.get(system) === proof) own.delete(system);
  if (!isTyped) {
    refused.set(system, proof);
    const newToken = findNewToken(system);
    if (newToken) return logIn(system, newToken);
  }
  const isCorrectedInPlace = isTyped && proof.isCorrectedInPlace;
  const next = isCorrectedInPlace
    ? beginStep(system, system.loaded ? 'loaded' : 'asking')
    : askForPassword(system);
  if (next.is === 'asking' && getRefusalReason(status)) logInOnceBack(system, proof, next);
}

/** What the user has typed isn't sent any more once they have closed the question that came after that. */
function logInOnceBack(system: SystemRecord, proof: Proof, asking: Step): void {
  const { server } = system;
  const isCanceled = () => proof.by === 'password' && getServerInfo(server)?.loginCanceled;
  const isWanted = () => isCurrent(system, asking) && !isCanceled();
  awaitRecorder(server, {
    repeat: (getState, ask) => new Repetition({ owner: server.id, getState, ask }),
    isWanted,
    onBack() {
      publish('withdrawLoginQuestion', server.id);
      forgetRefusal(system);
      void logIn(system, proof);
    },
  });
}

/** Whether the web service still has a system. It refuses a log-in to any other, too, and then no password helps. */
async function isThere({ id, service }: Server, isWanted: () => boolean): Promise<boolean> {
  const answer = await ask<[readonly Server[]]>('logIn', isWanted, (callback) =>
    service.getServers(callback),
  );
  return answer?.[1]?.some((listed) => listed.id === id) ?? true;
}

/** Says so to whoever has just typed a password. All others see it where they look for the system. */
const tellOfNoAccess = ({ name }: Server): void =>
  showAlert(formatString(_('You cannot access {0} right now.'), [name]));

/** After the user has disconnected a system, only they connect it again, and everything gets another try. */
export function forgetProofs(system: SystemRecord): void {
  own.delete(system);
  forgetRefusal(system);
}

function send(server: Server, proof: Proof, callback: Callback<[server: Server, token: string]>): void {
  if (proof.by === 'token') server.loginToken(callback, proof.username, proof.token);
  else if (proof.by === 'kept') server.loginStoredCredentials(callback);
  else {
    const isAskedEachTime = state.localStorageInfo.prompt.includes(server.id);
    server.login(callback, proof.username, proof.password, !isAskedEachTime && !proof.isAccepted);
  }
}

/** Has the user asked for a name and a password. The system waits for them, unless it is loaded already. */
export function askForPassword(system: SystemRecord): Step {
  const { id, name, detailInfo } = system.server;
  const step = beginStep(system, system.loaded ? 'loaded' : 'asking');
  publish('displayLoginCredentialsDialog', detailInfo?.address || name, detailInfo?.port ?? '', id);
  return step;
}

/** Whether the next start logs in as this user. Somebody else may have typed their password since, in another window. */
const startsAs = ({ id, username }: Server): boolean =>
  state.localStorageInfo.token.some((entry) => entry.serverId === id && entry.username === username);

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
