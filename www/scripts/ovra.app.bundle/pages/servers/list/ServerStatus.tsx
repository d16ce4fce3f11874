import { ConnectionText, type ConnectionType, ConnectionTypes } from '../../../types/ConnectionTypes';
import { StatusLine, type Tone } from './StatusLine';
import { SystemAlertsLink } from './SystemAlertsLink';

/** All other states are failures. */
const TONES: Readonly<Partial<Record<ConnectionType, Tone>>> = {
  [ConnectionTypes.connected]: 'good',
  [ConnectionTypes.connectedWithErrors]: 'attention',
  [ConnectionTypes.loginRequired]: 'attention',
  [ConnectionTypes.disabled]: 'attention',
  [ConnectionTypes.connecting]: 'attention',
  [ConnectionTypes.performingLogin]: 'attention',
};

/** How a recorder is doing. */
export const ServerStatus = ({ status = ConnectionTypes.unknown }: { status?: ConnectionType }) => (
  <>
    <StatusLine tone={TONES[status] ?? 'bad'}>{KZ._(ConnectionText[status])}</StatusLine>
    {status === ConnectionTypes.connectedWithErrors && <SystemAlertsLink />}
  </>
);
