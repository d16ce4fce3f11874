import * as KZWEB2 from '../../../api-v2';
import PanelActions from '../../actions/PanelActions';
import SecurityIntegrationsActions from '../../actions/SecurityIntegrationsActions';
import { Icons } from '../../common/icons/Icons';
import { getStatusText, withAge } from '../../common/integrations/getStatusText';
import { getSensorIcon } from '../../common/integrations/SecurityIntegrationIcon';
import { isAlarmed, isAlerted } from '../../libs/securityIntegrations/sensorStates';
import { findUnnamedState, getSensorActionString } from '../../libs/securityIntegrations/sensorTexts';
import { formatString } from '../../libs/UiUtils';
import type { AssociatedItem, PlacedItem } from '../../stores/AssociationStore';
import { follow } from '../../stores/aggregators/follow';
import {
  findOpenLock,
  getAvailableActions,
  getOldStateTime,
  hasNamesake,
  isActedOn,
} from '../../stores/aggregators/SecurityIntegrations';
import HostDeviceStore from '../../stores/HostDeviceStore';
import PanelStore from '../../stores/PanelStore';
import SecurityIntegrationsStore from '../../stores/SecurityIntegrationsStore';
import TapStore from '../../stores/TapStore';
import { getAudioDeviceKey, getDeviceSensorKey, getTriggerKey } from '../../types/StoreUtils';
import { switchTrigger } from '../../utils/switchTrigger';

/* What each kind of item that belongs with a camera shows, and what a tap on it does, wherever it stands. */

/** Something on the bar of a panel. */
export type BarItem = PlacedItem & {
  /** The group of the panel, to which microphones are connected. */
  panelGroup: string;
};

export type ItemLook = {
  name: string;
  /** One of the values of `Icons`; a sensor of an unknown type has none. */
  icon: string;
  /** Its state as a colour. */
  mark?: 'present' | 'on' | 'alerted' | 'alarmed';
  /** Its state in words, translated. */
  state: string;
  /** Whether its state may have changed since it was reported. */
  isOld: boolean;
  /** Whether an answer is awaited to what the user did. */
  isSending: boolean;
  /** Whether it takes no tap now. */
  isBusy: boolean;
  /** What a tap does, translated; empty where nothing can be done. */
  action: string;
  /** Of a sensor: one of `KZWEB2.securityIntegrationsSensorAction`. */
  sensorAction?: number;
};

/** Tells an item from all others: of one recorder, a trigger and a sensor may share an id. */
export function getItemKey(item: AssociatedItem): string {
  if (item instanceof KZWEB2.Trigger) return `trigger ${getTriggerKey(item)}`;
  if (item instanceof KZWEB2.AudioDevice) return `audio ${getAudioDeviceKey(item)}`;
  return `sensor ${getDeviceSensorKey(item)}`;
}

export function describeItem({ instance, panelGroup, isStatusOnly }: BarItem): ItemLook {
  const look = describeInstance(instance, panelGroup);
  return {
    ...look,
    ...(look.isSending && { state: `${look.state} ${KZ._('(Sending Action)')}` }),
    ...(isStatusOnly && { action: '', sensorAction: undefined }),
  };
}

function describeInstance(instance: AssociatedItem, panelGroup: string): ItemLook {
  if (instance instanceof KZWEB2.Trigger) return describeTrigger(instance);
  if (instance instanceof KZWEB2.AudioDevice)
    return describeAudio(instance, isConnected(instance, panelGroup));
  return describeSensor(instance);
}

function describeSensor(sensor: KZWEB2.SecurityIntegrationsDeviceSensor): ItemLook {
  const isOld = getOldStateTime(sensor) !== undefined;
  // An alarm stays red until somebody knows better, but nothing else that is old calls for anything.
  const mark = isAlarmed(sensor) ? 'alarmed' : !isOld && needsAttention(sensor) ? 'alerted' : undefined;
  const sensorAction = getAvailableActions(sensor)[0]?.actionType;
  return {
    name: sensor.name,
    icon: getSensorIcon(sensor),
    mark,
    state: describeState(sensor),
    isOld,
    isSending: isActedOn(sensor),
    isBusy: SecurityIntegrationsStore.isSensorBusy(sensor),
    action: sensorAction === undefined ? '' : getSensorActionString(sensor.type, sensorAction),
    sensorAction,
  };
}

/** A door may report that all is well while its lock is open. */
const needsAttention = (sensor: KZWEB2.SecurityIntegrationsDeviceSensor): boolean =>
  isAlerted(sensor) || findOpenLock(sensor) !== undefined;

