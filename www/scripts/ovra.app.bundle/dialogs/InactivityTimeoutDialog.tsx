import { Dialog } from '../common/components/Dialog';
import { useStores } from '../libs/useStores';
import ApplicationStore from '../stores/ApplicationStore';

/** Says why live video has stopped. It has no button: whatever the user does takes it away. */
export function InactivityTimeoutDialog() {
  const isOpen = useStores(ApplicationStore.getInactivityDialogState);
  return (
    <Dialog title={KZ._('Inactivity Timeout')} isOpen={isOpen}>
      {KZ._('Live streams have disconnected due to inactivity.')}
    </Dialog>
  );
}
