/*
 * Checks the random ids by their form and by the absence of repeats in a sample, and the date
 * reader by one readable and one broken text.
 */
import { expect, test } from 'vitest';
import { generateGuid, generateShortId, IetfToDate } from './GeneralUtils';

test.each([
  {
    kind: 'GUID',
    generate: generateGuid,
    form: /^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/,
  },
  { kind: 'short id', generate: generateShortId, form: /^[0-9a-z]{12}$/ },
])('every $kind is new and has the same form', ({ generate, form }) => {
  const ids = Array.from({ length: 1000 }, generate);

  // Comparing the misfits with an empty list makes a failure show them.
  expect(ids.filter((id) => !form.test(id))).toEqual([]);
  expect(new Set(ids).size).toBe(ids.length);
});

test('a date text that cannot be read gives null, so that a caller can try another way', () => {
  expect(IetfToDate('2024-03-05T07:08:09Z')).toEqual(new Date(Date.UTC(2024, 2, 5, 7, 8, 9)));
  // "Tab" stands where "T07" belongs.
  expect(IetfToDate('2024-03-05Tab:08:09Z')).toBeNull();
});
