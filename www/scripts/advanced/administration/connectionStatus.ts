import type { SystemEntry, SystemRecord } from '../core/records';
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
  const status = statusOfChoice(instance);
  if (!flags.configError) return status;
  return { ...status, text: _('Server connection error. Check server configuration.') };
}

/** What another window has disconnected may still be loaded in this one. */
function statusOfChoice({ server, loaded }: SystemRecord): ConnectionStatus {
  if (loaded) return { is: 'connected', text: _('Connected') };
  if (state.localStorageInfo.enabled.includes(server.id)) {
    return { is: 'notconnected', text: _('Not Connected.') };
  }
  return { is: 'disconnectedbyuser', text: _('Disconnected by user.') };
}
