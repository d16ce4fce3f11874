import { Page } from '../../common/components/page/Page';
import { SettingsToolbar } from '../../header/SettingsToolbar';

/** What a recorder writes over a camera's picture. */
export const CameraDisplaySettingsPage = () => (
  <Page
    pageName="camera-display-settings"
    header={<SettingsToolbar sectionName={KZ.N_('Display Settings')} />}
  >
    {null}
  </Page>
);
