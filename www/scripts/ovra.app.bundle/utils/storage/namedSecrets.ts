import { SECTIONS } from './container';
import { referencesIn } from './documents';
import { readText } from './storedTexts';

/** The ids of all secrets that the stored documents need. */
export const getNamedSecrets = (): string[] => SECTIONS.flatMap((key) => [...referencesIn(readText(key))]);
