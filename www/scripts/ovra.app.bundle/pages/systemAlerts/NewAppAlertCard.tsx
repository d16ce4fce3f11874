import SystemAlertsActions from '../../actions/SystemAlertsActions';
import { goToAppStore } from '../../libs/device/UrlUtils';
import type { AlertTexts } from './describeAlert';
import { SystemAlertsCard } from './SystemAlertsCard';

/** Offers the successor of this application. */
export const NewAppAlertCard = ({ texts }: { texts: AlertTexts }) => (
  <SystemAlertsCard
    texts={texts}
    buttons={[{ text: KZ._('Download Now'), action: goToAppStore }]}
    onDismiss={SystemAlertsActions.dismissNewAppAlert}
  />
);
