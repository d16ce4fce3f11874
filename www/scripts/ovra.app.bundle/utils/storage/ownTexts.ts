import { difference } from 'es-toolkit';
import { isBrowser } from '../../libs/device/device';
import {
  documentIn,
  documentsIn,
  isStoredDocument,
  type StoredDocument,
  textIn,
} from '../../types/StoredDocument';
import { CONTAINER_KEY } from './container';
import { OF_WINDOW } from './StorageKeys';

/** The name of what session storage has. */
export const ARRANGEMENT_KEY = 'arrangement';

/** By key. Local storage may have those of another window. */
const texts = new Map<string, string>();
let isOpen = false;

/**
 * What is on the panels, and how the lists look, belongs to each window of a desktop browser. Session storage keeps it from one start
 * of the window to the next, also when the browser itself starts anew. In local storage lies what a new window begins with. It is all
 * that a phone has, which may lose its session storage at any time.
 */
export const ownTexts = {
  /** Finds what this window has. Call it before any document is read. */
  open(): void {
    texts.clear();
    isOpen = isBrowser();
    if (!isOpen) return;
    const { sites, ...kept } = read('sessionStorage', ARRANGEMENT_KEY);
    // Without one of its sites, it may speak of what a reset or another window has removed.
    const isOutdated = !Array.isArray(sites) || difference(sites, listSites()).length > 0;
    const own = isOutdated ? {} : documentIn(kept, 'texts');
    for (const key of Object.keys(own)) texts.set(key, textIn(own, key));
    for (const key of OF_WINDOW) if (!texts.has(key)) texts.set(key, readText('localStorage', key));
    store(); // a new window may be left as it is, and others change theirs
  },

  get: (key: string): string | undefined => texts.get(key),

  keep(key: string, text: string): void {
    if (!isOpen) return;
    texts.set(key, text);
    store();
  },

  /** Has the next start of this window begin as a new one does. */
  forget(): void {
    ownTexts.close();
    if (isBrowser()) sessionStorage.removeItem(ARRANGEMENT_KEY);
  },

  /** Keeps nothing any more. */
  close(): void {
    isOpen = false;
    texts.clear();
  },
};

function store(): void {
  const arrangement = { sites: listSites(), texts: Object.fromEntries(texts) };
  try {
    sessionStorage.removeItem(ARRANGEMENT_KEY); // or an older one would stay where there is no room
    sessionStorage.setItem(ARRANGEMENT_KEY, JSON.stringify(arrangement));
  } catch {
    // There is no room. The next start of the window begins as a new one does.
  }
}

const listSites = (): readonly string[] =>
  documentsIn(documentIn(read('localStorage', CONTAINER_KEY), 'service'), 'services').map((site) =>
    textIn(site, 'slug'),
  );

type Kind = 'localStorage' | 'sessionStorage';

function readText(storage: Kind, key: string): string {
  try {
    return window[storage].getItem(key) ?? '';
  } catch {
    return ''; // the user has forbidden the page to store anything
  }
}

function read(storage: Kind, key: string): StoredDocument {
  try {
    const document: unknown = JSON.parse(readText(storage, key));
    return isStoredDocument(document) ? document : {};
  } catch {
    return {}; // nothing is there, or somebody else has written it
  }
}
