/*
 * Asks for confirmation, removes the stored data and reloads the page. The reload comes at once
 * after a complete reset, otherwise after a message that some data is left.
 */
import ApplicationActions from '../../../actions/ApplicationActions';
import { PageSectionItem } from '../../../common/pageSections/PageSectionItem';
import { MessageDialogTypes } from '../../../types/MessageDialog';
import { resetInstallation } from '../../../utils/storage/resetInstallation';

const askForReset = () =>
  ApplicationActions.showMessageDialog({
    message: KZ._('Resetting all data cannot be reverted.  Are you sure you want to reset?'),
    type: MessageDialogTypes.YES_NO,
    onOK: () => void reset(),
  });

async function reset(): Promise<void> {
  // A false result means that something remained, not that nothing was removed.
  const isComplete = await resetInstallation();
  const restart = () => location.reload();
  if (isComplete) return restart();
  const message = KZ._(
    'Some of the data could not be removed. The application tries again when it restarts.',
  );
  // Either answer reloads, so the user can't go on working with half of the data gone.
  ApplicationActions.showMessageDialog({ message, onOK: restart, onCancel: restart });
}

/** Forgets everything, so that the next start is a first run. */
export const ResetAllDataSectionItem = () => (
  <PageSectionItem name={KZ.N_('Reset All Data')} onTap={askForReset}>
    {KZ._('Reset all application data to defaults.')}
  </PageSectionItem>
);
