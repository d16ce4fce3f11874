import { PageSection } from '../../../common/pageSections/PageSection';
import { canStayAwake } from './canStayAwake';
import { PreventSleepSectionItem } from './PreventSleepSectionItem';

/** What the application asks of the phone. */
export const DeviceSettingsSection = () =>
  canStayAwake() && (
    <PageSection header={KZ.N_('Device Settings')}>
      <PreventSleepSectionItem />
    </PageSection>
  );
