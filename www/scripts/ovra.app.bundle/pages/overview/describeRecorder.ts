import type * as KZWEB2 from '../../../api-v2';
import { getServerStatus } from '../../libs/aggregators/Server';
import { ConnectionText, ConnectionTypes } from '../../types/ConnectionTypes';
import type { ConnectionState } from './Connection';

export function describeRecorder(server: KZWEB2.Server): ConnectionState {
  const status = getServerStatus(server);
  return { text: KZ._(ConnectionText[status]), ...explain(status) };
}

function explain(status: ReturnType<typeof getServerStatus>): Omit<ConnectionState, 'text'> {
  switch (status) {
    case ConnectionTypes.connected:
      return { tone: 'good' };
    case ConnectionTypes.connectedWithErrors:
      return {
        tone: 'error',
        advice: KZ._('Some of what the recorder holds did not arrive.'),
        remedy: 'tryAgain',
      };
    case ConnectionTypes.loginRequired:
      return { tone: 'attention', remedy: 'logIn' };
    case ConnectionTypes.invalidCredentials:
      return { tone: 'error', advice: KZ._('Check the user name and the password.'), remedy: 'logIn' };
    case ConnectionTypes.loginFailed:
      return {
        tone: 'error',
        advice: KZ._('The recorder may be switched off or busy. Try again in a moment.'),
        remedy: 'tryAgain',
      };
    case ConnectionTypes.disabled:
      return { tone: 'off', remedy: 'switchOn' };
    default:
      return { tone: 'busy' };
  }
}
