/** Searches for secrets where none may stand, such as in a log. Runs in browsers and in Node.js. */

/** How much of what stands before and after a secret is told with it, to say where it comes from. */
const CONTEXT = 60;

/**
 * Gives a line for each secret that stands in a text or a file: as it is, percent-encoded, JSON-escaped, or any of these
 * in base64. What is compressed or encrypted has to be opened first.
 */
export function findSecrets(content: string | Uint8Array, secrets: readonly string[]): string[] {
  const searched = toByteText(content);
  return [...new Set(secrets)].flatMap((secret) => {
    requireRareness(secret);
    const form = formsOf(secret).find((text) => searched.includes(text));
    if (form === undefined) return [];
    const place = searched.indexOf(form);
    const found = searched.slice(Math.max(0, place - CONTEXT), place + form.length + CONTEXT);
    return [`"${secret}" stands in "${found}"`];
  });
}

/** A word such as "gate" is in many texts, and a number such as 0x1f even more so. */
function requireRareness(secret: string): void {
  if (secret.length < 6 || /^[a-z]+$/i.test(secret))
    throw new Error(`"${secret}" may stand anywhere by chance: a secret to search for needs a rarer text.`);
}

function formsOf(secret: string): string[] {
  const percent = encodeURIComponent(secret);
  const formField = new URLSearchParams({ '': secret }).toString().slice(1);
  const json = escapeAsJson(secret);
  const texts = [
    secret,
    percent,
    formField,
    ...[percent, formField].map((text) => text.replace(/%../g, (code) => code.toLowerCase())),
    json,
    escapeAsJson(json), // a document that holds another one as a text
    json.replace(/[^ -~]/g, (unit) => `\\u${unit.charCodeAt(0).toString(16).padStart(4, '0')}`),
  ].map(toByteText);
  return [...new Set([...texts, ...texts.flatMap(encodeInBase64)])];
}

const escapeAsJson = (text: string) => JSON.stringify(text).slice(1, -1);

/** Base64 turns three bytes into four characters, so a secret looks different at each of three places. */
function encodeInBase64(byteText: string): string[] {
  return [0, 1, 2].flatMap((before) => {
    const [first, end] = [Math.ceil((before * 8) / 6), Math.floor(((before + byteText.length) * 8) / 6)];
    const own = btoa('\0'.repeat(before) + byteText).slice(first, end); // the others depend on its neighbours as well
    return [own, own.replaceAll('+', '-').replaceAll('/', '_')];
  });
}

/** A character for each byte; a text counts as UTF-8. */
function toByteText(content: string | Uint8Array): string {
  const bytes = typeof content === 'string' ? new TextEncoder().encode(content) : content;
  const PIECE = 2 ** 15; // a function takes only so many arguments
  let text = '';
  for (let start = 0; start < bytes.length; start += PIECE)
    text += String.fromCharCode(...bytes.subarray(start, start + PIECE));
  return text;
}
