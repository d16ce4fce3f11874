// Texts in which each character stands for one byte, as in an encrypted backup.

/** So many arguments every engine takes in one call. Byte by byte, ten megabytes would freeze the page. */
const BYTES_AT_ONCE = 8192;

/** The low byte of each half of a character. */
export function toBytes(text: string): Uint8Array<ArrayBuffer> {
  const bytes = new Uint8Array(text.length);
  for (let index = 0; index < text.length; index++) bytes[index] = text.charCodeAt(index);
  return bytes;
}

export function toText(bytes: Uint8Array): string {
  let text = '';
  for (let start = 0; start < bytes.length; start += BYTES_AT_ONCE) {
    text += Reflect.apply(String.fromCharCode, undefined, bytes.subarray(start, start + BYTES_AT_ONCE));
  }
  return text;
}
