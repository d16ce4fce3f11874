/*
 * Draws a section of the settings with two links, one to the rules of analytics and one to the
 * profiles of event monitoring. PushNotificationsStore decides whether it appears at all.
 */
import { PageSection } from '../../common/pageSections/PageSection';
import { PageSectionPageLinkItem } from '../../common/pageSections/PageSectionPageLinkItem';
import { PageTypes } from '../../libs/PageTypes';
import { useStores } from '../../libs/useStores';
import PushNotificationsStore from '../../stores/PushNotificationsStore';

/** Leads to what this device is notified of, where it can be notified at all, or was before. */
export function PushNotificationsSection() {
  const isOffered = useStores(PushNotificationsStore.isOffered);
  // Comes after the hook, since React needs the same hooks in the same order at every rendering.
  if (!isOffered) return null;
  return (
    <PageSection header={KZ.N_('Push Notifications')}>
      <PageSectionPageLinkItem name={KZ.N_('Analytics')} page={PageTypes.pushNotifyRules}>
        {KZ._('Receive push notifications from analytic rules.')}
      </PageSectionPageLinkItem>
      <PageSectionPageLinkItem name={KZ.N_('Event Monitoring')} page={PageTypes.pushNotifyProfiles}>
        {KZ._('Receive push notifications from event monitoring profiles.')}
      </PageSectionPageLinkItem>
    </PageSection>
  );
}
