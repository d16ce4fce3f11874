import { type Catalogue, readTexts } from './Catalogue';
import type { CatalogueCache } from './CatalogueCache';

/** Gets catalogues from the cache and from the server, whichever answers first. */
export class Loader {
  /** @param patience milliseconds after which an application starts without its catalogue */
  constructor(
    private readonly cache: CatalogueCache,
    private readonly urlOf: (language: string) => string,
    private readonly patience = 2000,
  ) {}

  /** Never fails: a catalogue that is late fills when it comes, and one that never comes stays empty. */
  async load(language: string): Promise<Catalogue> {
    const catalogue: Catalogue = { texts: new Map() };
    const isFilled = Promise.any([this.#recall(catalogue, language), this.#fetch(catalogue, language)]);
    await Promise.race([isFilled.catch(() => {}), wait(this.patience)]);
    return catalogue;
  }

  /** Leaves the catalogues that are loaded as they are. */
  clearCache(): Promise<void> {
    return this.cache.clear();
  }

  async #recall(catalogue: Catalogue, language: string): Promise<void> {
    const json = await this.cache.get(language);
    if (json === undefined) throw new Error(`No catalogue is kept for ${language}.`);
    const texts = readTexts(json);
    if (!catalogue.texts.size) catalogue.texts = texts; // else the server was faster
  }

  async #fetch(catalogue: Catalogue, language: string): Promise<void> {
    const json = await fetchText(this.urlOf(language));
    catalogue.texts = readTexts(json);
    this.cache.put(language, json).catch(() => {}); // a full storage only costs the next start some time
  }
}

const wait = (milliseconds: number) => new Promise<void>((resolve) => setTimeout(resolve, milliseconds));

/** A phone may open the application from a file address. `fetch` refuses those; here they answer with status 0. */
const fetchText = (url: string) =>
  new Promise<string>((resolve, reject) => {
    const request = new XMLHttpRequest();
    const fail = () => reject(new Error(`${url} answered with status ${request.status}.`));
    request.open('GET', url);
    request.onload = () => ([0, 200].includes(request.status) ? resolve(request.responseText) : fail());
    request.onerror = fail;
    request.send();
  });
