/*
 * Checks the long and the short text of a duration, and that decimals follow the locale.
 */
import { Locale } from '@brinmoor/localization';
import { expect, onTestFinished, test } from 'vitest';
import { durationAbbreviatedText, durationText } from './numberTexts';

// The long text drops fractions of a second and the short one keeps milliseconds: 61.999 gives "1
// second" but "1.999s". Only the long one splits off days.
test.each([
  { duration: 0, text: '', short: '' },
  { duration: 3661, text: '1 hour 1 minute 1 second', short: '1h 1m 1s' },
  { duration: 25 * 3600, text: '1 day 1 hour', short: '25h' },
  {
    duration: 2 * 86_400 + 2 * 3600 + 122.9,
    text: '2 days 2 hours 2 minutes 2 seconds',
    short: '50h 2m 2.9s',
  },
  { duration: 61.999, text: '1 minute 1 second', short: '1m 1.999s' },
])('$duration seconds read "$text" and "$short"', ({ duration, text, short }) => {
  expect(durationText(duration)).toBe(text);
  expect(durationAbbreviatedText(duration)).toBe(short);
});

test('decimals stand behind a comma where the language wants it', () => {
  KZ.setLocale(new Locale('de', []));
  // The locale is global, so it must not outlast this test.
  onTestFinished(() => KZ.setLocale(undefined));
  expect(durationAbbreviatedText(5.432)).toBe('5,432s');
});
