import { SOURCE_LANGUAGE } from './chooseLanguage';

/**
 * The language that an application speaks, given by its tag, as browsers know it. The user's own settings may add the region,
 * which decides on which day a week begins, and what stands before decimals.
 */
export function regionalTag(
  tag = SOURCE_LANGUAGE,
  preferred: readonly string[] = navigator.languages,
): string {
  const language = tag.replace('_', '-');
  return preferred.find((locale) => locale.startsWith(`${language}-`)) ?? language;
}
