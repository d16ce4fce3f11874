/*
 * Checks which texts can be read as a four-part version, and how versions are ordered.
 */
import { expect, test } from 'vitest';
import { Version } from './Version';

test.each([
  { text: '24.9.2.0', read: '24.09.2.0' },
  { text: '18.05. 2.0 beta', read: '18.5.2.0' },
  { text: '1.2.3' },
  { text: '1..3.4' },
  { text: '1.2.3.x' },
  { text: '1.2.x.3.4' },
  { text: undefined },
])('$text is read as $read', ({ text, read }) => {
  // In "18.05. 2.0 beta", `parseInt` skips the blank before 2 and stops before "beta", so four
  // numbers remain.
  expect(Version.populateFromString(text)?.toString()).toBe(read);
});

test('versions compare as numbers, from left to right', () => {
  const [september, october] = [new Version(24, 9, 7), new Version(24, 10)];
  expect([september.lessThan(october), october.lessThan(september), october.lessThan(october)]).toEqual([
    true,
    false,
    false,
  ]);
});
