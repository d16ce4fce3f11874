import { getPhoneShell } from '../../host/phoneShell';
import { Logger } from '../Logger';

/** Under this name local storage has the files that were shared. A phone doesn't list its cache directory. */
export const SHARED_FILES_KEY = 'sharedFiles';

/**
 * Milliseconds in which every receiver has read what it got. While somebody writes a mail, the phone may end the application to make
 * room, and they come back to a new start before they have sent anything.
 */
const READING_TIME = 60 * 60_000;

const logger = Logger.getLogger('sharedFiles');

/** The name of each, and when it was shared, in milliseconds since 1970, by its address. Earlier versions had the time alone. */
type SharedFiles = Readonly<Record<string, { name?: string; sharedAt?: number } | null>>;

/** Keeps a file that is shared: its receiver may read it only after the share sheet has answered. */
export function keepSharedFile(uri: string, name: string): void {
  write({ ...read(), [uri]: { name, sharedAt: Date.now() } });
}

export function forgetSharedFile(uri: string): void {
  const { [uri]: _, ...others } = read();
  write(others);
}

/** The name, or with a number such as "-2" where it would replace a file that is kept, or one of some others. */
export function findFreeName(name: string, others: readonly { name: string }[]): string {
  const taken = [...Object.values(read()), ...others].map((file) => file?.name);
  let free = name;
  for (let number = 2; taken.includes(free); number++)
    free = name.replace(/(\.[^.]*)?$/, (extension) => `-${number}${extension}`);
  return free;
}

/** Removes what was shared before a time. To be called at each start, and when all data is reset. */
export async function removeSharedFiles(before = Date.now() - READING_TIME): Promise<void> {
  const files = getPhoneShell()?.files;
  const known = Object.entries(read());
  const isOld = ([, file]: (typeof known)[number]) => !(Number(file?.sharedAt) >= before);
  const old = known.filter(isOld);
  if (!files || old.length === 0) return;
  write(Object.fromEntries(known.filter((entry) => !isOld(entry))));
  await Promise.all(
    old.map(([uri]) =>
      files.remove(uri).catch((reason) => logger.warn('A shared file stays in the cache.', reason)),
    ),
  );
}

function read(): SharedFiles {
  try {
    return Object(JSON.parse(localStorage.getItem(SHARED_FILES_KEY) ?? '{}'));
  } catch {
    return {}; // the web view lets nothing be stored, or it was spoilt
  }
}

function write(files: SharedFiles): void {
  try {
    localStorage.setItem(SHARED_FILES_KEY, JSON.stringify(files));
  } catch (reason) {
    logger.warn('Shared files stay until the phone empties its cache.', reason);
  }
}
