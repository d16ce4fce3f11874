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

/** Under this name, session storage has the web services of which the window's own texts speak. */
const ARRANGEMENT_KEY = 'arrangement';

/** Begins the name of each text. They have entries of their own, since a large one takes long to write. */
const PREFIX = `${ARRANGEMENT_KEY}.`;

export const isArrangementKey = (key: string): boolean => key === ARRANGEMENT_KEY || key.startsWith(PREFIX);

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
    const arrangement = read('sessionStorage', ARRANGEMENT_KEY);
    const { sites } = arrangement;
    // Without one of its sites, it may speak of what a reset or another window has removed.
    const isOutdated = !Array.isArray(sites) || difference(sites, listSites()).length > 0;
    if (isOutdated) removeArrangement();
    ownTexts.keepSites();
    const together = documentIn(isOutdated ? {} : arrangement, 'texts'); // as an earlier version has written them
    for (const key of Object.keys(together)) ownTexts.keep(key, textIn(together, key));
    for (const name of listArrangement()) {
      if (name !== ARRANGEMENT_KEY) texts.set(name.slice(PREFIX.length), readText('sessionStorage', name));
    }
    // A new window may be left as it is, and others change theirs.
    for (const key of OF_WINDOW) if (!texts.has(key)) ownTexts.keep(key, readText('localStorage', key));
  },

  get: (key: string): string | undefined => texts.get(key),

  keep(key: string, text: string): void {
    if (!isOpen) return;
    texts.set(key, text);
    store(PREFIX + key, text);
  },

  /** Call it whenever the list of web services may have changed. */
  keepSites(): void {
    if (isOpen) store(ARRANGEMENT_KEY, JSON.stringify({ sites: listSites() }));
  },

  /** Has the next start of this window begin as a new one does. */
  forget(): void {
    ownTexts.close();
    if (isBrowser()) removeArrangement();
  },

  /** Keeps nothing any more. */
  close(): void {
    isOpen = false;
    texts.clear();
  },
};

/** Without room, or without storage, the next start of the window begins with what a new one has in its place. */
function store(name: string, text: string): void {
  try {
    sessionStorage.setItem(name, text);
  } catch {
    remove(name); // an older one would stay
  }
}

function removeArrangement(): void {
  for (const name of listArrangement()) remove(name);
}

function listArrangement(): readonly string[] {
  try {
    return Object.keys(sessionStorage).filter(isArrangementKey);
  } catch {
    return []; // the user has forbidden the page to store anything
  }
}

function remove(name: string): void {
  try {
    sessionStorage.removeItem(name);
  } catch {
    // There is nothing to remove then.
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
