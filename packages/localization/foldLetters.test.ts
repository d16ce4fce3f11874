import { expect, test } from 'vitest';
import { foldLetters } from './foldLetters';

test.each([
  ['İstanbul', 'istanbul'],
  ['İstanbul', 'ISTANBUL'],
  ['İstanbul'.toLowerCase(), 'İstanbul'],
  ['Kapı', 'KAPI'],
  ['INPUT', 'ınput'],
  ['Straße', 'STRASSE'],
  ['Büro'.normalize('NFD'), 'büro'],
])('"%s" is found by "%s"', (name, typed) => {
  expect(foldLetters(name)).toBe(foldLetters(typed));
});
