import { delay, noop, withTimeout } from 'es-toolkit';
import HostDeviceActions from '../actions/HostDeviceActions';
import { type FileBridge, getPhoneShell } from '../host/phoneShell';
import { toBytes, toText } from '../libs/byteTexts';
import { generateShortId } from '../libs/GeneralUtils';
import { Logger } from '../libs/Logger';
import { isStoredDocument, textIn } from '../types/StoredDocument';
import { parse, readText } from './storage/storedTexts';

/*
 * Web services know a phone by ids: as one that they notify, and as a display. A phone that was set up from the system backup of
 * another one has a copy of them, and would take away what is sent to that one. So the ids are stored with a mark that stands in the
 * cache directory as well, which no such backup copies. Phones empty it now and then: then the token decides by which the push network
 * knows the phone.
 */

const logger = Logger.getLogger('installation');

/** The name of the file with the mark, and of what local storage has of both. */
export const INSTALLATION_KEY = 'installation';

/** Milliseconds that the phone may take for its files. */
const FILE_PATIENCE = 2000;

/** Milliseconds. New ids cost less than two phones with the same, so nobody waits for ever for a push network that is out of reach. */
const TOKEN_PATIENCE = 10_000;

let isKnown = true;
let areIdsOwn = Promise.resolve(true);
let takeToken: (token: string) => void = noop;

/** Finds out whether the stored ids are this phone's own, and has them forgotten where they aren't. To be called at each start. */
export function identifyInstallation(): void {
  const files = getPhoneShell()?.files;
  isKnown = !files;
  if (!files) return;
  const token = new Promise<string>((resolve) => {
    takeToken = resolve;
  });
  areIdsOwn = identify(files, token).then((isOwn) => {
    isKnown = true;
    return isOwn;
  });
}

/** Until this is known, no web service may be told to forget this phone: it might forget another one. */
export const isInstallationKnown = (): boolean => isKnown;

/** Tells whether the ids of the last run are still there, as soon as that is known. */
export const untilInstallationKnown = (): Promise<boolean> => areIdsOwn;

/** Takes the token by which the push network knows this phone. Wait for it before a web service is told of that. */
export async function confirmInstallation(token: string): Promise<void> {
  takeToken(token);
  await areIdsOwn;
  store(read().mark, await digest(token));
}

async function identify(files: FileBridge, token: Promise<string>): Promise<boolean> {
  const { mark, tokenDigest } = read();
  const found = await withTimeout(
    () => files.readText(files.cacheDirectory + INSTALLATION_KEY),
    FILE_PATIENCE,
  ).catch(noop);
  if (mark && mark === found) return true;

  // An earlier version has stored no mark.
  const isOwn =
    !mark ||
    (tokenDigest !== '' && tokenDigest === (await Promise.race([token.then(digest), delay(TOKEN_PATIENCE)])));
  if (!isOwn) HostDeviceActions.forgetIds();
  store(found || (await writeMark(files)), isOwn ? tokenDigest : '');
  return isOwn;
}

/** Gives nothing where the phone takes no file. Then the next start finds no mark that it would have to look for. */
async function writeMark(files: FileBridge): Promise<string> {
  const mark = generateShortId();
  const write = () => files.write(files.cacheDirectory, INSTALLATION_KEY, new Blob([mark]));
  return withTimeout(write, FILE_PATIENCE).then(
    () => mark,
    () => '',
  );
}

function read(): { mark: string; tokenDigest: string } {
  const stored = parse(readText(INSTALLATION_KEY));
  const document = isStoredDocument(stored) ? stored : {};
  return { mark: textIn(document, 'mark'), tokenDigest: textIn(document, 'tokenDigest') };
}

function store(mark: string, tokenDigest: string): void {
  try {
    localStorage.setItem(INSTALLATION_KEY, JSON.stringify({ mark, tokenDigest }));
  } catch (reason) {
    logger.warn('the installation is not marked', reason); // no room, or a reset has ended all writing
  }
}

/** Nobody can send anything by a digest. */
async function digest(token: string): Promise<string> {
  const bytes = await crypto.subtle?.digest('SHA-256', toBytes(token));
  return bytes ? btoa(toText(new Uint8Array(bytes))) : '';
}
