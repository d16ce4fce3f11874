import type * as KZWEB2 from '../../../../api-v2';
import APIFetchStore from '../../../stores/APIFetchStore';
import { getServerStatus } from '../../../stores/aggregators/Server';
import { getServiceStatus, hasListedServers } from '../../../stores/aggregators/Service';
import ServerStore from '../../../stores/ServerStore';
import { APIFetchState } from '../../../types/APIFetchState';
import { type ConnectionType, ConnectionTypes } from '../../../types/ConnectionTypes';
import {
  ServiceConnectionState,
  type ServiceConnectionStateType,
} from '../../../types/ServiceConnectionState';

/*
 * How recorders and web services are doing, as these pages show it. What waits for its turn counts as connecting: a
 * tap on something "Disabled" would switch on what the start is about to connect.
 */

export function getServerState(server: KZWEB2.Server): ConnectionType {
  const status = getServerStatus(server);
  const isInLine = status === ConnectionTypes.disabled && ServerStore.isEnabled(server);
  return isInLine ? ConnectionTypes.connecting : status;
}

export function getServiceState(service: KZWEB2.Service): ServiceConnectionStateType {
  const status = getServiceStatus(service);
  const { connecting, error } = ServiceConnectionState;
  // After a silent address, the others are tried.
  const isStillTrying = status === error && !hasListedServers(service) && isAsking(service);
  return isStillTrying ? connecting : status;
}

const isAsking = (service: KZWEB2.Service) =>
  Object.values(APIFetchStore.getAPIFetchStates(service) ?? {}).includes(APIFetchState.started);
