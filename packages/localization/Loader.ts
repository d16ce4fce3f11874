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

  /**
   * Never fails: a catalogue that is late fills when it comes, and one that never comes stays empty.
   * @param onChange the catalogue has other texts than it had when it was given
   */
  async load(language: string, onChange: () => void): Promise<Catalogue> {
    const catalogue: Catalogue = { texts: new Map() };
    let known: string | undefined;
    let isGiven = false;
    const fill = (json: string) => {
      if (json === known) return; // as nearly always when the server tells what is kept here
      catalogue.texts = readTexts(json);
      known = json;
      if (isGiven) onChange();
    };
    const recall = async () => {
      const json = await this.#recall(language);
      if (known === undefined) fill(json); // else the server was faster
    };
    const isFilled = Promise.any([recall(), this.#fetch(language, fill)]);
    await Promise.race([isFilled.catch(() => {}), wait(this.patience)]);
    isGiven = true;
    return catalogue;
  }

  /** Leaves the catalogues that are loaded as they are. */
  clearCache(): Promise<void> {
    return this.cache.clear();
  }

  async #recall(language: string): Promise<string> {
    const json = await this.cache.get(language);
    if (json === undefined) throw new Error(`No catalogue is kept for ${language}.`);
    return json;
  }

  async #fetch(language: string, fill: (json: string) => void): Promise<void> {
    const json = await fetchText(this.urlOf(language));
    fill(json);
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
