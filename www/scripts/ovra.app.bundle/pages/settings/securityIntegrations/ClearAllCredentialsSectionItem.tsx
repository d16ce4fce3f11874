/*
 * Offers to clear the credentials of all devices, after a question. The row can be tapped only
 * while at least one enabled device has a log-in to forget.
 */
import ApplicationActions from '../../../actions/ApplicationActions';
import SecurityIntegrationsActions from '../../../actions/SecurityIntegrationsActions';
import { PageSectionItem } from '../../../common/pageSections/PageSectionItem';
import { useStores } from '../../../libs/useStores';
import SecurityIntegrationsStore from '../../../stores/SecurityIntegrationsStore';
import { MessageDialogTypes } from '../../../types/MessageDialog';
import { hasCredentials } from './deviceLogin';

/** Logs the user out of every device, and forgets every log-in. */
export function ClearAllCredentialsSectionItem() {
  // Worked out from the stores, so the row changes as devices log in or out. A kept log-in counts
  // even while its device is not connected.
  const isEnabled = useStores(() => SecurityIntegrationsStore.getEnabledDevices().some(hasCredentials));
  return (
    <PageSectionItem name={KZ.N_('Clear All Credentials')} disabled={!isEnabled} onTap={askFirst}>
      {KZ._('Clears all stored credentials for all devices.')}
    </PageSectionItem>
  );
}

const askFirst = () =>
  ApplicationActions.showMessageDialog({
    message: KZ._('Are you sure you want to clear all credentials?'),
    type: MessageDialogTypes.YES_NO,
    onOK: () => SecurityIntegrationsActions.clearAllCredentials(),
  });
