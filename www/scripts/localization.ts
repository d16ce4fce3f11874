import {
  type CatalogueCache,
  IndexedDbCache,
  Loader,
  Locales,
  Localization,
  LocalStorageCache,
} from '@brinmoor/localization';
import { supportedLanguages } from './supportedLanguages';

/** Relative to the start page. */
export const localeUrl = (locale: string): string => `locale/${locale}/mobile.jed.json`;

export const createStorage = (): CatalogueCache =>
  globalThis.indexedDB ? new IndexedDbCache('locale') : new LocalStorageCache('locale/');

export const createLocales = (): Locales =>
  new Locales(supportedLanguages, new Loader(createStorage(), localeUrl));

/** Speaks English until a language is set. */
export const localization = new Localization(createLocales());

/**
 * Sets the language of the user's system, and sets it anew when there are other texts. Await it before anything is drawn. It waits
 * neither long nor for ever, and never fails.
 */
export async function applySystemLocale(target: Localization): Promise<void> {
  try {
    const locale = await target.locales.getSystemLocale((changed) => target.setLocale(changed));
    target.setLocale(locale);
    document.documentElement.lang = locale.tag().replace('_', '-'); // for screen readers and the choice of fonts
  } catch {
    // The application goes on in the language it has.
  }
}
