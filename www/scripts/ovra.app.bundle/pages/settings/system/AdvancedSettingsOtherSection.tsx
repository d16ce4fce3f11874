import * as KZWEB2 from '../../../../api-v2';
import { PageSection } from '../../../common/pageSections/PageSection';
import { isBrowser } from '../../../libs/device/device';
import { OemContent } from '../../../libs/OemContent';
import { useStores } from '../../../libs/useStores';
import ServiceStore from '../../../stores/ServiceStore';
import { AdvancedSettingsDemoSectionItem } from './AdvancedSettingsDemoSectionItem';

/** Offers the demo web service on a phone, as long as the user doesn't have it. */
export function AdvancedSettingsOtherSection() {
  const isOffered = useStores(() => OemContent.demo.url !== '' && !hasDemo());
  if (isBrowser() || !isOffered) return null;
  return (
    <PageSection header={KZ.N_('Other')}>
      <AdvancedSettingsDemoSectionItem />
    </PageSection>
  );
}

/** Whether a web service is at the demo's address now, wherever it was when the user added it. */
function hasDemo(): boolean {
  const demo = new KZWEB2.Service(OemContent.demo.url);
  return ServiceStore.getServices().some((service) => service.url() === demo.url());
}
