/** English, in which the texts are written, and the languages that have a folder in `locale/`. */
export const supportedLanguages = [
  'en',
  'cs',
  'de',
  'es',
  'fi',
  'fr',
  'fr_CA',
  'ja',
  'ko',
  'nb',
  'nl',
  'pl',
  'ru',
  'sv',
  'tr',
  'zh_CN',
];
