import SecurityIntegrationsActions from '../actions/SecurityIntegrationsActions';
import { Poll } from '../common/Poll';
import { runLater } from '../libs/flux/runLater';
import { UxConstants } from '../libs/UxConstants';
import { useStores } from '../libs/useStores';
import { getConnectedServersWithLive } from '../stores/aggregators/Server';
import SecurityIntegrationsStore from '../stores/SecurityIntegrationsStore';
import ServerStore from '../stores/ServerStore';
import { getSecurityIntegrationDeviceKey, getServerKey, isOwnedBy } from '../types/StoreUtils';
import { usePolledServers } from './usePolledServers';

const POLL_INTERVAL = UxConstants.interval.medium;

/** Asks each recorder for the devices, and each device for the sensors, that the screen shows. Draws nothing. */
export function SecurityIntegrationsPoll() {
  const servers = usePolledServers(getConnectedServersWithLive).map((server) => getServerKey(server));
  const { deviceKeys, sensorKeys } = useStores([SecurityIntegrationsStore], () => {
    const { deviceSubscriptions, sensorSubscriptions } = SecurityIntegrationsStore.getState();
    return { deviceKeys: Object.keys(deviceSubscriptions), sensorKeys: Object.keys(sensorSubscriptions) };
  });
  const asked = servers.filter((key) =>
    [...deviceKeys, ...sensorKeys].some((each) => isOwnedBy(each, [key])),
  );
  const devices = SecurityIntegrationsStore.getAllDevices().map(getSecurityIntegrationDeviceKey);
  const read = devices.filter(
    (key) => sensorKeys.some((each) => isOwnedBy(each, [key])) && isOwnedBy(key, servers),
  );
  return (
    <>
      {asked.map((key) => (
        <Poll key={key} action={pollDevices} args={[key]} interval={POLL_INTERVAL} />
      ))}
      {read.map((key) => (
        <Poll key={key} action={pollSensors} args={[key]} interval={POLL_INTERVAL} />
      ))}
    </>
  );
}

function pollDevices(serverKey: string): void {
  const server = ServerStore.getServerByKey(serverKey);
  if (server) runLater(() => SecurityIntegrationsActions.fetchDevices(server));
}

function pollSensors(deviceKey: string): void {
  const device = SecurityIntegrationsStore.getDeviceByKey(deviceKey);
  if (device) runLater(() => SecurityIntegrationsActions.fetchSensors(device));
}
