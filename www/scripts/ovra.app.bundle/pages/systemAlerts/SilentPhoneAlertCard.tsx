import ApplicationActions from '../../actions/ApplicationActions';
import SystemAlertsActions from '../../actions/SystemAlertsActions';
import { PageTypes } from '../../libs/PageTypes';
import type { AlertTexts } from './describeAlert';
import { SystemAlertsCard } from './SystemAlertsCard';

/** Tells of notifications that the phone doesn't allow, and leads to where the user has chosen them. */
export const SilentPhoneAlertCard = ({ texts }: { texts: AlertTexts }) => (
  <SystemAlertsCard
    texts={texts}
    buttons={[
      {
        text: KZ._('Configure'),
        action: () => ApplicationActions.changePage(PageTypes.pushnotificationsettingspage),
      },
    ]}
    onDismiss={SystemAlertsActions.dismissSilentPhoneAlert}
  />
);
