import type { Locale } from './Locale';
import type { Locales } from './Locales';
import { N_ } from './N_';

/** Says every text of an application in the current language, or in English where it has no words for it. */
export class Localization {
  #locale: Locale | undefined;
  readonly #listeners = new Set<() => void>();

  constructor(readonly locales: Locales) {}

  /** The translation of an English text. Placeholders such as "{0}" survive it. */
  readonly _ = (text: string): string => this.#locale?.translate(text) ?? text;

  readonly N_ = N_;

  getLocale(): Locale | undefined {
    return this.#locale;
  }

  setLocale(locale: Locale | undefined): void {
    this.#locale = locale;
    for (const listener of this.#listeners) listener();
  }

  /** Calls back whenever texts may read otherwise than before, until the returned function is called. */
  readonly listen = (listener: () => void): (() => void) => {
    this.#listeners.add(listener);
    return () => void this.#listeners.delete(listener);
  };
}
