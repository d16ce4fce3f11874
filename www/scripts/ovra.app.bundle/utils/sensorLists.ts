import type * as KZWEB2 from '../../api-v2';
import SecurityIntegrationsActions from '../actions/SecurityIntegrationsActions';
import { getQuestionAge, stateKeys } from '../libs/stateReports';
import APIFetchStore, { type CallReference } from '../stores/APIFetchStore';
import { APIFetchState } from '../types/APIFetchState';

/* When it is time to ask again how devices and their sensors are doing. */

/** Milliseconds that lie between two requests for the same list, whoever wants it. */
const INTERVAL = 1000;

/** Milliseconds after which a request that has had no answer holds back the next one no longer: then its time is over. */
const PATIENCE = { devices: 30_000, sensors: 10_000 };

export const isDeviceListDue = (server: KZWEB2.Server): boolean =>
  isDue(stateKeys.devices(server), server, SecurityIntegrationsActions.fetchDevices, PATIENCE.devices);

export const isSensorListDue = (device: KZWEB2.SecurityIntegrationsDevice): boolean =>
  isDue(stateKeys.sensors(device), device, SecurityIntegrationsActions.fetchSensors, PATIENCE.sensors);

function isDue(key: string, source: object, call: CallReference, patience: number): boolean {
  const isUnderWay = APIFetchStore.getAPIFetchState(source, call) === APIFetchState.started;
  return getQuestionAge(key) >= (isUnderWay ? patience : INTERVAL);
}
