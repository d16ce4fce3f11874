import { createDecipheriv, createHash } from 'node:crypto';

/** Opens an encrypted backup of the application. Each letter stands for one byte. */
export function decryptBackup(file: string, passphrase: string): string {
  const bytes = Buffer.from(file, 'latin1');
  const key = createHash('sha256').update(passphrase, 'latin1').digest();
  const decipher = createDecipheriv('aes-256-cbc', key, bytes.subarray(0, 16));
  return Buffer.concat([decipher.update(bytes.subarray(16)), decipher.final()]).toString('latin1');
}
