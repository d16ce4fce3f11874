/*
 * Shows the offer while ApplicationStore holds the content of a defaults file, and an error dialog
 * once applying it has failed. Apply hands the parsed content to the backup import, run as an
 * attempt that can be cancelled. Both dialogs end through the same dismissal, which takes the
 * content out of the store and so closes the offer.
 */
import { useState } from 'react';
import ApplicationActions from '../actions/ApplicationActions';
import { TextButton } from '../common/buttons/TextButton';
import { Dialog } from '../common/components/Dialog';
import { useStores } from '../libs/useStores';
import ApplicationStore from '../stores/ApplicationStore';
import { ApplyDefaultsErrorDialog } from './ApplyDefaultsErrorDialog';
import styles from './paragraphs.module.css';
import { useAttempt } from './useAttempt';

/** Offers the built-in defaults to a user who has a configuration already. */
export function ApplyDefaultsDialog() {
  const content = useStores(ApplicationStore.getDefaultsRestoreFile);
  const [hasFailed, setHasFailed] = useState(false);
  const { isRunning, run, cancel } = useAttempt();

  // Cancels a running attempt before the content goes. It also clears the failure, or the error
  // dialog would stay.
  const dismiss = () => {
    cancel();
    setHasFailed(false);
    ApplicationActions.removeDefaultsRestoreFile();
  };
  const apply = () => {
    // Read before the import starts, because the import resets the stores. After a failure this
    // value is recorded again, so that the same defaults don't count as unanswered.
    const file = ApplicationStore.getProcessedDefaultsFile();
    const onFailure = () => {
      setHasFailed(true);
      ApplicationActions.setProcessedDefaultsFile(file); // what the import has put back had no answer yet
    };
    // Loading the module and parsing happen inside the attempt. Content that is no JSON therefore
    // ends in onFailure like a failed import, before anything has been reset.
    run(
      async (signal) => {
        const { importBackup } = await import('../utils/backup/importBackup');
        await importBackup(JSON.parse(content), { signal });
      },
      { onFailure },
    );
  };

  // In this order: the reset inside the import takes the content away, also when it fails afterwards.
  if (hasFailed) return <ApplyDefaultsErrorDialog onDismiss={dismiss} />;
  // Nothing is offered without content, which is also how the dialog disappears after a dismissal.
  if (!content) return null;
  return (
    <Dialog
      title={KZ._('Apply Default Configuration')}
      onRequestClose={dismiss}
      buttons={() => (
        <>
          <TextButton onTap={dismiss}>{KZ._('Cancel')}</TextButton>
          <TextButton onTap={apply} disabled={isRunning}>
            {KZ._('Apply')}
          </TextButton>
        </>
      )}
    >
      <p className={styles.paragraph}>
        {KZ._(
          'A default configuration was specified for this installation.  Would you like to apply this configuration?',
        )}
      </p>
      <p className={styles.paragraph}>
        {KZ._(
          'Applying this configuration will reset all current settings, restoring them to the base default configuration. ',
        )}
      </p>
      <p className={styles.paragraph}>{KZ._('This operation cannot be undone.')}</p>
    </Dialog>
  );
}
