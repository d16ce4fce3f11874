/** Whether a key is the space bar alone, and nobody has used it yet. */
export const isSpace = ({
  key,
  ctrlKey,
  altKey,
  metaKey,
  repeat,
  defaultPrevented,
}: KeyboardEvent): boolean => key === ' ' && !(ctrlKey || altKey || metaKey || repeat || defaultPrevented);
