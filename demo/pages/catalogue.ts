import { chooseLanguage, languageOf, SOURCE_LANGUAGE } from '../../packages/localization/chooseLanguage';
import type { DemoReply, DemoRequest } from '../http';
import { noSuchPath } from '../Refusal';
import { asPage } from './asPage';
import type { WebRoot } from './WebRoot';

type Catalogue = { messages: { key: string; value: string }[] };

/** A script that hands the page its texts, in the first of the browser's languages that there is. */
export async function sendCatalogue(
  root: WebRoot,
  { path, data, incoming }: DemoRequest,
): Promise<DemoReply> {
  const name = data.get('resource');
  if (name !== 'advanced') throw noSuchPath(`${path}?resource=${name}`);
  const languages = await findLanguages(root, name);
  const language = chooseLanguage(readLanguages(incoming.headers['accept-language']), [
    SOURCE_LANGUAGE,
    ...languages.keys(),
  ]);
  // The first text of a key counts: where a region lacks one, the whole language has it.
  const tags = new Set([language, languageOf(language)]);
  const messages = [...tags].flatMap((tag) => languages.get(tag)?.messages ?? []);
  const localization = { lang: language === SOURCE_LANGUAGE ? 'en_US' : language, messages };
  return asPage(
    `window.KZ = window.KZ || {};\nwindow.KZ.localization = ${JSON.stringify(localization)};\n`,
    'text/javascript',
  );
}

async function findLanguages(root: WebRoot, name: string): Promise<ReadonlyMap<string, Catalogue>> {
  const catalogues = new Map<string, Catalogue>();
  for (const language of await root.list('locale')) {
    const text = await root.readText(`locale/${language}/${name}.json`);
    if (text !== undefined) catalogues.set(language, JSON.parse(text));
  }
  return catalogues;
}

/** Browsers name the languages in the order in which their user prefers them. */
const readLanguages = (header = '') => header.split(',').map((part) => part.replace(/;.*/, '').trim());
