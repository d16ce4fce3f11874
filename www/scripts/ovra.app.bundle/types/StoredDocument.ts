/** What a store has written down, as it is read back: nothing is known about a member before it is looked at. */
export type StoredDocument = Readonly<Record<string, unknown>>;

/** Whether a value that was read back is a document at all: valid JSON may also be a number, or null. */
export const isStoredDocument = (value: unknown): value is StoredDocument =>
  typeof value === 'object' && value !== null;
