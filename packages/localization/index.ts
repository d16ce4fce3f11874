export { type Catalogue, Locale } from './Locale';
export { Localization } from './Localization';
