/** Between which numbers the user can choose. */
export const UiBounds = {
  /** From the smallest files to the best picture. */
  image: { quality: { min: 1, max: 10 } },
  /** Percent. */
  ptz: { controls: { opacity: { min: 0, max: 100 } } },
} as const;
