import { Page } from '../../common/components/page/Page';
import { SettingsToolbar } from '../../header/SettingsToolbar';

/** The text of one licence. */
export const LicensePage = () => (
  <Page pageName="license" header={<SettingsToolbar sectionName={KZ.N_('Open Source Module')} />}>
    {null}
  </Page>
);
