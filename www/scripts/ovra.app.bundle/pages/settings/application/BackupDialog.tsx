/*
 * Collects two choices, whether credentials go in and which passphrase to use, and turns them into
 * a backup that is handed over as a file. The export data becomes JSON, is encrypted if there is a
 * passphrase, and ends up in handOverFiles. Only the making of the text runs as an attempt with
 * its own callbacks; the handing over goes on by itself after the dialog has asked to be closed.
 * Failures of both stages are put into words by one function and leave through onError.
 */
import { useState } from 'react';
import { TextButton } from '../../../common/buttons/TextButton';
import { Dialog } from '../../../common/components/Dialog';
import { RevealableInput } from '../../../common/inputs/RevealableInput';
import { Toggle } from '../../../common/inputs/Toggle';
import { useAttempt } from '../../../dialogs/useAttempt';
import { Logger } from '../../../libs/Logger';
import { OemContent } from '../../../libs/OemContent';
import { dateTimeText, formatString } from '../../../libs/UiUtils';
import {
  EXPORT_MIME_TYPE,
  encryptExportData,
  generateExportData,
  LockedPasswordsError,
} from '../../../utils/backup/ExportUtils';
import { handOverFiles } from '../../../utils/handOverFiles';
import styles from './BackupDialog.module.css';

type BackupDialogProps = {
  display?: boolean;
  onDismiss: () => void;
  /** Gets what to tell the user. It may come after the dialog has closed. */
  onError: (message: string) => void;
};

/** Asks what a backup is to hold, and makes it. What the user has entered stays until "Cancel", or the page is left. */
export function BackupDialog({ display = false, onDismiss, onError }: BackupDialogProps) {
  const [includesCredentials, setIncludesCredentials] = useState(false);
  const [passphrase, setPassphrase] = useState('');
  const { isRunning, run, cancel: callOff } = useAttempt();

  const cancel = () => {
    // Runs for the "Cancel" button and for the dialog's own close request alike, so both drop the
    // passphrase. The success path calls onDismiss alone and leaves the entries in place.
    callOff();
    setIncludesCredentials(false);
    setPassphrase('');
    onDismiss();
  };
  const backUp = () =>
    run(() => createBackup(includesCredentials, passphrase), {
      onSuccess(backup) {
        // Not awaited, so run never sees this promise. Without a catch of its own, a failed share
        // would go unreported.
        shareBackup(backup).catch((reason) => {
          Logger.error('Export configuration file failed.', reason);
          onError(explain(reason));
        });
        onDismiss();
      },
      // Leaves the dialog open behind the message. BackupItem closes it once the user dismisses
      // that message.
      onFailure: (reason) => onError(explain(reason)),
    });

  return (
    <Dialog
      title={KZ._('Backup Configuration')}
      isOpen={display}
      onRequestClose={cancel}
      buttons={() => (
        <>
          <TextButton onTap={cancel}>{KZ._('Cancel')}</TextButton>
          <TextButton onTap={backUp} disabled={isRunning || (includesCredentials && !passphrase)}>
            {KZ._('Backup')}
          </TextButton>
        </>
      )}
    >
      <p className={styles.paragraph}>
        {KZ._('Enter a passphrase to encrypt the generated backup. ')}
        {KZ._('If including credentials, the passphrase is required.')}
      </p>
      <RevealableInput
        label={includesCredentials ? KZ.N_('Passphrase:') : KZ.N_('Passphrase (Optional):')}
        value={passphrase}
        onChange={setPassphrase}
      />
      {/* biome-ignore lint/a11y/noLabelWithoutControl: the switch is in the row */}
      <label className={styles.switch}>
        {KZ._('Include credentials:')}
        <Toggle
          label={KZ._('Include credentials:')}
          checked={includesCredentials}
          onToggle={() => setIncludesCredentials(!includesCredentials)}
        />
      </label>
    </Dialog>
  );
}

async function createBackup(includeCredentials: boolean, passphrase: string): Promise<string> {
  const text = JSON.stringify(await generateExportData(includeCredentials));
  // An empty passphrase yields plain JSON. Nothing here checks that against the credentials; the
  // disabled "Backup" button keeps that pair from arriving.
  return passphrase ? encryptExportData(text, passphrase) : text;
}

function shareBackup(backup: string): Promise<void> {
  // One moment serves both the file and the message, so the two can't name different times.
  const time = new Date();
  return handOverFiles([
    {
      content: backup,
      title: `${OemContent.productName}-config-export`,
      time,
      extension: 'vura',
      mimeType: EXPORT_MIME_TYPE,
      message: `${describeOrigin(time)}\r\n${describeUse()}`,
    },
  ]);
}

const describeOrigin = (time: Date) =>
  formatString(KZ._('The following backup was created from {0} at {1}.'), [
    OemContent.productName,
    dateTimeText(time, false),
  ]);

const describeUse = () =>
  formatString(KZ._('Opening this file on a device will prompt {0} to restore the configuration.'), [
    OemContent.productName,
  ]);

/**
 * Locked passwords get a text of their own because it asks for a restart first; any other reason
 * gets the general one.
 */
const explain = (reason: unknown) =>
  reason instanceof LockedPasswordsError
    ? KZ._('The saved passwords cannot be read right now. Restart the application and try again.')
    : KZ._('An error occurred while backing up the data.  Please try again.');
