import { toBytes, toText } from '../../libs/byteTexts';

const ALGORITHM = 'AES-CBC';
/** Bytes of the initialisation vector, which stands before the encrypted text. */
const VECTOR_LENGTH = 16;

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

async function deriveKey(passphrase: string) {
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
