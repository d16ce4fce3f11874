/*
 * Confirms the replacing of all settings, asks for a passphrase where the backup needs one, then
 * runs the restore and either closes or says why it failed. Whether the file is encrypted is read
 * from its contents, and decides both whether the passphrase field is drawn and whether the button
 * waits for text. Button and Enter key share one function, which hands the work to useAttempt
 * together with an abort signal. A failure is reduced to a BackupProblem, and its text is looked
 * up at drawing.
 */
import { useMemo, useState } from 'react';
import { TextButton } from '../common/buttons/TextButton';
import { Dialog } from '../common/components/Dialog';
import { type BackupProblem, problemOf } from '../types/BackupError';
import { isExportDataUnencrypted } from '../utils/backup/ExportUtils';
import { restoreBackup } from '../utils/backup/restoreBackup';
import { RestoreDialogError } from './RestoreDialogError';
import { RestoreDialogMessage } from './RestoreDialogMessage';
import { RestoreDialogPassword } from './RestoreDialogPassword';
import { useAttempt } from './useAttempt';

/**
 * Record makes the compiler demand a text for each BackupProblem, so a new kind of problem can't
 * be forgotten here.
 */
const PROBLEM_TEXTS: Record<BackupProblem, string> = {
  undecryptable: KZ.N_('Unable to decrypt file: invalid passphrase or settings.'),
  invalid: KZ.N_('Restore file is invalid.'),
  corruptVersion: KZ.N_('Corrupt backup file.'),
  corruptClientVersion: KZ.N_('Unable to restore backup.'),
  newerVersion: KZ.N_('Client version is lower than backup version.'),
  tooLarge: KZ.N_('The backup is too large to be stored on this device.'),
  secretsNotSaved: KZ.N_('The passwords in the backup could not be saved on this device.'),
};

type RestoreQuestionProps = {
  file: string;
  path: string;
  onClose: () => void;
};

/** The dialog for one file. When it goes, so does the restore that it has begun. */
export function RestoreQuestion({ file, path, onClose }: RestoreQuestionProps) {
  const isEncrypted = useMemo(() => !isExportDataUnencrypted(file), [file]);
  const [passphrase, setPassphrase] = useState('');
  const [problem, setProblem] = useState<BackupProblem>();
  const { isRunning, run } = useAttempt();
  // With an encrypted file, '' gives false and a single character gives true; an unencrypted file
  // needs no text. A running restore blocks both.
  const canRestore = !isRunning && (!isEncrypted || passphrase !== '');

  const restore = () => {
    // Enter in the passphrase field comes here as well, where no disabled button holds it back.
    if (!canRestore) return;
    run((signal) => restoreBackup(file, { passphrase: isEncrypted ? passphrase : undefined, signal }), {
      onSuccess: onClose,
      // The dialog stays open and keeps the passphrase, so that it can be corrected and tried
      // again.
      onFailure: (reason) => setProblem(problemOf(reason)),
    });
  };

  return (
    <Dialog
      title={KZ._('Restore Configuration')}
      onRequestClose={onClose}
      buttons={() => (
        <>
          <TextButton onTap={onClose}>{KZ._('Cancel')}</TextButton>
          <TextButton onTap={restore} disabled={!canRestore}>
            {KZ._('Restore')}
          </TextButton>
        </>
      )}
    >
      <RestoreDialogMessage path={path} />
      <RestoreDialogError content={problem ? KZ._(PROBLEM_TEXTS[problem]) : ''} />
      {isEncrypted && (
        <RestoreDialogPassword passphrase={passphrase} onChange={setPassphrase} onEnter={restore} />
      )}
    </Dialog>
  );
}
