/*
 * Puts one date, given as month, day and year, into a pattern and compares the order.
 */
import { expect, test } from 'vitest';
import { numericDate } from './numericDate';

// Only the default pattern asks the locale: "{2}-{0}-{1}" gives 2024, 03, 07 even in en-GB.
test.each([
  { locale: 'en-US', date: '03/07/2024' },
  { locale: 'en-GB', date: '07/03/2024' },
  { locale: 'en-CA', date: '2024/03/07' },
  { locale: 'it', date: '07/03/2024' },
  { locale: 'fa-IR', date: '2024/03/07' },
  { locale: 'en-GB', pattern: '{2}-{0}-{1}', date: '2024-03-07' },
])('the 7th of March reads $date in $locale', ({ locale, date, pattern = '{0}/{1}/{2}' }) => {
  expect(numericDate(pattern, ['03', '07', 2024], locale)).toBe(date);
});
