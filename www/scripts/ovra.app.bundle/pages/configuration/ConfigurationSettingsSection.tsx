import { PageSection } from '../../common/pageSections/PageSection';
import { PageTypes } from '../../libs/PageTypes';
import { useStores } from '../../libs/useStores';
import PushNotificationsStore from '../../stores/PushNotificationsStore';
import { ConfigurationEntry } from './ConfigurationEntry';

/** One entry for each area of settings. On wide screens they also stand beside the area that is open. */
export function ConfigurationSettingsSection() {
  const canBeNotified = useStores([PushNotificationsStore], PushNotificationsStore.getEnabled);
  return (
    <PageSection>
      <ConfigurationEntry name={KZ.N_('SERVERS')} page={PageTypes.serversettingspage}>
        {KZ._('Add, Edit, or Remove Servers')}
      </ConfigurationEntry>
      <ConfigurationEntry name={KZ.N_('CAMERA SETTINGS')} page={PageTypes.camerasettingspage}>
        {KZ._('Overlays, Quality, and Thumbnails')}
      </ConfigurationEntry>
      {canBeNotified && (
        <ConfigurationEntry name={KZ.N_('PUSH NOTIFICATIONS')} page={PageTypes.pushnotificationsettingspage}>
          {KZ._('Analytics and Event Monitoring')}
        </ConfigurationEntry>
      )}
      <ConfigurationEntry
        name={KZ.N_('SECURITY INTEGRATIONS')}
        page={PageTypes.securityintegrationssettingspage}
      >
        {KZ._('Set Credentials and View Status')}
      </ConfigurationEntry>
      <ConfigurationEntry name={KZ.N_('VIDEO PUSH')} page={PageTypes.videopushsettingspage}>
        {KZ._('Video Reciept and Local Name')}
      </ConfigurationEntry>
      <ConfigurationEntry name={KZ.N_('APPLICATION')} page={PageTypes.applicationsettingspage}>
        {KZ._('Logs, Statistics, Factory Reset')}
      </ConfigurationEntry>
      <ConfigurationEntry name={KZ.N_('SYSTEM')} page={PageTypes.systemsettingspage}>
        {KZ._('Alerts, Inactivity Timeout')}
      </ConfigurationEntry>
    </PageSection>
  );
}
