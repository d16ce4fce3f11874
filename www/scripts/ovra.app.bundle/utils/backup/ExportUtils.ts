import { mapValues } from 'es-toolkit';
import { credentials } from '../../libs/device/credentials';
import { OemContent } from '../../libs/OemContent';
import { stateContainer } from '../../stores/container';
import { toBackupPart } from '../storage/backupParts';
import { exportData } from '../storage/container';
import { STORAGE_KEYS } from '../storage/StorageKeys';

export { decryptExportData, encryptExportData } from './encryption';

export const EXPORT_MIME_TYPE = 'application/vura';

/** This run can't read the saved passwords. A backup with credentials would hold empty ones. */
export class LockedPasswordsError extends Error {}

/** Everything that a backup holds, as an object of JSON values. */
export async function generateExportData(includeCredentials = false): Promise<Record<string, unknown>> {
  if (includeCredentials && credentials.state === 'waiting') throw new LockedPasswordsError();
  const parts = STORAGE_KEYS.map(({ key, store }) => [key, store.toExportData(includeCredentials)]);
  const all = {
    ...Object.fromEntries(parts),
    ...(await stateContainer.dispatch(exportData(includeCredentials))),
  };
  return {
    ...mapValues(all, (part) => toBackupPart(part, includeCredentials)),
    clientVersion: OemContent.version,
  };
}

export function isExportDataUnencrypted(text: string): boolean {
  try {
    JSON.parse(text);
    return true;
  } catch {
    return false;
  }
}
