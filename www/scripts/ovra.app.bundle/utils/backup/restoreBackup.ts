import { Logger } from '../../libs/Logger';
import { OemContent } from '../../libs/OemContent';
import { BackupError } from '../../types/BackupError';
import { documentIn, isStoredDocument, type StoredDocument, textIn } from '../../types/StoredDocument';
import { Version } from '../../types/Version';
import { CONTAINER_KEY } from '../storage/container';
import { decryptExportData } from './ExportUtils';
import { importBackup } from './importBackup';

const logger = Logger.getLogger('restoreBackup');

type Options = {
  /** Given exactly when the file is encrypted. */
  passphrase?: string;
  signal?: AbortSignal;
};

/** Imports a file that was opened with the application, once it has proven to be a backup that this client can read. */
export async function restoreBackup(file: string, { passphrase, signal }: Options = {}): Promise<void> {
  const backup: unknown = JSON.parse(passphrase === undefined ? file : await decrypt(file, passphrase));
  if (!isStoredDocument(backup)) throw new BackupError('invalid');
  checkVersion(backup.clientVersion ?? '');
  if (!listsWebServices(backup)) throw new BackupError('invalid');
  await importBackup(backup, { signal });
}

const decrypt = (file: string, passphrase: string): Promise<string> =>
  decryptExportData(file, passphrase).catch(() => {
    throw new BackupError('undecryptable');
  });

function checkVersion(clientVersion: unknown): void {
  if (clientVersion === '') return;
  if (typeof clientVersion !== 'string') throw new BackupError('invalid');
  const written = Version.populateFromString(clientVersion);
  if (!written) throw new BackupError('corruptVersion');
  const own = Version.populateFromString(OemContent.version);
  if (!own) {
    logger.error('Mobile client version is corrupt.');
    throw new BackupError('corruptClientVersion');
  }
  if (own.lessThan(written)) throw new BackupError('newerVersion');
}

/** Every backup has this list, if only an empty one. Files of other programs have "settings" and "history" too. */
function listsWebServices(backup: StoredDocument): boolean {
  const { services } = documentIn(documentIn(backup, CONTAINER_KEY), 'service');
  return (
    Array.isArray(services) &&
    services.every((service) => isStoredDocument(service) && textIn(service, 'url'))
  );
}
