import { Page } from '../../common/components/page/Page';
import { SettingsToolbar } from '../../header/SettingsToolbar';

/** The libraries of others that the application ships. */
export const LicensesPage = () => (
  <Page pageName="licenses" header={<SettingsToolbar sectionName={KZ.N_('Open Source Software')} />}>
    {null}
  </Page>
);
