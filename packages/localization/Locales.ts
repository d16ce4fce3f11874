import type { Loader } from './Loader';
import { Locale } from './Locale';

/** The language that the texts are written in. It needs no catalogue. */
const SOURCE_LANGUAGE = 'en';

/** Norwegian has two written forms, and an older tag for both; whoever reads one reads the other. */
const ALIASES: Readonly<Record<string, string>> = { no: 'nb', nn: 'nb' };

/** The languages that an application speaks. */
export class Locales {
  /** @param languages tags of all of them, English included */
  constructor(
    private readonly languages: readonly string[],
    private readonly loader: Loader,
  ) {}

  /** The user's language. Where its region lacks a text, the whole language has it, and at last English. */
  async getSystemLocale(): Promise<Locale> {
    const language = chooseLanguage(navigator.languages, this.languages);
    const tags = [...new Set([language, languageOf(language)])];
    const translated = tags.filter((tag) => tag !== SOURCE_LANGUAGE && this.languages.includes(tag));
    return new Locale(language, await Promise.all(translated.map((tag) => this.loader.load(tag))));
  }

  /** Removes every catalogue from the device. The language that is spoken stays. */
  clearCache(): Promise<void> {
    return this.loader.clearCache();
  }
}

/** The first of the user's languages that is spoken, be it as in another region. */
export function chooseLanguage(preferred: readonly string[], languages: readonly string[]): string {
  for (const tag of preferred) {
    const [code = '', ...subtags] = tag.split(/[-_]/);
    const language = ALIASES[code.toLowerCase()] ?? code.toLowerCase();
    const exact = subtags.map((subtag) => `${language}_${subtag.toUpperCase()}`);
    const match = [...exact, language].find((candidate) => languages.includes(candidate));
    const chosen = match ?? languages.find((candidate) => languageOf(candidate) === language);
    if (chosen) return chosen;
  }
  return SOURCE_LANGUAGE;
}

const languageOf = (tag: string) => tag.replace(/_.*/, '');
