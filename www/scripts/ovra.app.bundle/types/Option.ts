/** One entry of a list to choose from. */
export type Option<Key extends string | number = string | number> = {
  /** Unique within its list. The number 1 and the text "1" are different keys. */
  key: Key;
  /** What the user reads, translated. */
  display: string;
};

/** For React, which takes the number 1 and the text "1" for the same key. */
export const getOptionId = ({ key }: Option): string => `${typeof key} ${key}`;
