/**
 * The language in which the calendar names days and months: the application's, given by its tag. The user's own
 * settings may add the region, which decides on which day a week begins.
 */
export function calendarLocale(tag = 'en', preferred: readonly string[] = navigator.languages): string {
  const language = tag.replace('_', '-');
  return preferred.find((locale) => locale.startsWith(`${language}-`)) ?? language;
}
