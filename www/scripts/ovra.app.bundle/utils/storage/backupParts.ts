import { isStoredDocument } from '../../types/StoredDocument';
import { HOLDS_SECRETS, isSecret } from './documents';

export const countSecrets = (plain: string): number =>
  plain.match(new RegExp(HOLDS_SECRETS, 'gi'))?.length ?? 0;

/** The name that no store writes into a document: whoever copied it would change what a record inherits. */
const FORBIDDEN_NAME = '__proto__';
export const holdsForbiddenName = (plain: string): boolean => plain.includes(`"${FORBIDDEN_NAME}":`);

/** What a backup holds of a document. No store has to think of its secrets, nor of names that a restore refuses. */
export function toBackupPart(document: object, includeSecrets: boolean): object {
  const isLeftOut = (name: string, value: unknown) =>
    name === FORBIDDEN_NAME || (!includeSecrets && isSecret(name, value));
  if (!holdsMember(document, isLeftOut)) return document;
  return JSON.parse(JSON.stringify(document), (name, value) => (isLeftOut(name, value) ? undefined : value));
}

/** Looks into the document itself, since that of a large site makes a text of millions of characters. */
function holdsMember(document: object, isMeant: (name: string, value: unknown) => boolean): boolean {
  return Object.entries(document).some(
    ([name, value]) => isMeant(name, value) || (isStoredDocument(value) && holdsMember(value, isMeant)),
  );
}
