import { steadyNow } from '@brinmoor/chain';
import type * as KZWEB2 from '../../../api-v2';
import { hasSensorStateUpdated } from '../../libs/securityIntegrations/SecurityIntegrationsUtils';
import type { ActiveSensorAction, SensorRequest } from '../../types/SecurityIntegrations';
import { getDeviceSensorKey, isOwnedBy } from '../../types/StoreUtils';

/*
 * The actions that were sent to sensors and aren't over yet, by the key of the sensor. Each keeps its sensor busy until a
 * list tells how that stands after the answer, and stays until the sensor shows what was asked of it.
 */

type Sensor = KZWEB2.SecurityIntegrationsDeviceSensor;
export type ActiveActions = Readonly<Record<string, ActiveSensorAction>>;

/** Milliseconds after which a sensor that doesn't show what was done to it is believed all the same. */
const PATIENCE = 10_000;

export function beginAction(actions: ActiveActions, request: SensorRequest): ActiveActions {
  const { sensor, action } = request;
  const isNothingNew = hasSensorStateUpdated(sensor, action);
  return { ...actions, [getDeviceSensorKey(sensor)]: { stage: 'sent', request, isNothingNew } };
}

/** The sensor stays busy until it is known how it stands by now. */
export function noteAnswer(actions: ActiveActions, sensor: Sensor, isRefused: boolean): ActiveActions {
  const key = getDeviceSensorKey(sensor);
  const active = actions[key];
  if (!active) return actions;
  const answered = {
    stage: 'answered',
    request: active.request,
    time: steadyNow(),
    isRefused,
  } as const;
  return { ...actions, [key]: answered };
}

export function endAction(actions: ActiveActions, sensor: Sensor): ActiveActions {
  const { [getDeviceSensorKey(sensor)]: _ended, ...others } = actions;
  return others;
}

/**
 * What the sensors of a device do after a new list of them. One that was asked for before an answer tells nothing of it.
 *
 * @param sensors nothing when the list has failed
 * @param askedAt on the clock of `steadyNow`
 */
export function compareWithList(
  actions: ActiveActions,
  deviceKey: string,
  sensors: readonly Sensor[] = [],
  askedAt = steadyNow(),
): ActiveActions {
  const compared = Object.entries(actions).map(([key, active]) => {
    const sensor = sensors.find((each) => getDeviceSensorKey(each) === key);
    return [key, isOwnedBy(key, [deviceKey]) ? compare(active, sensor, askedAt) : active] as const;
  });
  if (compared.every(([key, active]) => active === actions[key])) return actions;
  return Object.fromEntries(
    compared.filter((each): each is [string, ActiveSensorAction] => each[1] !== undefined),
  );
}

/** What is left of an action after a list, in which the sensor may be missing: nothing once it is over. */
function compare(
  active: ActiveSensorAction,
  sensor: Sensor | undefined,
  askedAt: number,
): ActiveSensorAction | undefined {
  const { stage, request } = active;
  const isShown = sensor !== undefined && hasSensorStateUpdated(sensor, request.action);
  if (stage === 'sent') return isShown && !active.isNothingNew ? { stage: 'shown', request } : active;
  if (stage === 'shown' || askedAt < active.time) return active;
  const isRefused = stage === 'answered' && active.isRefused;
  if (isShown || isRefused || askedAt - active.time > PATIENCE) return undefined;
  return stage === 'awaited' ? active : { stage: 'awaited', request, time: active.time };
}
