import type * as KZWEB2 from '../../../../api-v2';
import { getServerStatus } from '../../../stores/aggregators/Server';
import ServerStore from '../../../stores/ServerStore';
import { type ConnectionType, ConnectionTypes } from '../../../types/ConnectionTypes';

/**
 * How a recorder is doing, as these pages show it. One that waits for its turn counts as connecting: a tap on something
 * "Disabled" would switch on what is about to be connected.
 */
export function getServerState(server: KZWEB2.Server): ConnectionType {
  const status = getServerStatus(server);
  const isInLine = status === ConnectionTypes.disabled && ServerStore.isEnabled(server);
  return isInLine ? ConnectionTypes.connecting : status;
}
