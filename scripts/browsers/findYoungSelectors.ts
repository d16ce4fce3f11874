import { readFileSync } from 'node:fs';
import data, { type Identifier } from '@mdn/browser-compat-data' with { type: 'json' };
import { findLacking } from './features';
import type { Young } from './findYoung';

/** What stands before the brace of a rule, so no value of a property. */
const PSEUDO = /::?([a-z][a-z-]*)(?=[^;{}]*\{)/g;

const selectors = data.css.selectors as Identifier;

/** Finds every pseudo-class and pseudo-element of a style sheet that a target lacks. There, the whole rule would be void. */
export function findYoungSelectors(file: string): Young[] {
  const text = readFileSync(file, 'utf8').replace(/\/\*[\s\S]*?\*\//g, (comment) =>
    comment.replace(/./g, ' '),
  );
  return Array.from(text.matchAll(PSEUDO)).flatMap(({ 0: feature, 1: name = '', index }) => {
    const selector = selectors[name] as Identifier | undefined;
    const lacking = selector ? findLacking(selector) : [];
    const line = text.slice(0, index).split('\n').length;
    return lacking.length > 0 ? [{ file, line, feature, lacking }] : [];
  });
}
