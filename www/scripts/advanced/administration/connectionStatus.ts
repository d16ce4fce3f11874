import { xor } from 'es-toolkit';
import { subscribe } from '../core/bus';
import type { SystemEntry } from '../core/records';
import { _ } from '../core/texts';
import { state } from '../state/state';
import { followProgress, progressOf } from '../systems/connectSystem';
import { refusalTextOf } from '../systems/refusalTextOf';

/** The class says how the status looks, the text what it means. */
export type ConnectionStatus = {
  is: 'connected' | 'connecting' | 'notconnected' | 'logincanceled' | 'loginfailed' | 'disconnectedbyuser';
  text: string;
};

/**
 * How a system's connection stands, and why. One that is loaded stays connected, also when somebody gives up another log-in
 * to it, or disconnects it in another window.
 */
export function connectionStatusOf({ instance, ...flags }: SystemEntry): ConnectionStatus {
  const progress = progressOf(instance);
  if (progress === 'loggingIn' || progress === 'loading') return { is: 'connecting', text: _('Connecting…') };
  if (instance.loaded) return { is: 'connected', text: _('Connected') };
  if (flags.loginCanceled) return { is: 'logincanceled', text: _('Login canceled by user.') };
  if (flags.loginError) return { is: 'loginfailed', text: refusalTextOf(flags) };
  const isWanted = state.localStorageInfo.enabled.includes(instance.server.id);
  const status: ConnectionStatus =
    isWanted || flags.loginFailed || progress === 'failed'
      ? { is: 'notconnected', text: _('Not Connected.') }
      : { is: 'disconnectedbyuser', text: _('Disconnected by user.') };
  return flags.configError
    ? { ...status, text: _('Server connection error. Check server configuration.') }
    : status;
}

/** Calls back whenever the connection of a system may stand differently, until the signal is aborted. */
export function followConnections(onChange: (systemId: string) => void, until: AbortSignal): void {
  followProgress(({ server }) => onChange(server.id), until);
  subscribe('serverLoaded', (id) => onChange(id), until);
  subscribe('serverLoggedOut', ({ server }) => onChange(server.id), until);
  subscribe('loginServerResponse', (_status, id) => onChange(id), until);
  subscribe('loginCanceled', (id) => onChange(id), until);
  const readWanted = () => [...state.localStorageInfo.enabled];
  let wanted = readWanted();
  const takeChoices = () => {
    const before = wanted;
    wanted = readWanted();
    for (const id of xor(before, wanted)) onChange(id);
  };
  subscribe('retrieveLocalStorage', takeChoices, until); // another window may have connected or disconnected some
}
