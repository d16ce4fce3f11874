/**
 * Brings the catalogues up to date with the texts of both clients: `node scripts/collectTexts.mjs`. Translate in
 * `www/locale/<language>/mobile.po` and `advanced.po`, then run it again. Where a text stands, `mobile.pot` and
 * `advanced.pot` tell alone, so that a file that moves changes no translation. What they lack is not in use. With
 * `--check` nothing is written, and whatever is left to do fails.
 */
import { existsSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import {
  findAlike,
  findMarkupTexts,
  findTexts,
  hasSamePlaceholders,
  readPo,
  writeJson,
  writeMessages,
  writePo,
} from './gettext.mjs';

process.chdir(join(dirname(fileURLToPath(import.meta.url)), '..'));
const CATALOGUES = 'www/locale';
const isCheck = process.argv.includes('--check');

/**
 * The states and the actions of doors, zones and triggers, and the button "Close" beneath them. People act by these words,
 * so no two of them may read alike.
 */
const UNMISTAKABLE = new Set(
  [
    'libs/securityIntegrations/SecurityIntegrationsStatusTypes.ts',
    'overlays/association/barItems.ts',
    'overlays/association/AssociationDialog.tsx',
  ].flatMap((file) => findTexts(readFileSync(`www/scripts/ovra.app.bundle/${file}`, 'utf8'))),
);

collect({
  name: 'mobile',
  sources: ['www/scripts/ovra.app.bundle'],
  fetched: 'mobile.jed.json',
  write: writeJson,
});
// What the mobile client says too, it says in the same words.
collect({
  name: 'advanced',
  sources: ['www/scripts/advanced', 'www/partials'],
  fetched: 'advanced.json',
  write: writeMessages,
  model: 'mobile',
});

/**
 * @param {object} client
 * @param {string} client.name of its catalogues
 * @param {string[]} client.sources
 * @param {string} client.fetched the file that it is given
 * @param {(language: string, translations: ReadonlyMap<string, string>) => string} client.write
 * @param {string} [client.model] the catalogues from which new texts are taken over
 */
function collect({ name, sources, fetched, write, model }) {
  const texts = collectTexts(sources);
  const template = new Map([...texts.keys()].map((text) => [text, '']));
  update(`${name}.pot`, writePo('', template, texts));
  console.log(`${name} has ${texts.size} texts.`);

  const languages = readdirSync(CATALOGUES, { withFileTypes: true }).filter(isFolder);
  for (const { name: language } of languages) {
    const read = (/** @type {string} */ catalogue) => readCatalogue(language, catalogue);
    const known = [...(model ? read(model) : [])].filter(([text]) => texts.has(text));
    const made = [...read(name)].filter(([, translation]) => translation);
    // A region has only the texts in which it differs from the whole language: fr_CA from fr.
    const isWhole = !languages.some((other) => language.startsWith(`${other.name}_`));
    const translations = new Map([...(isWhole ? template : []), ...known, ...made]);
    update(join(language, `${name}.po`), writePo(language, translations));
    update(join(language, fetched), write(language, translations));

    for (const [text, translation] of translations) {
      if (!translation) complain(`${language}: "${text}" has no translation.`);
      else if (!hasSamePlaceholders(text, translation)) {
        complain(`${language}: "${translation}" has other placeholders than "${text}".`);
      }
    }
    for (const alike of findAlike(UNMISTAKABLE, translations)) {
      complain(`${language}: "${alike.join('" and "')}" read alike.`);
    }
  }
}

function complain(/** @type {string} */ what) {
  if (isCheck) throw new Error(what);
  console.log(what);
}

function update(/** @type {string} */ catalogue, /** @type {string} */ text) {
  const path = join(CATALOGUES, catalogue);
  if (!isCheck) writeFileSync(path, text);
  else if (!existsSync(path) || readFileSync(path, 'utf8') !== text) {
    complain(`${path} is out of date: run "node scripts/collectTexts.mjs".`);
  }
}

/** @returns {Map<string, string>} */
function readCatalogue(/** @type {string} */ language, /** @type {string} */ name) {
  const po = join(CATALOGUES, language, `${name}.po`);
  return existsSync(po) ? readPo(readFileSync(po, 'utf8')) : new Map();
}

/** Every text, with the files that it stands in. */
function collectTexts(/** @type {string[]} */ sources) {
  /** @type {Map<string, string[]>} */
  const found = new Map();
  for (const file of sources.flatMap(listFiles)) {
    const find = file.endsWith('.html') ? findMarkupTexts : findTexts;
    for (const text of new Set(find(readFileSync(file, 'utf8')))) {
      found.set(text, [...(found.get(text) ?? []), file]);
    }
  }
  return found;
}

function listFiles(/** @type {string} */ folder) {
  const files = readdirSync(folder, { recursive: true, encoding: 'utf8' }).filter(isSource).sort();
  return files.map((name) => `${folder}/${name.replaceAll('\\', '/')}`);
}

function isSource(/** @type {string} */ file) {
  return /\.(tsx?|html)$/.test(file) && !/\.test\.tsx?$/.test(file) && !file.startsWith('kitPage');
}

function isFolder(/** @type {import('node:fs').Dirent} */ entry) {
  return entry.isDirectory();
}
