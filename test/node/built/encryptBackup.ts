import { createCipheriv, createHash, randomBytes } from 'node:crypto';

/** The file in which the application would save these sections. Each letter stands for one byte. */
export function encryptBackup(sections: object, passphrase: string): string {
  const vector = randomBytes(16);
  const key = createHash('sha256').update(passphrase, 'latin1').digest();
  const cipher = createCipheriv('aes-256-cbc', key, vector);
  const content = [vector, cipher.update(JSON.stringify(sections), 'latin1'), cipher.final()];
  return Buffer.concat(content).toString('latin1');
}
