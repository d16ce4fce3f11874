import { saveFiles } from '@brinmoor/files';
import { type Clock, deviceClock } from '@brinmoor/recordings';
import { delay, withTimeout } from 'es-toolkit';
import { getPhoneShell, type ShareContent } from '../../host/phoneShell';
import { clockHour, clockPeriod } from '../clock';
import { generateShortId } from '../GeneralUtils';
import { Logger } from '../Logger';
import { getFiles } from './readSystemFile';
import { findFreeName, forgetSharedFile, keepSharedFile } from './sharedFiles';

const logger = Logger.getLogger('FileUtils');

/**
 * A time as names of files hold it: 2024-03-07-09-05-03-PM. Where the clock isn't that of this device, its zone follows, such as
 * -GMT-plus-5-30. A plus sign would be escaped in the address of the file, which not every program can undo.
 */
export function fileNameDateTime(instant: Date, clock: Clock = deviceClock): string {
  const { date, time } = clock.fieldsOf(instant);
  const hours = Number(time.slice(0, 2));
  const [minutes, seconds] = [time.slice(3, 5), time.slice(6, 8)];
  const text = [date, clockHour(hours), minutes, seconds, KZ._(clockPeriod(hours))].join('-');
  if (!clock.isOfRecorder) return text;
  const zone = clock.zoneText(instant).replace('-', '-minus-').replace('+', '-plus-').replace(':', '-');
  return `${text}-${zone}`;
}

/** How many bytes the name of a file has room for, beside a number that tells it from others. */
const NAME_SIZE = 250;

/** The name of a file with this title. Where both are too long together, the end of the title gives way. */
export function fileNameOf(title: string, ending: string): string {
  const encoder = new TextEncoder();
  const room = NAME_SIZE - encoder.encode(ending).length;
  // Taken for a part of a stream, the bytes may end amid a letter, which is left out.
  return new TextDecoder().decode(encoder.encode(title).subarray(0, room), { stream: true }) + ending;
}

/** Writes a file into the phone's cache directory, in place of one of the same name, and gives its address. */
export async function saveTemporaryFile(
  data: BlobPart,
  filename = generateShortId(),
  type = 'text/plain',
): Promise<string> {
  const files = getFiles('File save plugin not present.');
  return files.write(files.cacheDirectory, filename, new Blob([data], { type }));
}

/** @param uri what `saveTemporaryFile` has given; a file that is gone counts as deleted */
export async function deleteTemporaryFile(uri: string): Promise<true> {
  await getFiles('File save plugin not present.').remove(uri);
  return true;
}

/** Milliseconds that a phone may take to write a file. While one is shared, no pause counts, so nobody may wait for ever. */
const WRITING_TIME = 10_000;

/** Milliseconds that a phone may take to show its share sheet. Until then, a press may be the second half of a double tap. */
const OPENING_TIME = 2000;

/**
 * Hands files to the user: by the phone's share sheet, which is named after the first, or without one as the browser can.
 *
 * @param askForTap asks for another one where the last is too long ago for the browser
 */
export async function exportFiles(
  files: readonly File[],
  options: Partial<ShareContent> = {},
  askForTap?: () => Promise<boolean>,
): Promise<void> {
  const named = nameApart(files);
  const subject = named[0]?.name ?? '';
  logger.info('Exporting file data', subject);
  const share = getPhoneShell()?.share;
  if (!share) return saveFiles(named, askForTap);

  const uris: string[] = [];
  for (const file of named) {
    try {
      uris.push(await writeShared(file));
    } catch (reason) {
      if (uris.length === 0) throw reason; // the others only come along
    }
  }
  const answered = new AbortController();
  try {
    // Some share sheets never answer.
    await Promise.race([share({ subject, files: uris, ...options }), untilPressed(answered.signal)]);
  } catch (reason) {
    logger.error('Sharing file failed', reason);
    for (const uri of uris) void discard(uri);
    throw new Error('Sharing of file failed');
  } finally {
    answered.abort();
  }
}

/** The same files, under names that any file system takes and no file has that a receiver may still read. */
function nameApart(files: readonly File[]): File[] {
  const named: File[] = [];
  for (const file of files) {
    const name = findFreeName(toFileName(file.name), named);
    named.push(new File([file], name, { type: file.type }));
  }
  return named;
}

/** Writes a file for its receiver, and gives its address. */
async function writeShared(file: File): Promise<string> {
  const write = () => saveTemporaryFile(file, file.name, file.type);
  const uri = await withTimeout(write, WRITING_TIME).catch((reason) => {
    logger.error('Temporary save of export failed.', reason);
    throw new Error('Temporary save of export failed.');
  });
  if (!uri) {
    logger.debug('Save Temporary File returned empty value');
    throw new Error('Export save temporary file failed');
  }
  keepSharedFile(uri, file.name);
  return uri;
}

/** Removes a file that nobody got. */
async function discard(uri: string): Promise<void> {
  try {
    await deleteTemporaryFile(uri);
    forgetSharedFile(uri);
  } catch (reason) {
    logger.warn('A file that nobody got stays in the cache.', reason);
  }
}

/** Ends with the next press on the page, which proves that no share sheet covers it any more. */
async function untilPressed(signal: AbortSignal): Promise<void> {
  await delay(OPENING_TIME, { signal });
  await new Promise((resolve) => {
    // A screen reader only clicks.
    for (const type of ['pointerdown', 'click'])
      window.addEventListener(type, resolve, { capture: true, signal });
  });
}

/**
 * The name of a file that leaves the application. A camera may be named "Gate 1/2", which a file system takes for a folder, and an
 * iPhone hands over an empty file where the name has a blank.
 */
const toFileName = (title: string): string => title.replace(/\s/g, '_').replace(/[/\\:*?"<>|\p{Cc}]/gu, '-');
