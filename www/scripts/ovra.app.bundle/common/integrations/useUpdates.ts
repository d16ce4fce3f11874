import { uniqBy } from 'es-toolkit';
import { useEffect } from 'react';
import * as KZWEB2 from '../../../api-v2';
import SecurityIntegrationsActions from '../../actions/SecurityIntegrationsActions';
import SoftTriggerActions from '../../actions/SoftTriggerActions';
import { getSecurityIntegrationDeviceKey, getServerKey, getTriggerKey } from '../../types/StoreUtils';

type PolledItem =
  | KZWEB2.SecurityIntegrationsDeviceSensor
  | KZWEB2.SecurityIntegrationsDevice
  | KZWEB2.Server
  | KZWEB2.Trigger;

/**
 * Has the states of sensors, devices and soft triggers polled for as long as the component is there, and of a recorder
 * which devices it has.
 */
export function useUpdates(items: readonly PolledItem[]): void {
  const polled = uniqBy(items, getKey);
  // The same ones may come as other objects, or in a new list.
  const keys = polled.map(getKey).join('\n');
  // biome-ignore lint/correctness/useExhaustiveDependencies: it follows what the keys stand for
  useEffect(() => {
    for (const item of polled) subscribe(item);
    return () => {
      for (const item of polled) unsubscribe(item);
    };
  }, [keys]);
}

/** What is asked for together has one key: the sensors of a device. Of one recorder, a trigger and a device may share an id. */
function getKey(item: PolledItem): string {
  if (item instanceof KZWEB2.Trigger) return `trigger ${getTriggerKey(item)}`;
  if (item instanceof KZWEB2.Server) return `recorder ${getServerKey(item)}`;
  if (item instanceof KZWEB2.SecurityIntegrationsDevice) {
    return `device ${getSecurityIntegrationDeviceKey(item)}`;
  }
  return `sensors ${getSecurityIntegrationDeviceKey(item.device)}`;
}

function subscribe(item: PolledItem): void {
  if (item instanceof KZWEB2.Trigger) SoftTriggerActions.subscribeToTriggerUpdates.defer(item);
  else if (item instanceof KZWEB2.Server) {
    SecurityIntegrationsActions.subscribeDeviceUpdates.defer({ server: item });
  } else if (item instanceof KZWEB2.SecurityIntegrationsDevice) {
    SecurityIntegrationsActions.subscribeDeviceUpdates.defer(item);
  } else SecurityIntegrationsActions.subscribeToSensorUpdates.defer(item);
}

function unsubscribe(item: PolledItem): void {
  if (item instanceof KZWEB2.Trigger) SoftTriggerActions.unsubscribeFromTriggerUpdates.defer(item);
  else if (item instanceof KZWEB2.Server) {
    SecurityIntegrationsActions.unsubscribeDeviceUpdates.defer({ server: item });
  } else if (item instanceof KZWEB2.SecurityIntegrationsDevice) {
    SecurityIntegrationsActions.unsubscribeDeviceUpdates.defer(item);
  } else SecurityIntegrationsActions.unsubscribeFromSensorUpdates.defer(item);
}
