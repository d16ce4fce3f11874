/** What a store has written down, as it is read back: nothing is known about a member before it is looked at. */
export type StoredDocument = Readonly<Record<string, unknown>>;

/** Whether a value that was read back is a document at all: valid JSON may also be a number, or null. */
export const isStoredDocument = (value: unknown): value is StoredDocument =>
  typeof value === 'object' && value !== null;

// Members by name. One that is missing, or of another kind, counts as empty.

export function textIn(document: StoredDocument, name: string): string {
  const value = document[name];
  return typeof value === 'string' ? value : '';
}

export function flagIn(document: StoredDocument, name: string, fallback = false): boolean {
  const value = document[name];
  return typeof value === 'boolean' ? value : fallback;
}

export function numberIn(document: StoredDocument, name: string): number | undefined {
  const value = document[name];
  return typeof value === 'number' && Number.isFinite(value) ? value : undefined;
}

/** Recorders give their items numbers or texts for ids. */
export function idIn(document: StoredDocument, name: string): string | number | undefined {
  return numberIn(document, name) ?? (textIn(document, name) || undefined);
}

export function documentIn(document: StoredDocument, name: string): StoredDocument {
  const value = document[name];
  return isStoredDocument(value) ? value : {};
}

/** The documents of a list; what else it holds is left out. */
export function documentsIn(document: StoredDocument, name: string): readonly StoredDocument[] {
  const value = document[name];
  return Array.isArray(value) ? value.filter(isStoredDocument) : [];
}

/** The whole numbers of a list; what else it holds is left out. */
export function integersIn(document: StoredDocument, name: string): readonly number[] {
  const value = document[name];
  return Array.isArray(value) ? value.filter(Number.isInteger) : [];
}

/** The texts of a list; what else it holds is left out. */
export function textsIn(document: StoredDocument, name: string): readonly string[] {
  const value = document[name];
  return Array.isArray(value) ? value.filter((entry) => typeof entry === 'string') : [];
}

/** The value, if it is one of those in a table. */
export const memberOf = <Value>(table: Readonly<Record<string, Value>>, value: unknown): Value | undefined =>
  Object.values(table).find((member) => member === value);
