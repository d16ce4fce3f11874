import type { Catalogue } from './Catalogue';

/** A language as people choose it, with the catalogues that speak it: the closest first. */
export class Locale {
  constructor(
    private readonly language: string,
    private readonly catalogues: readonly Catalogue[],
  ) {}

  /** A language code, or a language code, "_" and a region code. */
  tag(): string {
    return this.language;
  }

  translate(text: string): string | undefined {
    for (const { texts } of this.catalogues) {
      const translation = texts.get(text);
      if (translation) return translation;
    }
    return undefined;
  }
}
