import { untilReleased } from '@brinmoor/presses';
import { useEffect, useState } from 'react';
import ApplicationActions from '../actions/ApplicationActions';
import { goToAppStore } from '../libs/device/UrlUtils';
import { useStores } from '../libs/useStores';
import ApplicationStore from '../stores/ApplicationStore';
import SystemAlertsStore from '../stores/SystemAlertsStore';
import { MessageDialogTypes } from '../types/MessageDialog';

function showMessage(): void {
  const dismiss = () => ApplicationActions.setNewAppDialogDismiss.defer(true);
  ApplicationActions.showMessageDialog.defer({
    type: MessageDialogTypes.CUSTOM,
    message: KZ._(
      'The new Tandrel Mobile app is now available! Download it for improved performance and a modernized user experience (Requires server version 24.09.0 or newer. Please contact your Administrator for details).',
    ),
    customCancelButtonText: KZ._('Dismiss'),
    customOkButtonText: KZ._('Download Now'),
    onCancel: dismiss,
    onOK() {
      goToAppStore();
      dismiss();
    },
    outlivesPage: true,
  });
}

/** Tells of the successor of this application, until the user has answered. It decides once, when it is mounted. */
export function NewAppDialog() {
  const [isSuitable] = useState(SystemAlertsStore.canUseNewApp);
  const isWaiting = useStores(ApplicationStore.isConfigurationOffered);
  useEffect(() => {
    if (!isSuitable || isWaiting || ApplicationStore.isNewAppDialogDismissed()) return;
    const isReleased = untilReleased(); // it would take the focus from what is being held
    if (isReleased) void isReleased.then(showMessage);
    else showMessage();
  }, [isSuitable, isWaiting]);
  return null;
}
