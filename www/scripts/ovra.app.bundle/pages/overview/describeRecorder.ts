import type * as KZWEB2 from '../../../api-v2';
import { getServerStatus } from '../../libs/aggregators/Server';
import { ConnectionText, type ConnectionType, ConnectionTypes } from '../../types/ConnectionTypes';
import type { ConnectionState } from './StateText';

const looks: Partial<Record<ConnectionType, Omit<ConnectionState, 'text'>>> = {
  [ConnectionTypes.connected]: { tone: 'good' },
  [ConnectionTypes.connectedWithErrors]: { tone: 'attention' },
  [ConnectionTypes.loginRequired]: { tone: 'attention', remedy: 'logIn' },
  [ConnectionTypes.loginFailed]: { tone: 'error', remedy: 'logIn' },
  [ConnectionTypes.invalidCredentials]: { tone: 'error', remedy: 'logIn' },
};

export function describeRecorder(server: KZWEB2.Server): ConnectionState {
  const status = getServerStatus(server);
  return { text: KZ._(ConnectionText[status]), tone: 'calm', ...looks[status] };
}
