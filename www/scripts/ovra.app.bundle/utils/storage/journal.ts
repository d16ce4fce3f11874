import { Logger } from '../../libs/Logger';
import { isStoredDocument, textIn } from '../../types/StoredDocument';
import { parse, readText } from './documents';

const logger = Logger.getLogger('storage');

/*
 * Local storage changes one entry at a time. To replace many documents as one, their texts first go into a single
 * entry, the journal. From that moment they count: a start that finds the journal finishes the work.
 */
const JOURNAL_KEY = 'journal';

/** Whether a journal of so many characters fits, and after it the documents that it holds. */
export function hasRoomForJournal(length: number): boolean {
  try {
    localStorage.setItem(JOURNAL_KEY, ' '.repeat(2 * length));
    localStorage.removeItem(JOURNAL_KEY);
    return true;
  } catch {
    return false;
  }
}

/** Writes all the texts, each under its key, or none. Gives false when they don't fit. */
export function writeTogether(texts: Readonly<Record<string, string>>): boolean {
  const journal = JSON.stringify(texts);
  if (!hasRoomForJournal(journal.length)) return false;
  localStorage.setItem(JOURNAL_KEY, journal);
  finishJournal();
  return true;
}

/** Puts the documents of a journal in their places. Call it before any of them is read. */
export function finishJournal(): void {
  const journal = readText(JOURNAL_KEY);
  if (!journal) return;
  try {
    const texts = parse(journal); // a blank one was only there to measure the room
    if (isStoredDocument(texts)) {
      for (const key of Object.keys(texts)) localStorage.setItem(key, textIn(texts, key));
    }
    localStorage.removeItem(JOURNAL_KEY);
  } catch (reason) {
    logger.error('finish journal', reason); // it stays for the next start
  }
}
