/** What the backup of the application is measured against: the same file, made by a page that does nothing else. */

const escapeWide = (json: string) =>
  json.replace(/[\u0100-\uffff]/g, (unit) => `\\u${unit.charCodeAt(0).toString(16).padStart(4, '0')}`);

function readBytes(text: string): Uint8Array<ArrayBuffer> {
  const bytes = new Uint8Array(text.length);
  for (let index = 0; index < text.length; index++) bytes[index] = text.charCodeAt(index);
  return bytes;
}

/** Each byte as the character of that number. */
function writeBytes(bytes: Uint8Array): string {
  const PIECE = 2 ** 13; // a function takes only so many arguments
  let text = '';
  for (let start = 0; start < bytes.length; start += PIECE)
    text += String.fromCharCode(...bytes.subarray(start, start + PIECE));
  return text;
}

Object.assign(window, {
  /** Gives the milliseconds that it takes. */
  async makeBackup(record: object, passphrase: string): Promise<number> {
    const startedAt = performance.now();
    const digest = await crypto.subtle.digest('SHA-256', readBytes(passphrase));
    const key = await crypto.subtle.importKey('raw', digest, 'AES-CBC', false, ['encrypt']);
    const iv = crypto.getRandomValues(new Uint8Array(16));
    const text = readBytes(escapeWide(JSON.stringify(record)));
    const content = await crypto.subtle.encrypt({ name: 'AES-CBC', iv }, key, text);
    new Blob([writeBytes(iv), writeBytes(new Uint8Array(content))]);
    return performance.now() - startedAt;
  },
});
