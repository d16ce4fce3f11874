import { steadyNow } from '@brinmoor/chain';
import type * as KZWEB2 from '../../../api-v2';
import { hasSensorStateUpdated } from '../../libs/securityIntegrations/SecurityIntegrationsUtils';
import type { AnsweredAction } from '../../types/SecurityIntegrations';
import { getDeviceSensorKey, isOwnedBy } from '../../types/StoreUtils';

/*
 * The actions of sensors that were answered, by the key of the sensor. Each keeps its sensor busy until a list tells how that
 * stands after the answer, and stays until the sensor shows what was asked of it.
 */

type Sensor = KZWEB2.SecurityIntegrationsDeviceSensor;
export type AnsweredActions = Readonly<Record<string, AnsweredAction>>;

/** Milliseconds after which a sensor that doesn't show what was done to it is believed all the same. */
const PATIENCE = 10_000;

export const noteAnswer = (
  actions: AnsweredActions,
  sensor: Sensor,
  action: number,
  isRefused: boolean,
): AnsweredActions => ({
  ...actions,
  [getDeviceSensorKey(sensor)]: { action, time: steadyNow(), isRefused },
});

/**
 * What the sensors of a device do after a new list of them. One that was asked for before an answer tells nothing of it.
 *
 * @param sensors nothing when the list has failed
 * @param askedAt on the clock of `steadyNow`
 */
export function compareWithList(
  actions: AnsweredActions,
  deviceKey: string,
  sensors: readonly Sensor[] = [],
  askedAt = steadyNow(),
): AnsweredActions {
  const compared = Object.entries(actions).map(([key, answered]) => {
    const sensor = sensors.find((each) => getDeviceSensorKey(each) === key);
    return [key, isOwnedBy(key, [deviceKey]) ? compare(answered, sensor, askedAt) : answered] as const;
  });
  if (compared.every(([key, answered]) => answered === actions[key])) return actions;
  return Object.fromEntries(
    compared.filter((each): each is [string, AnsweredAction] => each[1] !== undefined),
  );
}

/** What is left of an action after a list, in which the sensor may be missing: nothing once it is over. */
function compare(
  answered: AnsweredAction,
  sensor: Sensor | undefined,
  askedAt: number,
): AnsweredAction | undefined {
  const { action, time, isRefused, isOverdue } = answered;
  if (askedAt < time) return answered;
  const isShown = sensor !== undefined && hasSensorStateUpdated(sensor, action);
  if (isShown || isRefused || askedAt - time > PATIENCE) return undefined;
  return isOverdue ? answered : { ...answered, isOverdue: true };
}
