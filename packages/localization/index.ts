export { type CatalogueCache, IndexedDbCache, LocalStorageCache } from './CatalogueCache';
export { Loader } from './Loader';
export { Locale } from './Locale';
export { Locales } from './Locales';
export { Localization } from './Localization';
