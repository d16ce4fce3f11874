/*
 * Checks the decimal sign of each language, and that 5120.5 gets nothing between its thousands
 * even in Canadian French.
 */
import { expect, test } from 'vitest';
import { numberText } from './numberText';

test.each([
  { tag: undefined, number: 5.432, text: '5.432' },
  { tag: 'de', number: 5.432, text: '5,432' },
  { tag: 'fr_CA', number: 5120.5, text: '5120,5' },
  { tag: 'zh_CN', number: 60, text: '60' },
])('$number reads $text where the application speaks $tag', ({ tag, number, text }) => {
  expect(numberText(number, tag)).toBe(text);
});
