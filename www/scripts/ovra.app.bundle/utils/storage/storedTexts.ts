import { noop, omit } from 'es-toolkit';
import ApplicationActions from '../../actions/ApplicationActions';
import { UxConstants } from '../../libs/UxConstants';
import { isStoredDocument } from '../../types/StoredDocument';
import { ownTexts } from './ownTexts';
import { SENT_AGAIN } from './StorageKeys';

/* The texts of the documents, as they stand in local storage, or as this window has them for itself. */

export function readText(key: string): string {
  try {
    return ownTexts.get(key) ?? localStorage.getItem(key) ?? '';
  } catch {
    return ''; // the user has forbidden the page to store anything
  }
}

export function parse(text: string, revive?: (name: string, value: unknown) => unknown): unknown {
  try {
    return JSON.parse(text, revive);
  } catch {
    return undefined; // written by somebody else
  }
}

/** The documents whose latest change has found no room, and how each is written once there is some. */
const unwritten = new Map<string, () => void>();

/** Whoever takes a change back that has found no room leaves nothing to write. */
export const noteWritten = (key: string): void => void unwritten.delete(key);

/**
 * Writes a document. Where there is no room, what recorders send again gives way to it, be it a part of the document
 * itself or of another one. If that is not enough, the text before stays, and the user is told.
 *
 * @param writeAgain is called when another document has made room
 */
export function writeText(key: string, text: string, writeAgain = noop): boolean {
  const makesRoom = unwritten.size > 0 && text.length < readText(key).length;
  const isWritten = tryToWrite(key, text) || writeInPlaceOfSentAgain(key, text);
  if (!isWritten && unwritten.size === 0) tellOfLoss(); // once: the message changes a store, too
  if (isWritten) unwritten.delete(key);
  else unwritten.set(key, writeAgain);
  if (isWritten && makesRoom) for (const write of [...unwritten.values()]) write();
  return isWritten;
}

function writeInPlaceOfSentAgain(key: string, text: string): boolean {
  let needed = text;
  for (const { key: owner, name } of SENT_AGAIN) {
    if (owner === key) needed = withoutMember(needed, name);
    else tryToWrite(owner, withoutMember(readText(owner), name));
    if (tryToWrite(key, needed)) return true;
  }
  return false;
}

function withoutMember(text: string, name: string): string {
  const document = parse(text);
  return isStoredDocument(document) ? JSON.stringify(omit(document, [name])) : text;
}

/** Gives false where there is no room. */
function tryToWrite(key: string, text: string): boolean {
  try {
    localStorage.setItem(key, text);
    if (ownTexts.get(key) !== undefined) ownTexts.keep(key, text);
    return true;
  } catch (reason) {
    if (reason instanceof DOMException && /quota/i.test(reason.name)) return false; // browsers differ in the name
    throw reason;
  }
}

const tellOfLoss = () =>
  ApplicationActions.setSnackbar.defer({
    message: KZ._('There is no room left for your settings. What you change now is lost at the next start.'),
    timeout: UxConstants.timeout.slow,
  });
