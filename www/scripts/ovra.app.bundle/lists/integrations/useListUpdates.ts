import { uniqBy } from 'es-toolkit';
import { useEffect } from 'react';
import type * as KZWEB2 from '../../../api-v2';
import SecurityIntegrationsActions from '../../actions/SecurityIntegrationsActions';
import { useUpdates } from '../../common/integrations/useUpdates';
import { runLater } from '../../libs/flux/runLater';
import { isSame, useStores } from '../../libs/useStores';
import { getServersFor } from '../../stores/aggregators/Server';
import SecurityIntegrationsStore from '../../stores/SecurityIntegrationsStore';
import ServerStore from '../../stores/ServerStore';
import { getSecurityIntegrationDeviceKey, getServerKey } from '../../types/StoreUtils';
import { isDeviceListDue } from '../../utils/sensorLists';

type Device = KZWEB2.SecurityIntegrationsDevice;
type Sensor = KZWEB2.SecurityIntegrationsDeviceSensor;

const { fetchDevices } = SecurityIntegrationsActions;
const { getAllDevices, getAllSensors } = SecurityIntegrationsStore;

type Shown = {
  /** Whether the user has narrowed the list to certain states. */
  isNarrowed: boolean;
  /** Whether there is nothing for the user's choice. */
  isEmpty: boolean;
};

/**
 * Has a list hear of what its rows alone wouldn't tell: that a recorder has devices after all, or a device sensors, that a
 * device is connected again, and, where the list is narrowed, that something that isn't listed has come into such a state.
 */
export function useListUpdates(unconnected: readonly Device[], { isNarrowed, isEmpty }: Shown): void {
  useEffect(() => runLater(askForDevices), []);
  // One sensor stands for all of its device.
  const sensors = useStores(
    () =>
      isNarrowed
        ? uniqBy(getAllSensors(), ({ device }: Sensor) => getSecurityIntegrationDeviceKey(device))
        : [],
    isSame,
  );
  const withoutSensors = useStores(() => getAllDevices().filter(lacksSensors).map(toSensors), isSame);
  const lacking = useStores(() => findLackingKeys(isEmpty)).flatMap(
    (key) => ServerStore.getServerByKey(key) ?? [],
  );
  useUpdates([...unconnected, ...sensors, ...withoutSensors, ...lacking]);
}

/** While it started, a recorder may have listed only some of its devices, and a device only some of its sensors. */
function askForDevices(): void {
  for (const server of getServersFor('watch')) if (isDeviceListDue(server)) fetchDevices(server);
}

/**
 * The recorders that may have further devices: those without any, and all of them where none has what the list is for. Keys,
 * since a recorder itself would count as changed with every call that begins or ends.
 */
function findLackingKeys(isEmpty: boolean): readonly string[] {
  const { devices } = SecurityIntegrationsStore.getState();
  return getServersFor('watch')
    .map((server) => getServerKey(server))
    .filter((key) => isEmpty || !devices[key]?.length);
}

const lacksSensors = (device: Device) =>
  !SecurityIntegrationsStore.getState().sensors[getSecurityIntegrationDeviceKey(device)]?.length;

const toSensors = (device: Device): Pick<Sensor, 'device'> => ({ device });
