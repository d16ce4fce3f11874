import { useContext } from 'react';
import type * as KZWEB2 from '../../../api-v2';
import SecurityIntegrationsActions from '../../actions/SecurityIntegrationsActions';
import { ListId } from '../../common/list/ListId';
import { useListState } from '../../common/list/listState';
import textStyles from '../../common/texts.module.css';
import { deviceIsConnected } from '../../libs/securityIntegrations/SecurityIntegrationsUtils';
import { isStateLost, stateKeys } from '../../libs/stateReports';
import { formatString } from '../../libs/UiUtils';
import { isSame, useStores } from '../../libs/useStores';
import { getMissingPeers } from '../../stores/aggregators/fetchProgress';
import { follow } from '../../stores/aggregators/follow';
import SecurityIntegrationsStore from '../../stores/SecurityIntegrationsStore';
import { getPeerKey, type Peer } from '../../types/Peer';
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

/** Those whose doors and partitions are missing from the list. One that was lost later has left there what it told before. */
const findMissingPeers = (selection: string): readonly Peer[] => {
  const { devices } = SecurityIntegrationsStore.getState();
  return getMissingPeers(SecurityIntegrationsActions.fetchDevices, selection).filter(
    (peer) => !(getPeerKey(peer) in devices),
  );
};

type DeviceNoticesProps = {
  /** Whether there is nothing for the user's choice: what stands in place of rows then names the missing recorders itself. */
  isEmpty: boolean;
  unconnected: readonly Device[];
  /** Whether a sensor may stand in the list. */
  suits: (sensor: Sensor) => boolean;
};

/** Names the recorders and devices of which the list shows nothing, or only what they reported before. */
export function DeviceNotices({ isEmpty, unconnected, suits }: DeviceNoticesProps) {
  const { selection } = useListState(useContext(ListId));
  const missing = useStores(() => (isEmpty ? [] : findMissingPeers(selection)), isSame);
  const silent = useStores(
    () =>
      findDevices(suits).filter(
        (device) => !unconnected.includes(device) && isStateLost(stateKeys.sensors(device)),
      ),
    isSame,
  );
  return (
    <div role="status">
      <Notice text={KZ._('Nothing has come from {0}.')} sources={missing} />
      <Notice text={KZ._('Not connected: {0}')} sources={unconnected} />
      <Notice text={KZ._('No answer from: {0}')} sources={silent} />
    </div>
  );
}

function Notice({ text, sources }: { text: string; sources: readonly (Peer | Device)[] }) {
  const names = useStores(() => sources.map((source) => follow(source).name).join(', '));
  return (
    sources.length > 0 && (
      <p className={styles.notice}>
        <span className={textStyles.sixLines}>{formatString(text, [names])}</span>
      </p>
    )
  );
}
