import * as KZWEB2 from '../../../api-v2';
import type { ItemId } from '../../../api-v2/ItemId';
import { sensorIsPartition, sensorIsZone } from './SecurityIntegrationsUtils';
import {
  canBeDisarmed,
  isActivated,
  isDisarmed,
  isPartitionNotReady,
  isReaderDisabled,
  isUnlocked,
  isUnsupervised,
  stateAllowsAction,
} from './sensorStates';

type Sensor = KZWEB2.SecurityIntegrationsDeviceSensor;

const actions = KZWEB2.securityIntegrationsSensorAction;

/** An action that a sensor can take now. */
export class AccessControlSensorActionData {
  /** @param actionType one of `KZWEB2.securityIntegrationsSensorAction` */
  constructor(
    readonly sensorId: ItemId,
    readonly sensorType: number,
    readonly actionType: number,
  ) {}
}

/** Of two actions that undo each other, the one that changes the present state. */
function findValidAction(sensor: Sensor, action: number): number | undefined {
  switch (action) {
    case actions.lock:
    case actions.unlock:
      return isUnlocked(sensor) ? actions.lock : actions.unlock;
    case actions.activate:
    case actions.deactivate:
      return isActivated(sensor) ? actions.deactivate : actions.activate;
    case actions.enableReader:
    case actions.disableReader:
      return isReaderDisabled(sensor) ? actions.enableReader : actions.disableReader;
    case actions.inputSupervised:
    case actions.inputUnsupervised:
      return isUnsupervised(sensor) ? actions.inputSupervised : actions.inputUnsupervised;
    case actions.arm:
    case actions.armAway:
    case actions.armStay:
    case actions.armNoEntryDelay:
      return isDisarmed(sensor) && !isPartitionNotReady(sensor) ? action : undefined;
    case actions.disarm:
      return canBeDisarmed(sensor) ? action : undefined;
    default:
      return undefined;
  }
}

/**
 * The actions that a sensor can take in its present state, in the order in which it lists them.
 *
 * @param parent what contains the sensor: a zone offers nothing while its partition isn't disarmed
 */
export function getValidSensorActions(
  sensor: Sensor,
  parent?: Sensor,
): readonly AccessControlSensorActionData[] {
  if (sensorIsZone(sensor) && parent && !isDisarmed(parent)) return [];
  if (sensorIsPartition(sensor) && !stateAllowsAction(sensor)) return [];
  const valid = sensor.availableActions.flatMap((action) => findValidAction(sensor, action) ?? []);
  return filterDuplicateSensorActions(
    valid.map((action) => new AccessControlSensorActionData(sensor.id, sensor.type, action)),
  );
}

/** Leaves out what an earlier sensor of the same type, or an earlier door, offers already. */
export function filterDuplicateSensorActions(
  offered: readonly AccessControlSensorActionData[],
): readonly AccessControlSensorActionData[] {
  const kept: AccessControlSensorActionData[] = [];
  for (const each of offered) {
    const isOfferedBefore = kept.some(
      ({ sensorType, actionType }) =>
        actionType === each.actionType &&
        (sensorType === KZWEB2.securityIntegrationsSensorType.door || sensorType === each.sensorType),
    );
    if (!isOfferedBefore) kept.push(each);
  }
  return kept;
}
