import type { Server } from '../../../api-v2/Server';
import { publish } from '../../core/bus';
import type { SystemRecord } from '../../core/records';
import { checkForToken } from '../../state/queries';
import { state } from '../../state/state';
import { progressOf } from '../../systems/connectSystem';
import { logIn } from '../../systems/logIn';

/**
 * How the client logs in to a system: with the access of the web service, with what the user types each time, or with a user
 * name and a password that were typed once.
 */
export type LoginChoice = 'passthrough' | 'prompt' | 'credentials';

/** Whether the web service has a way into a system. */
export const hasPassthrough = ({ loginRequired, canAutoLogin }: Server): boolean =>
  !loginRequired || canAutoLogin;

/** The choice that holds for a system. A log-in of the user's own goes before the access of the web service. */
export function choiceFor(server: Server): LoginChoice {
  const { id, loginRequired } = server;
  const { prompt, passthrough } = state.localStorageInfo;
  if (prompt.includes(id)) return 'prompt';
  const hasOwn = checkForToken(id) && (loginRequired || !passthrough.includes(id));
  return !hasOwn && hasPassthrough(server) ? 'passthrough' : 'credentials';
}

/** The token of an earlier log-in stays until what the user types is accepted. */
export function storeChoice({ id, canAutoLogin }: Server, choice: LoginChoice): void {
  const { localStorageInfo } = state;
  const usesKept = choice === 'passthrough' && canAutoLogin;
  setListed(localStorageInfo.prompt, id, choice === 'prompt');
  setListed(localStorageInfo.passthrough, id, choice === 'passthrough' && !usesKept);
  if (usesKept || choice !== 'passthrough') setListed(localStorageInfo.autoLogin, id, false);
  if (!usesKept && choice !== 'credentials') dropTokens(id);
  publish('updateLocalStorage', localStorageInfo);
}

/** The web service keeps what the system was logged in to with, so every start can do the same. */
export function storeAutomaticLogin({ id }: Server): void {
  const { localStorageInfo } = state;
  setListed(localStorageInfo.autoLogin, id, false);
  setListed(localStorageInfo.autoLogin, id, true);
  dropTokens(id);
  publish('updateLocalStorage', localStorageInfo);
}

/** Logs in with what the web service keeps, and has every start do the same. */
export async function logInWithKept(system: SystemRecord): Promise<void> {
  await logIn(system, { by: 'kept' });
  if (progressOf(system) === 'loaded') storeAutomaticLogin(system.server);
}

/** The lists are changed in place, since others hold them. */
function setListed(list: string[], id: string, isListed: boolean): void {
  const index = list.indexOf(id);
  if (isListed === index >= 0) return;
  if (isListed) list.push(id);
  else list.splice(index, 1);
}

function dropTokens(id: string): void {
  const { token } = state.localStorageInfo;
  const others = token.filter(({ serverId }) => serverId !== id);
  token.splice(0, token.length, ...others);
}
