import { useEffect, useState } from 'react';
import type * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import { DeviceUtils } from '../libs/device/DeviceUtils';
import { goToAppStore } from '../libs/device/UrlUtils';
import { useStores } from '../libs/useStores';
import ApplicationStore from '../stores/ApplicationStore';
import ServerStore from '../stores/ServerStore';
import { MessageDialogTypes } from '../types/MessageDialog';
import { Version } from '../types/Version';

/** The oldest recorder that the successor of this application works with. */
const SERVER_SUPPORTS_NEWAPP = new Version(24, 9);

function supportsNewApp({ detailInfo }: KZWEB2.Server): boolean {
  const version = Version.populateFromString(detailInfo?.version);
  return version !== undefined && !version.lessThan(SERVER_SUPPORTS_NEWAPP);
}

function canUseNewApp(): boolean {
  if (!DeviceUtils.isDevice()) return false;
  const servers = ServerStore.getServers();
  return servers.length === 0 || servers.some(supportsNewApp);
}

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
  });
}

/** Tells of the successor of this application, until the user has answered. It decides once, when it is mounted. */
export function NewAppDialog() {
  const [isSuitable] = useState(canUseNewApp);
  const isWaiting = useStores([ApplicationStore], ApplicationStore.isConfigurationOffered);
  useEffect(() => {
    if (isSuitable && !isWaiting && !ApplicationStore.isNewAppDialogDismissed()) showMessage();
  }, [isSuitable, isWaiting]);
  return null;
}
