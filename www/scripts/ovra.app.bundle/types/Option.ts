/** One entry of a list to choose from. */
export type Option<Key extends string | number = string | number> = {
  /** Unique within its list. The number 1 and the text "1" are different keys. */
  key: Key;
  /** What the user reads, translated. */
  display: string;
};
