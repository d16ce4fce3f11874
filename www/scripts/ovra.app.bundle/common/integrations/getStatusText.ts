import * as KZWEB2 from '../../../api-v2';
import { StatusTypes } from '../../libs/securityIntegrations/SecurityIntegrationsStatusTypes';
import { isAlarmed, isAlerted } from '../../libs/securityIntegrations/sensorStates';
import { getAccessControlStatus, getSensorReports } from '../../libs/securityIntegrations/sensorTexts';
import { dateTimeText, formatString, timeText } from '../../libs/UiUtils';
import { follow } from '../../stores/aggregators/follow';
import { findOpenLock, getOldStateTime, isChanging } from '../../stores/aggregators/SecurityIntegrations';
import TapStore from '../../stores/TapStore';

/** Something with a state that people rely on. */
export type StatefulItem = KZWEB2.SecurityIntegrationsDeviceSensor | KZWEB2.Trigger;

/** What a state calls for, where that is known. */
export type StatusTone = 'normal' | 'alerted' | 'alarmed' | 'unknown';

/** States that say the same however old they are. */
const TIMELESS: readonly string[] = [StatusTypes.STATUS_DISABLED, StatusTypes.STATUS_UNKNOWN];

/** What the state of a sensor or a soft trigger reads, translated. One that isn't the present state says how old it is. */
export function getStatusText(item: StatefulItem): string {
  const text = item instanceof KZWEB2.Trigger ? describeTrigger(item) : getAccessControlStatus(item);
  return getStates(item).every((state) => TIMELESS.includes(state)) ? text : withAge(text, item);
}

/** Puts behind a translated state how old it is, unless it is the present one. */
export function withAge(text: string, item: StatefulItem | KZWEB2.SecurityIntegrationsDevice): string {
  const time = getOldStateTime(item);
  if (time === undefined) return text;
  if (time === 0) return unknownText();
  return formatString(KZ._('{0} (as of {1})'), [text, momentText(new Date(time))]);
}

export function getStatusTone(item: StatefulItem): StatusTone {
  const isUnknown = getStates(item).every((state) => state === StatusTypes.STATUS_UNKNOWN);
  if (isUnknown || getOldStateTime(item) !== undefined) return 'unknown';
  if (item instanceof KZWEB2.Trigger) return isOn(item) ? 'alarmed' : 'normal';
  if (isAlarmed(item)) return 'alarmed';
  if (isAlerted(item) || findOpenLock(item)) return 'alerted';
  // A door that is being unlocked mustn't look as if it were safely locked.
  return isChanging(item) ? 'unknown' : 'normal';
}

/** Untranslated: decisions are made by these. */
const getStates = (item: StatefulItem): readonly string[] =>
  item instanceof KZWEB2.Trigger
    ? [getTriggerState(follow(item))]
    : getSensorReports(follow(item)).map(({ state }) => state);

const isOn = (trigger: KZWEB2.Trigger): boolean =>
  trigger.state === KZWEB2.triggerState.on ||
  (TapStore.isWantedOn(trigger) && TapStore.getStage(trigger) !== 'waiting');

function getTriggerState(trigger: KZWEB2.Trigger): string {
  if (isOn(trigger)) return KZ.N_('Alarm');
  return trigger.state === KZWEB2.triggerState.off ? KZ.N_('Normal') : StatusTypes.STATUS_UNKNOWN;
}

/** What a soft trigger has last reported, translated, however old that is. */
export const describeTrigger = (trigger: KZWEB2.Trigger): string => KZ._(getTriggerState(trigger));

/** All that it can be. */
export const getTriggerStates = (): readonly string[] => [KZ._('Alarm'), KZ._('Normal'), unknownText()];

const unknownText = (): string => KZ._(StatusTypes.STATUS_UNKNOWN);

const momentText = (time: Date): string =>
  time.toDateString() === new Date().toDateString() ? timeText(time) : dateTimeText(time);
