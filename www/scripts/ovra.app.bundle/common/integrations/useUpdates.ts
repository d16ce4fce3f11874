import { uniqBy } from 'es-toolkit';
import { useEffect } from 'react';
import * as KZWEB2 from '../../../api-v2';
import SecurityIntegrationsActions from '../../actions/SecurityIntegrationsActions';
import SoftTriggerActions from '../../actions/SoftTriggerActions';
import { stateKeys } from '../../libs/stateReports';

type PolledItem =
  /** A sensor, or a device whose sensors are wanted. */
  | Pick<KZWEB2.SecurityIntegrationsDeviceSensor, 'device'>
  | KZWEB2.SecurityIntegrationsDevice
  | KZWEB2.Server
  | KZWEB2.Trigger;

/**
 * Has the states of sensors, devices and soft triggers polled for as long as the component is there, and of a recorder
 * which devices it has.
 */
export function useUpdates(items: readonly PolledItem[]): void {
  // What is asked for together is wanted once: the sensors of a device, the devices of a recorder.
  const wanted = uniqBy(items.map(toSubscription), ({ key }) => key);
  // The same ones may come as other objects, or in a new list.
  const keys = wanted.map(({ key }) => key).join('\n');
  // biome-ignore lint/correctness/useExhaustiveDependencies: it follows what the keys stand for
  useEffect(() => {
    for (const { begin } of wanted) begin();
    return () => {
      for (const { end } of wanted) end();
    };
  }, [keys]);
}

/** How an item is polled. The component may come and go within a dispatch, so both ends of it are deferred. */
function toSubscription(item: PolledItem) {
  if (item instanceof KZWEB2.Trigger) {
    const { subscribeToTriggerUpdates, unsubscribeFromTriggerUpdates } = SoftTriggerActions;
    return {
      key: stateKeys.trigger(item),
      begin: () => subscribeToTriggerUpdates.defer(item),
      end: () => unsubscribeFromTriggerUpdates.defer(item),
    };
  }
  if ('device' in item) {
    const { subscribeToSensorUpdates, unsubscribeFromSensorUpdates } = SecurityIntegrationsActions;
    return {
      key: stateKeys.sensors(item.device),
      begin: () => subscribeToSensorUpdates.defer(item),
      end: () => unsubscribeFromSensorUpdates.defer(item),
    };
  }
  const server = item instanceof KZWEB2.Server ? item : item.server;
  const { subscribeDeviceUpdates, unsubscribeDeviceUpdates } = SecurityIntegrationsActions;
  return {
    key: stateKeys.devices(server),
    begin: () => subscribeDeviceUpdates.defer({ server }),
    end: () => unsubscribeDeviceUpdates.defer({ server }),
  };
}
