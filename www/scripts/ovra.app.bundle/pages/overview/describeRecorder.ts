import type * as KZWEB2 from '../../../api-v2';
import { getServerStatus } from '../../libs/aggregators/Server';
import { getServerKey } from '../../libs/StoreUtils';
import ServerStore from '../../stores/ServerStore';
import { ConnectionText, type ConnectionType, ConnectionTypes } from '../../types/ConnectionTypes';
import type { ConnectionState } from './Connection';

export function describeRecorder(server: KZWEB2.Server): ConnectionState {
  const status = getStatus(server);
  return { text: ConnectionText[status], tone: 'busy', ...details[status] };
}

/** Nobody logs in again by himself yet when a session has ended: the user has to be told. */
function getStatus(server: KZWEB2.Server): ConnectionType {
  const status = getServerStatus(server);
  const isConnected = status === ConnectionTypes.connected || status === ConnectionTypes.connectedWithErrors;
  const isLost = ServerStore.getInvalidSessionServers().includes(getServerKey(server));
  return isConnected && isLost ? ConnectionTypes.connectionFailed : status;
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
  [ConnectionTypes.connectionFailed]: {
    tone: 'error',
    advice: KZ.N_('The recorder does not answer any more, or has ended the session.'),
    remedy: 'tryAgain',
  },
  [ConnectionTypes.connected]: { tone: 'good' },
  [ConnectionTypes.connectedWithErrors]: {
    tone: 'error',
    advice: KZ.N_('Not everything could be fetched from the recorder.'),
    remedy: 'tryAgain',
  },
};
