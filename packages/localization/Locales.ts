import type { Catalogue } from './Catalogue';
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

  /**
   * The user's language. Where its region lacks a text, the whole language has it, and at last English.
   * @param onChange gets the language anew when texts have come late, or newer ones than those that were kept
   */
  async getSystemLocale(onChange: (locale: Locale) => void = () => {}): Promise<Locale> {
    const language = chooseLanguage(navigator.languages, this.languages);
    const tags = [...new Set([language, languageOf(language)])];
    const translated = tags.filter((tag) => tag !== SOURCE_LANGUAGE && this.languages.includes(tag));
    let catalogues: readonly Catalogue[] | undefined;
    const tell = () => catalogues && onChange(new Locale(language, catalogues));
    catalogues = await Promise.all(translated.map((tag) => this.loader.load(tag, tell)));
    return new Locale(language, catalogues);
  }

  /** Removes every catalogue from the device. The language that is spoken stays. */
  clearCache(): Promise<void> {
    return this.loader.clearCache();
  }
}
