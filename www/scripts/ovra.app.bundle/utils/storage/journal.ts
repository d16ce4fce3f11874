import { sumBy } from 'es-toolkit';
import { Logger } from '../../libs/Logger';
import { isStoredDocument } from '../../types/StoredDocument';
import { parse, readText } from './storedTexts';

const logger = Logger.getLogger('storage');

/*
 * Local storage changes one entry at a time. To replace many documents as one, their texts first go into a single
 * entry, the journal. From that moment they count: a start that finds the journal finishes the work.
 */
export const JOURNAL_KEY = 'journal';

/** By storage key. */
type Texts = Readonly<Record<string, string>>;

/** Whether documents fit into a journal, and after that each in the place of the one before. */
export function hasRoomFor(texts: Texts): boolean {
  const growth = sumBy(Object.entries(texts), ([key, text]) =>
    Math.max(0, text.length - readText(key).length),
  );
  try {
    localStorage.setItem(JOURNAL_KEY, ' '.repeat(toJournal(texts).length + growth));
    localStorage.removeItem(JOURNAL_KEY);
    return true;
  } catch {
    return false;
  }
}

/** Writes all the texts, each under its key, or none. Gives false when they don't fit. */
export function writeTogether(texts: Texts): boolean {
  if (!hasRoomFor(texts)) return false;
  localStorage.setItem(JOURNAL_KEY, toJournal(texts));
  finishJournal();
  return true;
}

/** The documents as members of one: as texts they would take up a quarter more, for all the quotes inside. */
const toJournal = (texts: Texts): string =>
  `{${Object.entries(texts).map(([key, text]) => `${JSON.stringify(key)}:${text}`)}}`;

/** Puts the documents of a journal in their places. Call it before any of them is read. */
export function finishJournal(): void {
  const journal = readText(JOURNAL_KEY);
  if (!journal) return;
  try {
    const documents = parse(journal); // a blank one was only there to measure the room
    if (isStoredDocument(documents)) {
      for (const [key, document] of Object.entries(documents)) {
        const isText = typeof document === 'string'; // as an earlier version has written it
        localStorage.setItem(key, isText ? document : JSON.stringify(document));
      }
    }
    localStorage.removeItem(JOURNAL_KEY);
  } catch (reason) {
    logger.error('finish journal', reason); // it stays for the next start
  }
}
