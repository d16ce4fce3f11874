import { partition, uniqBy } from 'es-toolkit';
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
  const [triggers, others] = partition(items, (item) => item instanceof KZWEB2.Trigger);
  const wanted = uniqBy(others.map(toSubscription), ({ key }) => key);
  // The same ones may come as other objects, or in a new list.
  const keys = [...wanted.map(({ key }) => key), ...triggers.map(stateKeys.trigger)].join('\n');
  // The component may come and go within a dispatch, so both ends are deferred.
  // biome-ignore lint/correctness/useExhaustiveDependencies: it follows what the keys stand for
  useEffect(() => {
    for (const { begin } of wanted) begin();
    if (triggers.length > 0) SoftTriggerActions.subscribeToTriggerUpdates.defer(...triggers);
    return () => {
      for (const { end } of wanted) end();
      if (triggers.length > 0) SoftTriggerActions.unsubscribeFromTriggerUpdates.defer(...triggers);
    };
  }, [keys]);
}

/** How the states of one item are polled, and what others have in common with it. */
function toSubscription(item: Exclude<PolledItem, KZWEB2.Trigger>) {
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
