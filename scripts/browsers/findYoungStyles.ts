import { readFileSync } from 'node:fs';
import data, { type Identifier } from '@mdn/browser-compat-data' with { type: 'json' };
import { findLacking } from './features';
import type { Young } from './findYoung';

/** What stands before the brace of a rule, so no value of a property. */
const PSEUDO = /::?([a-z][a-z-]*)(?=[^;{}]*\{)/g;

/** A property and its value. */
const DECLARATION = /(?<=[;{]\s*)([a-z-]+)\s*:([^;{}]+)(?=[;}])/g;

/** A word of a value, but not the name of a variable. */
const WORD = /(?<![\w-])[a-z][a-z-]*/g;

const { selectors, properties } = data.css as Record<'selectors' | 'properties', Identifier>;

/** Where a style sheet names something that browsers may lack. */
type Use = { readonly index: number; readonly name: string; readonly feature: Identifier | undefined };

const readSelector = ({ 0: name, 1: key = '', index }: RegExpExecArray): Use => ({
  index,
  name,
  feature: selectors[key] as Identifier | undefined,
});

function readDeclaration({ 1: name = '', 2: value = '', index }: RegExpExecArray): Use[] {
  const feature = properties[name] as Identifier | undefined;
  const words = Array.from(value.matchAll(WORD), ([word]) => ({
    index,
    name: `${name}: ${word}`,
    feature: feature?.[word] as Identifier | undefined,
  }));
  return [{ index, name, feature }, ...words];
}

/**
 * Finds every pseudo-class, pseudo-element, property and word of a value in a style sheet that a target lacks. There, the whole rule
 * or declaration would be void.
 */
export function findYoungStyles(file: string): Young[] {
  const text = readFileSync(file, 'utf8').replace(/\/\*[\s\S]*?\*\//g, (comment) =>
    comment.replace(/./g, ' '),
  );
  const uses = [
    ...Array.from(text.matchAll(PSEUDO), readSelector),
    ...Array.from(text.matchAll(DECLARATION), readDeclaration).flat(),
  ];
  return uses.flatMap(({ index, name, feature }) => {
    const lacking = feature?.__compat ? findLacking(feature) : [];
    const line = text.slice(0, index).split('\n').length;
    return lacking.length > 0 ? [{ file, line, feature: name, lacking }] : [];
  });
}
