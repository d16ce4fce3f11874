import type * as KZWEB2 from '../../../api-v2';
import { hasSensorStateUpdated } from '../../libs/securityIntegrations/SecurityIntegrationsUtils';
import type { ActiveSensorAction, SensorRequest } from '../../types/SecurityIntegrations';
import { getDeviceSensorKey, isOwnedBy } from '../../types/StoreUtils';

/* What keeps sensors busy, by the key of the sensor: from the send until a list tells what came of it. */

type Sensor = KZWEB2.SecurityIntegrationsDeviceSensor;
export type ActiveActions = Readonly<Record<string, ActiveSensorAction>>;

export function beginAction(actions: ActiveActions, request: SensorRequest): ActiveActions {
  const { sensor, action } = request;
  const isNothingNew = hasSensorStateUpdated(sensor, action);
  return { ...actions, [getDeviceSensorKey(sensor)]: { stage: 'sent', request, isNothingNew } };
}

/** The sensor stays busy until it is known how it stands by now. */
export function noteAnswer(actions: ActiveActions, sensor: Sensor): ActiveActions {
  const key = getDeviceSensorKey(sensor);
  const active = actions[key];
  if (!active) return actions;
  return { ...actions, [key]: { stage: 'answered', request: active.request, time: performance.now() } };
}

export function endAction(actions: ActiveActions, sensor: Sensor): ActiveActions {
  const { [getDeviceSensorKey(sensor)]: _ended, ...others } = actions;
  return others;
}

/**
 * What the sensors of a device do after a new list of them. One that was asked for before an answer tells nothing of it.
 *
 * @param sensors nothing when the list has failed
 * @param askedAt on the clock of `performance`
 */
export function compareWithList(
  actions: ActiveActions,
  deviceKey: string,
  sensors: readonly Sensor[] = [],
  askedAt = performance.now(),
): ActiveActions {
  let hasChanged = false;
  const compared = Object.entries(actions).flatMap(([key, active]): [string, ActiveSensorAction][] => {
    const isConcerned =
      active.stage === 'answered' ? askedAt >= active.time : hasNewlyShown(active, key, sensors);
    if (!isOwnedBy(key, [deviceKey]) || !isConcerned) return [[key, active]];
    hasChanged = true;
    return active.stage === 'answered' ? [] : [[key, { stage: 'shown', request: active.request }]];
  });
  return hasChanged ? Object.fromEntries(compared) : actions;
}

function hasNewlyShown(active: ActiveSensorAction, key: string, sensors: readonly Sensor[]): boolean {
  if (active.stage !== 'sent' || active.isNothingNew) return false;
  const sensor = sensors.find((each) => getDeviceSensorKey(each) === key);
  return sensor !== undefined && hasSensorStateUpdated(sensor, active.request.action);
}
