/*
 * Sorts the states and alarms that a sensor reports into kinds of attention, by looking them up in
 * two lists. `report` in `sensorStates.ts` asks for them before and after a change, and passes on
 * only what is new.
 */
import {
  securityIntegrationsSensorAlarm as alarms,
  securityIntegrationsSensorState as states,
} from '../../www/scripts/api-v2/head/securityIntegrationsTypes';
import type { SensorStates } from '../steering';

/** What a sensor wants of people: an alarm has somebody look at once, an alert tells that it isn't as usual. */
export type Attention = 'alarm' | 'alert';

const ALARMING: readonly number[] = [
  states.doorForcedOpen,
  states.inputAlarmed,
  states.intrusionAlarmed,
  states.zoneAlarm,
];

const ALERTING: readonly number[] = [
  states.unlocked,
  states.doorOpenTooLong,
  states.lockFailure,
  states.readerAccessDenied,
  states.rexDenied,
  states.preArm,
  states.preDisarm,
  states.inputNotSupervised,
  states.notMonitoring,
  states.stateError,
];

export function attentionOf({ status, alarm }: SensorStates): Attention[] {
  const isAlarm =
    status.some((state) => ALARMING.includes(state)) ||
    alarm.some((kind) => kind !== alarms.none && kind !== alarms.doorOpenTooLong);
  // A door's alarm for being open too long counts here and not above, so
  // `[alarms.doorOpenTooLong]` without any states gives `['alert']`.
  const isAlert = status.some((state) => ALERTING.includes(state)) || alarm.includes(alarms.doorOpenTooLong);
  return [...(isAlarm ? (['alarm'] as const) : []), ...(isAlert ? (['alert'] as const) : [])];
}
