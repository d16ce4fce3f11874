import SystemAlertsActions from '../../actions/SystemAlertsActions';
import { openInSystemBrowser } from '../../libs/device/UrlUtils';
import { OemContent } from '../../libs/OemContent';
import type { AlertTexts } from './describeAlert';
import { SystemAlertsCard } from './SystemAlertsCard';

/** Leads to the release notes of the version that runs. */
export const WhatsNewAlertCard = ({ texts }: { texts: AlertTexts }) => (
  <SystemAlertsCard
    texts={texts}
    buttons={[
      { text: KZ._('View Release Notes'), action: () => openInSystemBrowser(OemContent.url.whatsNew) },
    ]}
    onDismiss={SystemAlertsActions.dismissWhatsNewAlert}
  />
);
