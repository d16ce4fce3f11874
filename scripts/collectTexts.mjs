/**
 * Brings the catalogues up to date with the texts of the application: `node scripts/collectTexts.mjs`.
 * Translate in `www/locale/<language>/mobile.po`, then run it again. An entry that names no file is not in use.
 */
import { existsSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { findTexts, hasSamePlaceholders, readPo, writeJson, writePo } from './gettext.mjs';

process.chdir(join(dirname(fileURLToPath(import.meta.url)), '..'));
const SOURCES = 'www/scripts/ovra.app.bundle';
const CATALOGUES = 'www/locale';

const texts = collectTexts();
const template = new Map([...texts.keys()].map((text) => [text, '']));
writeFileSync(join(CATALOGUES, 'mobile.pot'), writePo('', template, texts));
console.log(`The application has ${texts.size} texts.`);

const languages = readdirSync(CATALOGUES, { withFileTypes: true }).filter(isFolder);
for (const { name: language } of languages) {
  const po = join(CATALOGUES, language, 'mobile.po');
  const made = existsSync(po) ? readPo(readFileSync(po, 'utf8')) : new Map();
  // A region has only the texts in which it differs from the whole language: fr_CA from fr.
  const isWhole = !languages.some(({ name }) => language.startsWith(`${name}_`));
  const translations = new Map([...(isWhole ? template : []), ...made]);
  writeFileSync(po, writePo(language, translations, texts));
  writeFileSync(join(CATALOGUES, language, 'mobile.jed.json'), writeJson(language, translations));

  for (const [text, translation] of translations) {
    if (!translation) console.log(`${language}: "${text}" has no translation.`);
    else if (!hasSamePlaceholders(text, translation)) {
      console.log(`${language}: "${translation}" has other placeholders than "${text}".`);
    }
  }
}

/** Every text, with the files that it stands in. */
function collectTexts() {
  /** @type {Map<string, string[]>} */
  const found = new Map();
  const files = readdirSync(SOURCES, { recursive: true, encoding: 'utf8' }).filter(isSource).sort();
  for (const file of files.map((name) => `${SOURCES}/${name.replaceAll('\\', '/')}`)) {
    for (const text of new Set(findTexts(readFileSync(file, 'utf8')))) {
      found.set(text, [...(found.get(text) ?? []), file]);
    }
  }
  return found;
}

function isSource(/** @type {string} */ file) {
  return /\.tsx?$/.test(file) && !/\.test\.tsx?$/.test(file);
}

function isFolder(/** @type {import('node:fs').Dirent} */ entry) {
  return entry.isDirectory();
}
