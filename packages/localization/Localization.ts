import type { Locale } from './Locale';
import type { Locales } from './Locales';

/** Says every text of an application in the current language, or in English where it has no words for it. */
export class Localization {
  #locale: Locale | undefined;

  constructor(readonly locales: Locales) {}

  /** The translation of an English text. Placeholders such as "{0}" survive it. */
  readonly _ = (text: string): string => this.#locale?.translate(text) ?? text;

  /** Marks a text that is held now and translated where it is shown, so that it gets into the catalogues. */
  readonly N_ = <Text extends string>(text: Text): Text => text;

  getLocale(): Locale | undefined {
    return this.#locale;
  }

  setLocale(locale: Locale | undefined): void {
    this.#locale = locale;
  }
}
