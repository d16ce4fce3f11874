import type { SystemEntry } from '../core/records';
import { _ } from '../core/texts';
import { state } from '../state/state';
import { progressOf } from '../systems/connectSystem';

/** The class says how the status looks, the text what it means. */
export type ConnectionStatus = {
  is: 'connected' | 'connecting' | 'notconnected' | 'logincanceled' | 'loginfailed' | 'disconnectedbyuser';
  text: string;
};

/** How a system's connection stands, and why. */
export function connectionStatusOf({ instance, ...flags }: SystemEntry): ConnectionStatus {
  const progress = progressOf(instance);
  if (progress === 'loggingIn' || progress === 'loading') return { is: 'connecting', text: _('Connecting…') };
  if (flags.loginCanceled) return { is: 'logincanceled', text: _('Login canceled by user.') };
  if (flags.loginError) return { is: 'loginfailed', text: _('Login failed. Invalid username/password.') };
  const status = statusOfChoice(instance.server.id, instance.loaded, flags.loginFailed);
  if (!flags.configError) return status;
  return { ...status, text: _('Server connection error. Check server configuration.') };
}

function statusOfChoice(id: string, isLoaded: boolean, hasFailed: boolean): ConnectionStatus {
  if (!state.localStorageInfo.enabled.includes(id)) {
    return { is: 'disconnectedbyuser', text: _('Disconnected by user.') };
  }
  if (hasFailed || !isLoaded) return { is: 'notconnected', text: _('Not Connected.') };
  return { is: 'connected', text: _('Connected') };
}
