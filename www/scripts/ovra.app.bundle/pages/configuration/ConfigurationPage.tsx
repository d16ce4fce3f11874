import { Page } from '../../common/components/page/Page';
import { ConfigurationSettingsSection } from './ConfigurationSettingsSection';
import { ConfigurationToolbar } from './ConfigurationToolbar';

/** The way to every area of settings. */
export const ConfigurationPage = () => (
  <Page header={<ConfigurationToolbar />}>
    <ConfigurationSettingsSection />
  </Page>
);
