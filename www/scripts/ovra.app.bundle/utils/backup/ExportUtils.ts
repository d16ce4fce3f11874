import { mapValues } from 'es-toolkit';
import { toBytes, toText } from '../../libs/byteTexts';
import { credentials } from '../../libs/device/credentials';
import { OemContent } from '../../libs/OemContent';
import container from '../../stores/container';
import { exportData } from '../storage/container';
import { toBackupPart } from '../storage/documents';
import { STORAGE_KEYS } from '../storage/StorageKeys';

export const EXPORT_MIME_TYPE = 'application/vura';

const ALGORITHM = 'AES-CBC';
/** Bytes of the initialisation vector, which stands before the encrypted text. */
const VECTOR_LENGTH = 16;

/** This run can't read the saved passwords. A backup with credentials would hold empty ones. */
export class LockedPasswordsError extends Error {}

/** Everything that a backup holds, as an object of JSON values. */
export async function generateExportData(includeCredentials = false): Promise<Record<string, unknown>> {
  if (includeCredentials && credentials.isLocked) throw new LockedPasswordsError();
  const parts = STORAGE_KEYS.map(({ key, store }) => [key, store.toExportData(includeCredentials)]);
  const all = {
    ...Object.fromEntries(parts),
    ...(await container.dispatch(exportData(includeCredentials))),
  };
  return {
    ...mapValues(all, (part) => toBackupPart(part, includeCredentials)),
    clientVersion: OemContent.version,
  };
}

/** Encrypts the JSON text of a backup. Each character of the result stands for one byte. */
export async function encryptExportData(text: string, passphrase: string): Promise<string> {
  const key = await deriveKey(passphrase);
  const iv = crypto.getRandomValues(new Uint8Array(VECTOR_LENGTH));
  const content = await crypto.subtle.encrypt({ name: ALGORITHM, iv }, key, toBytes(escapeWide(text)));
  return toText(iv) + toText(new Uint8Array(content));
}

/** Fails when the passphrase is another one, or the text no encrypted backup. */
export async function decryptExportData(text: string, passphrase: string): Promise<string> {
  const key = await deriveKey(passphrase);
  const bytes = toBytes(text);
  const algorithm = { name: ALGORITHM, iv: bytes.slice(0, VECTOR_LENGTH) };
  return toText(new Uint8Array(await crypto.subtle.decrypt(algorithm, key, bytes.slice(VECTOR_LENGTH))));
}

export function isExportDataUnencrypted(text: string): boolean {
  try {
    JSON.parse(text);
    return true;
  } catch {
    return false;
  }
}

async function deriveKey(passphrase: string): Promise<CryptoKey> {
  if (!crypto.subtle) throw new Error('Backups can only be encrypted on a page that was loaded by https.');
  const digest = await crypto.subtle.digest('SHA-256', toBytes(passphrase));
  return crypto.subtle.importKey('raw', digest, ALGORITHM, false, ['encrypt', 'decrypt']);
}

/** The file keeps one byte of each character, so JSON has to spell out those that need two. */
const escapeWide = (json: string): string =>
  json.replace(
    /[\u0100-\uffff]/g,
    (character) => `\\u${character.charCodeAt(0).toString(16).padStart(4, '0')}`,
  );
