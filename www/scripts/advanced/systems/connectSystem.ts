import { type LinkState, Repetition } from '@brinmoor/chain';
import { tryAnew } from '@brinmoor/chain/sendInTurn';
import { formatString } from '@brinmoor/localization/formatString';
import { publish, subscribe } from '../core/bus';
import { maximumEnabledServers } from '../core/limits';
import type { SystemEntry, SystemRecord } from '../core/records';
import { _ } from '../core/texts';
import { showAlert } from '../kit/modal/showAlert';
import { getLoadedSystems, getSystem, isAutomatic } from '../state/queries';
import { state } from '../state/state';
import { loadSystem } from './loadSystem';
import {
  type Asker,
  askForPassword,
  findNewToken,
  findProof,
  forgetRefusal,
  isRefused,
  logIn,
} from './logIn';
import { beginStep, followProgress, isUnderWay, type Progress, progressOf } from './progress';

export { followProgress, type Progress, progressOf } from './progress';

/**
 * Connects a system for the user, who has just asked for it: what it has refused before gets one more try, and they are told if it
 * has to wait for a place. What happens by itself calls `bringUp`.
 *
 * @param asker `screen` where they have pressed on what the screen lacks, and not on the system itself
 */
export function connectSystem(system: SystemRecord, asker: 'user' | 'screen' = 'user'): void {
  const { service, sessionId } = system.server;
  forgetRefusal(system);
  bringUp(system, asker);
  tryAnew(service.url(), sessionId);
  const isWaiting = progressOf(system) === 'failed'; // any attempt takes longer to fail
  if (isWaiting) tellOfLimit();
}

function tellOfLimit(): void {
  const text = _('Maximum servers enabled is {0}, please disable one or more servers and try again.');
  showAlert(formatString(text, [maximumEnabledServers]), _('Max Enabled Servers'));
}

/** Has a system loaded, after a log-in where one is needed. One that is already on the way goes on as it is. */
export function bringUp(system: SystemRecord, asker: Asker): void {
  if (!system.loaded && !isUnderWay(system) && !connectAlone(system, asker)) askForPassword(system);
}

/** Connects a system as far as that takes nobody. */
function connectAlone(system: SystemRecord, asker: Asker): boolean {
  const proof = findProof(system, asker);
  if (proof?.by === 'nothing') void loadSystem(system);
  else if (!proof || isRefused(system, proof)) return false;
  else if (proof.by === 'kept' && !hasPlaceFor(system)) beginStep(system, 'failed');
  else void logIn(system, proof);
  return true;
}

const linkStates: Readonly<Record<Progress, LinkState>> = {
  idle: 'notAsked',
  asking: 'refused',
  loggingIn: 'asking',
  loading: 'asking',
  loaded: 'known',
  failed: 'failed',
};

/** Connects every system again that has failed to answer, until it does. */
export function reconnectSystems(): void {
  const repetitions = new WeakMap<SystemRecord, Repetition>();
  followProgress((system) => {
    const known = repetitions.get(system);
    const repetition =
      known ??
      new Repetition({
        owner: system.server.id,
        getState: () => linkStates[progressOf(system)],
        ask: () => connectAlone(system, 'window') || beginStep(system, 'asking'),
      });
    repetitions.set(system, repetition);
    repetition.follow();
  });
  subscribe('retrieveLocalStorage', takeNewTokens);
}

/** What is typed in one window connects the others as well. */
function takeNewTokens(): void {
  for (const { instance: system } of state.serversInfo) {
    const newToken = progressOf(system) === 'asking' && findNewToken(system);
    if (!newToken) continue;
    publish('withdrawLoginQuestion', system.server.id);
    void logIn(system, newToken);
  }
}

/** Has whoever got into an open system as a guest, while the vault was closed, go on there with the log-in that it has brought. */
export function logInGuests(): void {
  const { token, enabled } = state.localStorageInfo;
  for (const entry of token) {
    const system = getSystem(entry.serverId);
    const isGuest = system?.server.username === '' && ['loading', 'loaded'].includes(progressOf(system));
    if (isGuest && enabled.includes(entry.serverId)) void logIn(system, { by: 'token', ...entry });
  }
}

/** Whether a system was connected before, and is tried again until it is so. Its cameras have stayed meanwhile. */
const isComingBack = (system: SystemRecord): boolean =>
  progressOf(system) === 'failed' && system.cameras.length > 0;

const isExpected = (system: SystemRecord): boolean => isUnderWay(system) || isComingBack(system);

/** Whether any system is about to be there. One that was lost may be away for good, and only counts as long as there is no other. */
export const isAnyExpected = (): boolean =>
  state.WSConnecting ||
  state.serversInfo.some(({ instance }) =>
    getLoadedSystems().length === 0
      ? isUnderWay(instance) || progressOf(instance) === 'failed'
      : isUnderWay(instance) && instance.cameras.length === 0,
  );

/**
 * Whether one more system may be logged in by itself, beside those that are, or are about to be. One that comes back has kept its
 * place.
 */
export function hasPlaceFor(system: SystemRecord): boolean {
  const counts = ({ instance }: SystemEntry) =>
    instance.loaded
      ? isAutomatic(instance.server)
      : isExpected(instance) && (instance.server.canAutoLogin || isAutomatic(instance.server));
  return isComingBack(system) || state.serversInfo.filter(counts).length < maximumEnabledServers;
}

/** Disconnects a system for the user, so that no start connects it by itself. One that asks each time goes on asking. */
export function disconnectSystem({ server: { id } }: SystemRecord): void {
  publish('logoutServer', id);
  const { localStorageInfo: choices } = state;
  const isAskedFor = choices.prompt.includes(id);
  if (!isAskedFor && !choices.autoLogin.includes(id)) return;
  if (isAskedFor) removeFrom(choices.token, ({ serverId }) => serverId === id);
  for (const list of [choices.passthrough, choices.autoLogin]) removeFrom(list, (listed) => listed === id);
  publish('updateLocalStorage', choices);
}

/** The lists are changed in place, since others hold them. */
const removeFrom = <Item>(list: Item[], isMeant: (item: Item) => boolean) =>
  list.splice(0, list.length, ...list.filter((item) => !isMeant(item)));
