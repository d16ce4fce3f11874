/*
 * Checks the gettext helpers first on small texts made up here, then on the project's real
 * catalogues. For these, each language's `.po` file is read and written again in the form that a
 * client fetches, and the result must equal the JSON in `www/locale`. A `.po` file that is edited
 * without renewing its JSON therefore fails here.
 */
import { spawnSync } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { supportedLanguages } from '../www/scripts/supportedLanguages';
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

test('the texts of a source file are found however they are written', () => {
  // `KZ._(filter.name)` has no literal and is passed over; `other_(` is no call of `_`, as a
  // letter stands before the underscore.
  const source = `
    const filters = [KZ.N_('All'), KZ.N_("Don't ask")];
    title = KZ._(
      'A text that is so long that it stands on a line of its own: \\'{0}\\'.',
    );
    KZ._(filter.name);
    const row = [_('Imported'), N_('Marked')];
    items.map((_) => other_('Not this one'));
  `;

  expect(findTexts(source)).toEqual([
    'All',
    "Don't ask",
    "A text that is so long that it stands on a line of its own: '{0}'.",
    'Imported',
    'Marked',
  ]);
});

test('the texts of a page are found between its elements, and in attributes that hold words', () => {
  const markup =
    '<h1 class="a">\n  Systems\n</h1><input placeholder="Filter" id="b"><p title="Edit Systems"></p>';
  expect(findMarkupTexts(markup)).toEqual(['Systems', 'Filter', 'Edit Systems']);
});

test('a text that is put together is refused, since no catalogue could have it', () => {
  // After `'Hello '` comes a plus where the closing bracket should be, so `rest` stays undefined
  // and `findTexts` throws.
  expect(() => findTexts("KZ._('Hello ' + name)")).toThrow('is not one plain text');
});

test('translations come back from a file as they were, also when an editor has wrapped them', () => {
  const translations = new Map([
    ['"Quoted"\n{0}', '„Zitiert“\n{0}'],
    ['To do', ''],
  ]);
  expect(readPo(writePo('de', translations))).toEqual(translations);

  const wrapped =
    'msgid ""\n"A long "\n"text"\nmsgstr ""\n"Ein langer "\n"Text"\n\n#~ msgid "Old"\n#~ msgstr "Alt"\n';
  // The header's empty `msgid` would be dropped, but this one goes on in the next lines. Entries
  // behind `#~` don't start with `msgid`, and are skipped.
  expect(readPo(wrapped)).toEqual(new Map([['A long text', 'Ein langer Text']]));
});

test('of some texts, those that read alike are found, but not those that are still to be translated', () => {
  const translations = {
    Armed: '',
    Deactivated: 'Aus',
    Disabled: 'Aus',
    Disarmed: '',
    Locked: 'Zu',
    Off: 'Aus',
  };
  const states = new Set(['Armed', 'Deactivated', 'Disabled', 'Disarmed', 'Locked']);
  // "Off" reads "Aus" too, but isn't among the states. "Armed" and "Disarmed" share only an empty
  // translation, which doesn't count.
  expect(findAlike(states, new Map(Object.entries(translations)))).toEqual([['Deactivated', 'Disabled']]);
});

test('every text of the sources is in the catalogues, and translated', () => {
  const { status, stderr } = spawnSync(process.execPath, ['scripts/collectTexts.mjs', '--check'], {
    encoding: 'utf8',
  });
  // Compared together, so that a failure also shows what the script complained about.
  expect({ status, stderr }).toEqual({ status: 0, stderr: '' });
});

const translated = supportedLanguages.filter((language) => language !== 'en');

test.each(
  translated.flatMap((language) => [
    { language, source: 'mobile.po', fetched: 'mobile.jed.json', write: writeJson },
    { language, source: 'advanced.po', fetched: 'advanced.json', write: writeMessages },
  ]),
)('$fetched of $language holds what its source says, with every placeholder', (catalogue) => {
  const { language, source, fetched, write } = catalogue;
  const translations = readPo(readCatalogue(language, source));

  expect(readCatalogue(language, fetched)).toBe(write(language, translations));
  // An empty translation lacks the places of its text, and would be reported for a mere gap.
  const made = [...translations].filter(([, translation]) => translation);
  expect(made.filter(([text, translation]) => !hasSamePlaceholders(text, translation))).toEqual([]);
});

test.each(translated)('the date format of %s keeps the letters that are replaced', (language) => {
  const format = readPo(readCatalogue(language, 'advanced.po')).get('mm/dd/yy');
  // "dd.mm.yy" passes in any order of its parts; "TT.MM.JJ" fails, and so does a missing entry.
  expect(format?.match(/\p{L}+/gu)?.sort()).toEqual(['dd', 'mm', 'yy']);
});

function readCatalogue(language: string, file: string) {
  return readFileSync(new URL(`../www/locale/${language}/${file}`, import.meta.url), 'utf8');
}
