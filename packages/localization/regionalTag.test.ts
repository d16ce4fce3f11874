/*
 * Checks when a language of the user lends its region to the application's tag, and when the tag
 * stands alone.
 */
import { expect, test } from 'vitest';
import { regionalTag } from './regionalTag';

// The prefix searched for is "fi-", with its hyphen, so "fil-PH" doesn't pass for Finnish.
test.each([
  { tag: undefined, preferred: ['de-DE', 'en-GB'], regional: 'en-GB' },
  { tag: 'en', preferred: ['de-DE'], regional: 'en' },
  { tag: 'fr_CA', preferred: ['fr-FR'], regional: 'fr-CA' },
  { tag: 'fi', preferred: ['fil-PH'], regional: 'fi' },
])('days and numbers are those of $regional where the application speaks $tag', (given) => {
  expect(regionalTag(given.tag, given.preferred)).toBe(given.regional);
});
