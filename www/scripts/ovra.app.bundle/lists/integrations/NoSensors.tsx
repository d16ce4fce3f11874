import type { ComponentProps } from 'react';
import SecurityIntegrationsActions from '../../actions/SecurityIntegrationsActions';
import { LoadingItems, NoItems } from '../../common/list/NoItems';
import { isStateLost, stateKeys } from '../../libs/stateReports';
import { useStores } from '../../libs/useStores';
import SecurityIntegrationsStore from '../../stores/SecurityIntegrationsStore';
import { getSecurityIntegrationDeviceKey } from '../../types/StoreUtils';

/** Stands in place of doors or partitions. A device is listed first, and tells what it holds a moment later. */
export function NoSensors(props: Omit<ComponentProps<typeof NoItems>, 'call'>) {
  const isLoading = useStores(() => {
    const { sensors } = SecurityIntegrationsStore.getState();
    return SecurityIntegrationsStore.getEnabledDevices().some(
      (device) =>
        !(getSecurityIntegrationDeviceKey(device) in sensors) && !isStateLost(stateKeys.sensors(device)),
    );
  });
  return isLoading ? (
    <LoadingItems />
  ) : (
    <NoItems call={SecurityIntegrationsActions.fetchDevices} {...props} />
  );
}
