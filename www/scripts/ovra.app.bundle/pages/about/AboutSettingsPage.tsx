import { Page } from '../../common/components/page/Page';
import { AboutToolbar } from './AboutToolbar';
import { InfoSection } from './InfoSection';
import { SupportSection } from './SupportSection';

/** What the application is, and who helps with it. */
export const AboutSettingsPage = () => (
  <Page pageName="about" header={<AboutToolbar />}>
    <SupportSection />
    <InfoSection />
  </Page>
);
