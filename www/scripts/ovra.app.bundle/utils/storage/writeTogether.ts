import { sumBy } from 'es-toolkit';
import { finishJournal, JOURNAL_KEY } from './journal';
import { readText } from './storedTexts';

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
