/** Gettext files, as far as the catalogues of this project need them. */

/** A text in the source: one plain literal, which is all that can be found without running the code. */
const CALL =
  /(?<![\w$.])(?:KZ\.)?(?:_|N_)\(\s*(?<literal>(?<quote>['"`])(?:\\.|(?!\k<quote>)[^\\])*\k<quote>)(?<rest>\s*,?\s*\))?/gs;

/**
 * The texts that a source file passes through `_` or marks with `N_`, be they imported or members of `KZ`.
 * @param {string} source
 * @returns {string[]}
 */
export function findTexts(source) {
  return [...source.matchAll(CALL)].map(({ groups }) => {
    const { literal = '', rest } = groups ?? {};
    if (!rest || literal.includes('${')) throw new Error(`${literal} is not one plain text.`);
    return unescapeLiteral(literal.slice(1, -1));
  });
}

/**
 * The texts in the markup of a page, and in those of its attributes that hold words.
 * @param {string} markup
 * @returns {string[]}
 */
export function findMarkupTexts(markup) {
  const texts = markup.matchAll(/>(?<text>[^<]+)<|\b(?:title|placeholder|aria-label)="(?<words>[^"]+)"/g);
  return [...texts].map(({ groups }) => (groups?.text ?? groups?.words ?? '').trim()).filter(Boolean);
}

const unescapeLiteral = (/** @type {string} */ text) =>
  text.replace(/\\(.)/gs, (_, character) => ({ n: '\n', t: '\t' })[character] ?? character);

/**
 * The translations in a gettext file, by English text. Those that are still to be made are empty.
 * @param {string} po
 * @returns {Map<string, string>}
 */
export function readPo(po) {
  const pairs = po.matchAll(/^msgid (?<text>(?:".*"\s+)+)msgstr (?<translation>(?:".*"\s*)+)/gm);
  const entries = Array.from(pairs, ({ groups }) => [
    joinLines(groups?.text),
    joinLines(groups?.translation),
  ]);
  return new Map(entries.filter(([text]) => text));
}

const joinLines = (lines = '') =>
  lines
    .trim()
    .split(/\s*\n\s*/)
    .map((line) => JSON.parse(line))
    .join('');

/**
 * @param {string} language empty for the template
 * @param {ReadonlyMap<string, string>} translations
 * @param {ReadonlyMap<string, readonly string[]>} [texts] the files in which each text stands; only the template names them
 */
export function writePo(language, translations, texts) {
  const head = `msgid ""\nmsgstr ""\n"Language: ${language}\\n"\n"Content-Type: text/plain; charset=UTF-8\\n"\n`;
  const entries = [...translations].sort(byText).map(([text, translation]) => {
    const files = (texts?.get(text) ?? []).map((file) => `#: ${file}\n`).join('');
    return `${files}msgid ${JSON.stringify(text)}\nmsgstr ${JSON.stringify(translation)}\n`;
  });
  return [head, ...entries].join('\n');
}

/**
 * What the application fetches: the translations that are made.
 * @param {string} language
 * @param {ReadonlyMap<string, string>} translations
 */
export function writeJson(language, translations) {
  const made = [...translations].filter(([, translation]) => translation).sort(byText);
  const messages = Object.fromEntries(made.map(([text, translation]) => [text, [translation]]));
  return `${JSON.stringify({ locale_data: { mobile: { '': { lang: language }, ...messages } } }, null, 1)}\n`;
}

/**
 * The same for the browser client, as web services put it on its page.
 * @param {string} language
 * @param {ReadonlyMap<string, string>} translations
 */
export function writeMessages(language, translations) {
  const made = [...translations].filter(([, translation]) => translation).sort(byText);
  const messages = made.map(([key, value]) => ({ key, value }));
  return `${JSON.stringify({ lang: language, messages }, null, 1)}\n`;
}

/** In the order of the characters, so that every machine writes the same file. */
const byText = ([one], [other]) => (one < other ? -1 : 1);

/**
 * Of some texts, those that read alike in a language, together.
 * @param {ReadonlySet<string>} texts
 * @param {ReadonlyMap<string, string>} translations
 * @returns {string[][]}
 */
export function findAlike(texts, translations) {
  const made = [...texts].filter((text) => translations.get(text));
  const readings = new Set(made.map((text) => translations.get(text)));
  return [...readings]
    .map((reading) => made.filter((text) => translations.get(text) === reading))
    .filter(({ length }) => length > 1);
}

/**
 * Whether a translation has the places that the application fills, in whatever order.
 * @param {string} text
 * @param {string} translation
 */
export const hasSamePlaceholders = (text, translation) =>
  placeholdersOf(text) === placeholdersOf(translation);

const placeholdersOf = (/** @type {string} */ text) => [...new Set(text.match(/\{\d+\}/g))].sort().join();
