/*
 * Shows a row for each enabled device, in the order of `compareDevices`, and below them the button
 * that clears all log-ins.
 */
import type * as KZWEB2 from '../../../api-v2';
import { useUpdates } from '../../common/integrations/useUpdates';
import { PageSection } from '../../common/pageSections/PageSection';
import { useStores } from '../../libs/useStores';
import SecurityIntegrationsStore from '../../stores/SecurityIntegrationsStore';
import { getSecurityIntegrationDeviceKey, getServerKey } from '../../types/StoreUtils';
import { ClearAllCredentialsSectionItem } from './securityIntegrations/ClearAllCredentialsSectionItem';
import { SecurityIntegrationsSectionItem } from './securityIntegrations/SecurityIntegrationsSectionItem';

type Device = KZWEB2.SecurityIntegrationsDevice;

/** The access-control and intrusion devices, and who is logged in to them. */
export function SecurityIntegrationsSection() {
  // `toSorted` gives a new array, so the one from the store keeps its order.
  const devices = useStores(() => SecurityIntegrationsStore.getEnabledDevices().toSorted(compareDevices));
  useUpdates(devices);
  // Stands after the hooks, because React needs the same hooks in each render.
  if (devices.length === 0) return null;
  return (
    <PageSection header={KZ.N_('Security Integration')}>
      {devices.map((device) => (
        <SecurityIntegrationsSectionItem key={getSecurityIntegrationDeviceKey(device)} device={device} />
      ))}
      <ClearAllCredentialsSectionItem />
    </PageSection>
  );
}

/** The last ones come first, of recorders as well as of the devices of one. */
function compareDevices(one: Device, other: Device): number {
  const [key, otherKey] = [getServerKey(one.server), getServerKey(other.server)];
  // Compares ids as numbers: for 9 and 10 this gives 1, so 10 comes first, whereas as text "9"
  // would count as the later one.
  if (key === otherKey) return Number(other.id) - Number(one.id);
  return key < otherKey ? 1 : -1;
}