/** In words alone: who can't see the colour must learn of an alarm or an open lock, too. */
function describeState(sensor: KZWEB2.SecurityIntegrationsDeviceSensor): string {
  const unnamed = findUnnamedState(sensor);
  const openLock = findOpenLock(sensor);
  const words = [
    ...(unnamed ? [unnamed === 'alarmed' ? KZ._('Alarm') : KZ._('Alert')] : []),
    ...(openLock ? [KZ._(openLock)] : []),
  ];
  return words.reduceRight(
    (text, word) => formatString(KZ._('{0}, {1}'), [word, text]),
    getStatusText(sensor),
  );
}

function describeTrigger(trigger: KZWEB2.Trigger): ItemLook {
  const isOn = trigger.state === KZWEB2.triggerState.on;
  const isOwn = TapStore.isWantedOn(trigger);
  const isOld = getOldStateTime(trigger) !== undefined;
  return {
    name: trigger.name,
    icon: isOn ? Icons.toggleOn : Icons.toggleOff,
    mark: isOn && !isOld ? 'on' : undefined,
    state: isOn && !isOwn ? withAge(KZ._('External Alarm'), trigger) : getStatusText(trigger),
    isOld,
    isSending: isActedOn(trigger),
    isBusy: false,
    action: isOwn ? KZ._('Turn Off') : KZ._('Turn On'),
  };
}

function describeAudio(device: KZWEB2.AudioDevice, isInUse: boolean): ItemLook {
  const isSilent = HostDeviceStore.isSilent(device); // which may mean anything but a quiet site
  return {
    name: device.name,
    icon: isInUse ? Icons.disconnectAudio : Icons.speakerOn,
    mark: isInUse ? (isSilent ? 'alerted' : 'present') : undefined,
    state: isInUse ? (isSilent ? KZ._('No sound') : KZ._('Connected')) : KZ._('Disconnected'),
    isOld: false,
    isSending: false,
    isBusy: false,
    action: isInUse ? KZ._('Disconnect Audio') : KZ._('Connect Audio'),
  };
}

/** Whether a panel group plays the sound of a microphone. Its recorder may have listed it anew since. */
function isConnected(device: KZWEB2.AudioDevice, panelGroup: string): boolean {
  const input = PanelStore.getAudioInput(panelGroup);
  return input !== undefined && getAudioDeviceKey(input) === getAudioDeviceKey(device);
}

/** Those that are to be seen also while their panel isn't in focus. */
export const getActiveAssociations = (items: readonly BarItem[]): readonly BarItem[] =>
  items.filter(isActive);

function isActive({ instance, panelGroup }: BarItem): boolean {
  if (instance instanceof KZWEB2.Trigger) return follow(instance).state === KZWEB2.triggerState.on;
  if (instance instanceof KZWEB2.AudioDevice) return isConnected(instance, panelGroup);
  return isAlarmed(follow(instance)) || needsAttention(instance);
}

/** Whether an item is one of several that may be meant, and so may stand elsewhere. */
export const isOneOfSeveral = ({ instance }: BarItem): boolean =>
  instance instanceof KZWEB2.SecurityIntegrationsDeviceSensor && hasNamesake(instance);

/** Whether a tap on an item does anything. Without an action it may ask for the log-in to the device. */
export const isTappable = ({ instance, isStatusOnly }: BarItem, { action, isOld }: ItemLook): boolean =>
  action !== '' ||
  (instance instanceof KZWEB2.SecurityIntegrationsDeviceSensor &&
    !isStatusOnly &&
    !isOld &&
    !instance.device.isLoggedIn());

/** What a screen reader says: an action or a state, and of what. */
export const nameItem = ({ name }: ItemLook, text: string): string =>
  formatString(KZ._('{0}, {1}'), [text, name]);

/** For `useGuardedPress`: what a tap does to what. A trigger may be switched back at once. */
export const getPressIdentity = ({ instance }: BarItem, { sensorAction }: ItemLook): string =>
  instance instanceof KZWEB2.Trigger
    ? TapStore.getPressIdentity(instance)
    : `${getItemKey(instance)} ${sensorAction}`;

/**
 * Does what a tap on an item does.
 *
 * @param sensorAction what the user was offered, where it is a sensor
 */
export function tapItem({ instance, panelGroup }: BarItem, sensorAction?: number): void {
  if (instance instanceof KZWEB2.Trigger) {
    switchTrigger(instance);
  } else if (instance instanceof KZWEB2.AudioDevice) {
    if (isConnected(instance, panelGroup)) PanelActions.removeAudioInput(panelGroup);
    else PanelActions.setAudioInput({ id: panelGroup, audioDevice: instance });
  } else if (sensorAction !== undefined) {
    SecurityIntegrationsActions.performSensorAction({ sensor: instance, action: sensorAction });
  } else if (!instance.device.isLoggedIn()) {
    SecurityIntegrationsActions.addLoginRequest(instance.device);
  }
}
