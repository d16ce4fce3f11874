import ApplicationActions from '../../actions/ApplicationActions';
import { getPhoneShell } from '../../host/phoneShell';
import { MissingFileError, readSystemFile } from '../../libs/device/readSystemFile';
import ApplicationStore from '../../stores/ApplicationStore';
import { problemOf } from '../../types/BackupError';
import { isStoredDocument } from '../../types/StoredDocument';

export const LOCAL_DEFAULTS_FILENAME = 'defaults-import.vura-bundle';

/**
 * Imports, offers or ignores the configuration that was packed with the application. Each text of the file is
 * acted on once. Never fails, and tells nobody of a failure: the user has not asked for any of this.
 */
export async function applyDefaults(): Promise<void> {
  const file = await readDefaultsFile();
  if (file === undefined || file === ApplicationStore.getProcessedDefaultsFile()) return;
  try {
    await actOn(file);
  } catch (reason) {
    // A broken file stays broken, but the vault may work at the next start.
    if (problemOf(reason) === 'secretsNotSaved') return;
  }
  ApplicationActions.setProcessedDefaultsFile(file);
}

/** Empty when there is no file. Nothing when that is not known: the same file must not pass for a new one later. */
async function readDefaultsFile(): Promise<string | undefined> {
  const files = getPhoneShell()?.files;
  if (!files) return undefined;
  return readSystemFile(files.applicationDirectory, LOCAL_DEFAULTS_FILENAME).catch((reason) =>
    reason instanceof MissingFileError ? '' : undefined,
  );
}

async function actOn(file: string): Promise<void> {
  const defaults: unknown = file && JSON.parse(file);
  if (!isStoredDocument(defaults) || !defaults.content) return;
  const content = String(defaults.content);
  if (ApplicationStore.isFirstRun() || (defaults.upgrade && defaults.force)) {
    const { importBackup } = await import('./importBackup'); // hardly any start needs it
    await importBackup(JSON.parse(content), { defaultsFile: file });
  } else if (defaults.upgrade) {
    ApplicationActions.setDefaultsRestoreFile(content);
  }
}
