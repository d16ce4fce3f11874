/*
 * A stored name and a typed text are folded alike and compared, first in pairs that must be equal,
 * then where one must not begin the other.
 */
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
  ['Entrée', 'entree'],
  ['Łódź', 'lodz'],
  ['Είσοδος', 'ΕΙΣΟΔΟΣ'],
  ['Gate 12', 'ｇａｔｅ　１２'],
  ['ガレージ', 'ｶﾞﾚｰｼﾞ'],
  ['Yard 5 m²', 'yard 5 m2'],
])('"%s" is found by "%s"', (name, typed) => {
  expect(foldLetters(name)).toBe(foldLetters(typed));
});

// Without the last normalize, 각 would lie in three parts and begin with the two of 가.
test.each([
  ['ガレージ', 'カ'],
  ['각', '가'],
])(`"%s" doesn't begin with "%s"`, (name, typed) => {
  expect(foldLetters(name).startsWith(foldLetters(typed))).toBe(false);
});
