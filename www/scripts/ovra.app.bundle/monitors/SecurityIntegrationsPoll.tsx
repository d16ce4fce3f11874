/*
 * Turns the subscriptions in the store into polls: one for the device list of each shown recorder,
 * one for the sensor list of each shown device. Beside them, a watch runs for every device that is
 * listed, shown or not. Recorders that aren't polled at the moment, or may not be watched, take
 * all of theirs out with them. Keys are passed about rather than objects, and each poll looks its
 * object up when it runs.
 */
import { useEffect } from 'react';
import SecurityIntegrationsActions from '../actions/SecurityIntegrationsActions';
import { Poll } from '../common/Poll';
import { runLater } from '../libs/flux/runLater';
import { UxConstants } from '../libs/UxConstants';
import { useStores } from '../libs/useStores';
import { may } from '../stores/aggregators/may';
import SecurityIntegrationsStore from '../stores/SecurityIntegrationsStore';
import ServerStore from '../stores/ServerStore';
import { getSecurityIntegrationDeviceKey, getServerKey, isOwnedBy } from '../types/StoreUtils';
import { followSensors } from '../utils/followSensors';
import { isDeviceListDue, isSensorListDue } from '../utils/sensorLists';
import { usePolledServers } from './usePolledServers';

const POLL_INTERVAL = UxConstants.interval.medium;

/**
 * Asks each device how those of its sensors are doing that the screen shows, and its recorder whether the device is
 * connected. Has every device asked for what it has failed to tell, also what isn't shown. Draws nothing.
 */
export function SecurityIntegrationsPoll() {
  const servers = usePolledServers((server) => may('watch', server)).map((server) => getServerKey(server));
  // Device subscriptions are keyed by recorder and sensor subscriptions by device, so the keys
  // alone tell what to ask.
  const { serverKeys, deviceKeys } = useStores(() => {
    const { deviceSubscriptions, sensorSubscriptions } = SecurityIntegrationsStore.getState();
    return { serverKeys: Object.keys(deviceSubscriptions), deviceKeys: Object.keys(sensorSubscriptions) };
  });
  const listedKeys = useStores(() =>
    SecurityIntegrationsStore.getAllDevices().map(getSecurityIntegrationDeviceKey),
  );
  // A recorder also counts as shown when just a sensor of one of its devices is. So a single row
  // leads to both the sensor list and the device list.
  const isShown = (serverKey: string) =>
    serverKeys.includes(serverKey) || deviceKeys.some((key) => isOwnedBy(key, [serverKey]));
  return (
    <>
      {servers.filter(isShown).map((key) => (
        <Poll key={key} action={pollDevices} args={[key]} interval={POLL_INTERVAL} />
      ))}
      {deviceKeys
        .filter((key) => isOwnedBy(key, servers))
        .map((key) => (
          <Poll key={key} action={pollSensors} args={[key]} interval={POLL_INTERVAL} />
        ))}
      {listedKeys
        .filter((key) => isOwnedBy(key, servers))
        .map((key) => (
          <SensorsWatch key={key} deviceKey={key} />
        ))}
    </>
  );
}

function SensorsWatch({ deviceKey }: { deviceKey: string }) {
  useEffect(() => {
    // The effect depends on the key alone and returns what followSensors gives for ending the
    // watch. Without a device there is nothing to end.
    const device = SecurityIntegrationsStore.getDeviceByKey(deviceKey);
    return device && followSensors(device);
  }, [deviceKey]);
  return null;
}

function pollDevices(key: string): void {
  // The lookup is done inside runLater, since the recorder may have gone by then. The check
  // whether a list is due keeps this from adding to a request that makes it needless.
  runLater(() => {
    const server = ServerStore.getServerByKey(key);
    if (server && isDeviceListDue(server)) SecurityIntegrationsActions.fetchDevices(server, true);
  });
}

/** A device that its recorder doesn't list now is asked again once it does. */
function pollSensors(key: string): void {
  runLater(() => {
    const device = SecurityIntegrationsStore.getDeviceByKey(key);
    if (device && isSensorListDue(device)) SecurityIntegrationsActions.fetchSensors(device);
  });
}
