/** JSON, then UTF-8, then Base64: so an address holds any text, and needs no escaping. */

export function encodeHash(hash: object): string {
  let bytes = '';
  for (const byte of new TextEncoder().encode(JSON.stringify(hash))) bytes += String.fromCharCode(byte);
  return btoa(bytes);
}

/** Gives nothing for a text of another kind. */
export function decodeHash(text: string): unknown {
  try {
    const characters = atob(text);
    const bytes = new Uint8Array(characters.length);
    for (let index = 0; index < bytes.length; index++) bytes[index] = characters.charCodeAt(index);
    return JSON.parse(new TextDecoder().decode(bytes));
  } catch {
    return undefined; // it was no Base64, or no JSON
  }
}
