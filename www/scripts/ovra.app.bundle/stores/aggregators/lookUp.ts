/** What the lists of recorders tell of a name. Only what is `this` may be acted upon. */
export type Answer<Item> =
  | { kind: 'this'; item: Item }
  | { kind: 'several'; items: readonly Item[] }
  /** Whoever may list it has answered since it was needed, without it. */
  | { kind: 'none' }
  /** Not all of those have answered yet. */
  | { kind: 'awaited' };
