import type * as KZWEB2 from '../../../api-v2';
import { getServerStatus } from '../../libs/aggregators/Server';
import { ConnectionText, type ConnectionType, ConnectionTypes } from '../../types/ConnectionTypes';
import type { ConnectionState } from './Connection';

export function describeRecorder(server: KZWEB2.Server): ConnectionState {
  const status = getServerStatus(server);
  return { text: ConnectionText[status], tone: 'busy', ...details[status] };
}

const details: Partial<Record<ConnectionType, Omit<ConnectionState, 'text'>>> = {
  [ConnectionTypes.disabled]: { tone: 'off', remedy: 'switchOn' },
  [ConnectionTypes.loginRequired]: { tone: 'attention', remedy: 'logIn' },
  [ConnectionTypes.invalidCredentials]: {
    tone: 'error',
    advice: KZ.N_('Check the user name and the password.'),
    remedy: 'logIn',
  },
  [ConnectionTypes.loginFailed]: {
    tone: 'error',
    advice: KZ.N_('The recorder may be switched off or busy. Try again in a moment.'),
    remedy: 'tryAgain',
  },
  [ConnectionTypes.connected]: { tone: 'good' },
  [ConnectionTypes.connectedWithErrors]: {
    tone: 'error',
    advice: KZ.N_('Not everything could be fetched from the recorder.'),
    remedy: 'tryAgain',
  },
};
