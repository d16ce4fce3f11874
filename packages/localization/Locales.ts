import { chooseLanguage, languageOf, SOURCE_LANGUAGE } from './chooseLanguage';
import type { Loader } from './Loader';
import { Locale } from './Locale';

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
