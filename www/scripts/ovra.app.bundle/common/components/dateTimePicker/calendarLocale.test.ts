/*
 * Checks that the application's language always wins and that the user's settings add no more than
 * a region.
 */
import { expect, test } from 'vitest';
import { calendarLocale } from './calendarLocale';

// "fil-PH" doesn't begin with "fi-", so "fi" stays without a region.
test.each([
  { tag: undefined, preferred: ['de-DE', 'en-GB'], locale: 'en-GB' },
  { tag: 'en', preferred: ['de-DE'], locale: 'en' },
  { tag: 'fr_CA', preferred: ['fr-FR'], locale: 'fr-CA' },
  { tag: 'fi', preferred: ['fil-PH'], locale: 'fi' },
])('the calendar speaks $locale where the application speaks $tag', ({ tag, preferred, locale }) => {
  expect(calendarLocale(tag, preferred)).toBe(locale);
});
