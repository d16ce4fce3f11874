import * as KZWEB2 from '../../api-v2';

/** A new random GUID (version 4). */
export function generateGuid(): string {
  const digits = crypto.getRandomValues(new Uint8Array(36));
  return 'xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx'.replace(/[xy]/g, (place, index: number) => {
    const digit = (digits[index] ?? 0) % 16;
    return (place === 'x' ? digit : (digit & 3) | 8).toString(16);
  });
}

/** 32 characters, none of which looks like another. */
const ID_CHARACTERS = '0123456789abcdefghjkmnpqrstvwxyz';

/** A new id for something that lives in this client: always twelve small letters and digits. */
export function generateShortId(): string {
  const random = crypto.getRandomValues(new Uint8Array(12));
  return Array.from(random, (byte) => ID_CHARACTERS[byte % ID_CHARACTERS.length]).join('');
}

/** Reads a UTC date text of the web service; null when it is none. */
export const IetfToDate = KZWEB2.util.IETF2Date;
