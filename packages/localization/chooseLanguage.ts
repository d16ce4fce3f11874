/** The language that the texts are written in. It needs no catalogue. */
export const SOURCE_LANGUAGE = 'en';

/** Norwegian has two written forms, and an older tag for both; whoever reads one reads the other. */
const ALIASES: Readonly<Record<string, string>> = { no: 'nb', nn: 'nb' };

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

/** A tag without its region. */
export const languageOf = (tag: string) => tag.replace(/_.*/, '');
