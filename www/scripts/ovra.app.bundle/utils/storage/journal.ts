import { Logger } from '../../libs/Logger';
import { isStoredDocument } from '../../types/StoredDocument';
import { ownTexts } from './ownTexts';
import { parse, readText } from './storedTexts';

const logger = Logger.getLogger('storage');

/*
 * Local storage changes one entry at a time. To replace many documents as one, their texts first go into a single
 * entry, the journal. From that moment they count: a start that finds the journal finishes the work.
 */
export const JOURNAL_KEY = 'journal';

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
      ownTexts.forget();
    }
    localStorage.removeItem(JOURNAL_KEY);
  } catch (reason) {
    logger.error('finish journal', reason); // it stays for the next start
  }
}
