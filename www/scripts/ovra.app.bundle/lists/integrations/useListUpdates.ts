import { uniqBy } from 'es-toolkit';
import type * as KZWEB2 from '../../../api-v2';
import { useUpdates } from '../../common/integrations/useUpdates';
import { useStores } from '../../libs/useStores';
import { getConnectedServersWithLive } from '../../stores/aggregators/Server';
import SecurityIntegrationsStore from '../../stores/SecurityIntegrationsStore';
import { getSecurityIntegrationDeviceKey, getServerKey } from '../../types/StoreUtils';

type Device = KZWEB2.SecurityIntegrationsDevice;
type Sensor = KZWEB2.SecurityIntegrationsDeviceSensor;

const { getAllSensors } = SecurityIntegrationsStore;

/** The recorders that have not told yet which devices they have, since their first answer is on its way or was lost. */
const findSilentServers = (): readonly KZWEB2.Server[] => {
  const { devices } = SecurityIntegrationsStore.getState();
  return getConnectedServersWithLive().filter((server) => !(getServerKey(server) in devices));
};

/**
 * Has a list hear of what its rows alone wouldn't tell: that a recorder answers after all, that a device is connected
 * again, and, where the user has narrowed the list to certain states, that something that isn't listed has come into one.
 */
export function useListUpdates(unconnected: readonly Device[], isNarrowed: boolean): void {
  // One sensor stands for all of its device.
  const sensors = useStores(() =>
    isNarrowed
      ? uniqBy(getAllSensors(), ({ device }: Sensor) => getSecurityIntegrationDeviceKey(device))
      : [],
  );
  const silent = useStores(findSilentServers);
  useUpdates([...unconnected, ...sensors, ...silent]);
}
