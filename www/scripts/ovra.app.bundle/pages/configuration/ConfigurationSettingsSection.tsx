import { PageSection } from '../../common/pageSections/PageSection';
import { PageSectionPageLinkItem } from '../../common/pageSections/PageSectionPageLinkItem';
import { PageTypes } from '../../libs/PageTypes';

/** One entry for each area of settings. */
export const ConfigurationSettingsSection = () => (
  <PageSection>
    <PageSectionPageLinkItem name={KZ._('CAMERA SETTINGS')} page={PageTypes.camerasettingspage}>
      {KZ._('Overlays, Quality, and Thumbnails')}
    </PageSectionPageLinkItem>
    <PageSectionPageLinkItem name={KZ._('APPLICATION')} page={PageTypes.applicationsettingspage}>
      {KZ._('Logs, Statistics, Factory Reset')}
    </PageSectionPageLinkItem>
    <PageSectionPageLinkItem name={KZ._('SYSTEM')} page={PageTypes.systemsettingspage}>
      {KZ._('Alerts, Inactivity Timeout')}
    </PageSectionPageLinkItem>
  </PageSection>
);
