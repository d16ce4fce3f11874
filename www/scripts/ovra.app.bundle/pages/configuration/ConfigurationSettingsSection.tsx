/*
 * Lists the areas of settings and opens the one that is tapped. The entries come from a fixed
 * table, less those that the device can't use. The section stands on a page of its own or beside
 * an open area, and openArea keeps the history equally short in both cases: one area at most lies
 * beyond the configuration page.
 */
import ApplicationActions from '../../actions/ApplicationActions';
import ServerActions from '../../actions/ServerActions';
import { PageSection } from '../../common/pageSections/PageSection';
import { PageSectionItem } from '../../common/pageSections/PageSectionItem';
import { type PageType, PageTypes } from '../../libs/PageTypes';
import { useStores } from '../../libs/useStores';
import ApplicationStore from '../../stores/ApplicationStore';
import PushNotificationsStore from '../../stores/PushNotificationsStore';
import styles from './ConfigurationSettingsSection.module.css';

/**
 * One row of the table: where it leads and what it says.
 */
type Area = {
  page: PageType;
  /** Untranslated, as is the description. Shown in capitals, whatever a translation has. */
  name: string;
  description: string;
};

/**
 * In the order in which they are shown. N_ leaves the texts untranslated here, so the translation
 * is looked up when a row is drawn.
 */
const AREAS: readonly Area[] = [
  {
    page: PageTypes.serversettingspage,
    name: KZ.N_('SERVERS'),
    description: KZ.N_('Add, Edit, or Remove Servers'),
  },
  {
    page: PageTypes.camerasettingspage,
    name: KZ.N_('CAMERA SETTINGS'),
    description: KZ.N_('Overlays, Quality, and Thumbnails'),
  },
  {
    page: PageTypes.pushnotificationsettingspage,
    name: KZ.N_('PUSH NOTIFICATIONS'),
    description: KZ.N_('Analytics and Event Monitoring'),
  },
  {
    page: PageTypes.securityintegrationssettingspage,
    name: KZ.N_('SECURITY INTEGRATIONS'),
    description: KZ.N_('Set Credentials and View Status'),
  },
  {
    page: PageTypes.videopushsettingspage,
    name: KZ.N_('VIDEO PUSH'),
    description: KZ.N_('Video Reciept and Local Name'),
  },
  {
    page: PageTypes.applicationsettingspage,
    name: KZ.N_('APPLICATION'),
    description: KZ.N_('Logs, Statistics, Factory Reset'),
  },
  {
    page: PageTypes.systemsettingspage,
    name: KZ.N_('SYSTEM'),
    description: KZ.N_('Alerts, Inactivity Timeout'),
  },
];

type ConfigurationSettingsSectionProps = {
  /** The area beside which the entries stand. Another one takes its place, also on the way back. */
  openPage?: PageType;
};

/** One entry for each area of settings. */
export function ConfigurationSettingsSection({ openPage }: ConfigurationSettingsSectionProps) {
  const canBeNotified = useStores(PushNotificationsStore.isOffered);
  // Drops one entry only: all seven areas are there where notifications are offered, and six where
  // they aren't.
  const areas = AREAS.filter(({ page }) => canBeNotified || page !== PageTypes.pushnotificationsettingspage);
  return (
    <PageSection className={styles.areas}>
      {areas.map(({ page, name, description }) => (
        <PageSectionItem key={page} name={name} isCurrent={page === openPage} onTap={() => openArea(page)}>
          {KZ._(description)}
        </PageSectionItem>
      ))}
    </PageSection>
  );
}

/**
 * Goes by the page that is current at the time of the tap, and not by openPage, which only marks
 * an entry.
 */
function openArea(page: PageType): void {
  const { pageId } = ApplicationStore.getCurrentPageInfo();
  // Without this, a tap on the open area would go on to remove that very page from the history.
  if (page === pageId) return;
  if (page === PageTypes.serversettingspage) ServerActions.setIsMenuButton(false); // the way leads back here
  ApplicationActions.changePage(page);
  // Beside the camera settings, a tap on the system entry first makes the history configuration,
  // camera settings, system. Taking out the page just left makes it configuration, system. The
  // configuration page itself stays, as the way back needs it.
  if (pageId !== PageTypes.configuration) ApplicationActions.removePageFromHistory(pageId);
}
