/*
 * Makes the search for the system's language fail, and checks that applySystemLocale still
 * resolves, sets no locale and leaves texts in their English wording.
 */
import { Localization } from '@brinmoor/localization';
import { expect, test, vi } from 'vitest';
import { applySystemLocale, createLocales } from './localization';

test('the application goes on in its language when the one of the system cannot be found out', async () => {
  const localization = new Localization(createLocales());
  vi.spyOn(localization.locales, 'getSystemLocale').mockRejectedValue(new Error('No languages'));
  await applySystemLocale(localization);
  expect(localization.getLocale()).toBe(undefined);
  expect(localization._('Close')).toBe('Close');
});
