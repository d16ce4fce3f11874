import { toText } from '../byteTexts';
import { readSystemFileUri } from './readSystemFile';
import { decodePart, withoutLogin } from './UrlUtils';

/** In milliseconds. After this nobody expects the question any more that follows the loading. */
const TIMEOUT = 30_000;

/** Reads a backup from wherever it was opened: a file of the phone, or an address of the web. */
export async function readRestoreFile(address: string): Promise<string> {
  if (/^(file|content):/i.test(address)) return readSystemFileUri(address);
  const url = new URL(address, location.href);
  const response = await fetch(withoutLogin(url), {
    headers: loginOf(url),
    signal: AbortSignal.timeout(TIMEOUT),
  });
  // Some web views answer 0 for what is part of the application itself.
  if (response.status !== 200 && response.status !== 0) throw new Error(`Status ${response.status}`);
  return response.text();
}

/** A browser refuses to fetch an address with a log-in inside, and repeats the password in its complaint. */
function loginOf({ username, password }: URL): HeadersInit {
  if (!username && !password) return {};
  const login = new TextEncoder().encode(decodePart(`${username}:${password}`));
  return { Authorization: `Basic ${btoa(toText(login))}` };
}
