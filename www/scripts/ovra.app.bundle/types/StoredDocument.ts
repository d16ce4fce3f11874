/** What a store has written down, as it is read back: nothing is known about its members before they are looked at. */
export type StoredDocument = Readonly<Record<string, unknown>>;
