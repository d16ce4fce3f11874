import { uniqBy } from 'es-toolkit';
import type * as KZWEB2 from '../../../api-v2';
import { useUpdates } from '../../common/integrations/useUpdates';
import { useStores } from '../../libs/useStores';
import { getConnectedServersWithLive } from '../../stores/aggregators/Server';
import SecurityIntegrationsStore from '../../stores/SecurityIntegrationsStore';
import ServerStore from '../../stores/ServerStore';
import { getSecurityIntegrationDeviceKey, getServerKey } from '../../types/StoreUtils';

type Device = KZWEB2.SecurityIntegrationsDevice;
type Sensor = KZWEB2.SecurityIntegrationsDeviceSensor;

const { getAllDevices, getAllSensors } = SecurityIntegrationsStore;

/**
 * Has a list hear of what its rows alone wouldn't tell: that a recorder without devices has some after all, or a device
 * sensors, that a device is connected again, and, where the user has narrowed the list to certain states, that something
 * that isn't listed has come into one.
 */
export function useListUpdates(unconnected: readonly Device[], isNarrowed: boolean): void {
  // One sensor stands for all of its device.
  const sensors = useStores(() =>
    isNarrowed
      ? uniqBy(getAllSensors(), ({ device }: Sensor) => getSecurityIntegrationDeviceKey(device))
      : [],
  );
  const withoutSensors = useStores(() => getAllDevices().filter(lacksSensors).map(toSensors));
  const withoutDevices = useStores(findKeysWithoutDevices).flatMap(
    (key) => ServerStore.getServerByKey(key) ?? [],
  );
  useUpdates([...unconnected, ...sensors, ...withoutSensors, ...withoutDevices]);
}

/** Keys, since a recorder itself would count as changed with every call that begins or ends. */
function findKeysWithoutDevices(): readonly string[] {
  const { devices } = SecurityIntegrationsStore.getState();
  return getConnectedServersWithLive()
    .map((server) => getServerKey(server))
    .filter((key) => !devices[key]?.length);
}

const lacksSensors = (device: Device) =>
  !SecurityIntegrationsStore.getState().sensors[getSecurityIntegrationDeviceKey(device)]?.length;

const toSensors = (device: Device): Pick<Sensor, 'device'> => ({ device });
