import type * as KZWEB2 from '../../../api-v2';
import textStyles from '../../common/texts.module.css';
import { deviceIsConnected } from '../../libs/securityIntegrations/SecurityIntegrationsUtils';
import { isStateLost, stateKeys } from '../../libs/stateReports';
import { formatString } from '../../libs/UiUtils';
import { isSame, useStores } from '../../libs/useStores';
import { follow } from '../../stores/aggregators/follow';
import SecurityIntegrationsStore from '../../stores/SecurityIntegrationsStore';
import { getSecurityIntegrationDeviceKey } from '../../types/StoreUtils';
import styles from './DeviceNotices.module.css';

type Device = KZWEB2.SecurityIntegrationsDevice;
type Sensor = KZWEB2.SecurityIntegrationsDeviceSensor;

/** The devices in use that may have something for a list. */
const findDevices = (suits: (sensor: Sensor) => boolean): readonly Device[] => {
  const { sensors } = SecurityIntegrationsStore.getState();
  return SecurityIntegrationsStore.getEnabledDevices().filter((device) => {
    const known = sensors[getSecurityIntegrationDeviceKey(device)] ?? [];
    return known.length === 0 || known.some(suits);
  });
};

/** Those that their recorder doesn't reach. What they guard is missing from the list. */
export const useUnconnectedDevices = (suits: (sensor: Sensor) => boolean): readonly Device[] =>
  useStores(() => findDevices(suits).filter((device) => !deviceIsConnected(device)), isSame);

type DeviceNoticesProps = {
  unconnected: readonly Device[];
  /** Whether a sensor may stand in the list. */
  suits: (sensor: Sensor) => boolean;
};

/** Names the devices of which the list shows nothing, or only what they reported before. */
export function DeviceNotices({ unconnected, suits }: DeviceNoticesProps) {
  const silent = useStores(
    () =>
      findDevices(suits).filter(
        (device) => !unconnected.includes(device) && isStateLost(stateKeys.sensors(device)),
      ),
    isSame,
  );
  return (
    <div role="status">
      <Notice text={KZ._('Not connected: {0}')} devices={unconnected} />
      <Notice text={KZ._('No answer from: {0}')} devices={silent} />
    </div>
  );
}

function Notice({ text, devices }: { text: string; devices: readonly Device[] }) {
  const names = useStores(() => devices.map((device) => follow(device).name).join(', '));
  return (
    devices.length > 0 && (
      <p className={styles.notice}>
        <span className={textStyles.sixLines}>{formatString(text, [names])}</span>
      </p>
    )
  );
}
