import { serviceAuthTypes } from '../../api-v2/head/serviceAuthTypes';
import { publish, subscribe } from '../core/bus';
import type { PageData, StoredChoices, TokenEntry } from '../core/records';
import { isRecord } from '../core/values';
import { getServersList, getSystem } from '../state/queries';
import { state } from '../state/state';
import { restoreArrangement, storeColumn, storeSorting } from './arrangement';
import { logInGuests } from './connectSystem';
import { emptyStorage, type StoredKey } from './emptyStorage';
import { CHOICES, isStorageUsable, readList, writeList } from './localStore';
import { readChoices, type StoredDocument, type StoredEntry } from './storedChoices';
import { findToken, keyOf, tokenVault } from './tokenVault';

/** Tells other windows that the vault has tokens which it may not have had when they heard of the choices. */
const TOKENS = 'tokensStored';

/**
 * Keeps in local storage what the user has arranged and chosen, each under the message that told of it, and plays it back
 * at the next start.
 */
export class UiState {
  /** Holds once everything has been removed: what is still said afterwards is of no interest to the next visit. */
  #isCleared = false;
  #isArranged = false;
  /** Whether storage has refused the latest choices, so that those in memory are newer. */
  #isBehind = false;
  /**
   * The systems that are in use here. One that loads again, as after a lost session, is chosen no more than it was: the user
   * may have disconnected it in another window.
   */
  readonly #inUse = new Set<string>();
  #authType: string | undefined;
  #areSystemsKnown = false;

  constructor() {
    subscribe('leftNavSizeChange', (width, isStored) => {
      if (isStored === undefined && !this.#isCleared) storeColumn(width);
    });
    subscribe('triggerDialogSizeChange', (...size) => this.#store('triggerDialogSizeChange', size));
    subscribe('rangeSelectorChanged', (...selection) => this.#store('rangeSelectorChanged', selection));
    subscribe('updatePageDataState', (pageData) => this.#store('updatePageDataState', [pageData]));
    subscribe('sidebarSectionSorted', (...sorting) => {
      if (!this.#isCleared) storeSorting(...sorting);
    });
    subscribe('updateLocalStorage', (choices) => this.#storeChoices(choices));
    subscribe('restoreSavedUiState', () => this.#restore());
    subscribe('clearLocalStorage', () => this.#clear());
    this.#followSystems();
    addEventListener('storage', ({ key }) => {
      if (key === null) this.#isCleared = true; // the user has had the browser forget everything
      if (key !== CHOICES && key !== TOKENS) return;
      this.#restoreChoices(); // at once, since whatever this window stores next takes the place of it
      tokenVault.learn().then(
        () => this.#restoreChoices(),
        () => {}, // the vault tells when it opens
      );
    });
    tokenVault.onOpen = () => {
      this.#restoreChoices();
      logInGuests();
    };
  }

  #followSystems(): void {
    subscribe('serverLoaded', (id) => {
      if (!this.#inUse.has(id)) this.#enable(id, true);
      this.#inUse.add(id);
    });
    subscribe('serverLoggedOut', ({ server }) => {
      this.#inUse.delete(server.id);
      this.#enable(server.id, false);
    });
    subscribe('serverListRetrieved', () => {
      this.#areSystemsKnown = true;
    });
    subscribe('authTypeRetrieved', (type) => {
      this.#authType = type;
      const passedOver = this.#migrate(readDocument()?.loggedOut);
      this.#restoreChoices();
      for (const id of passedOver) publish('loadServer', id); // the start didn't know yet that they are to be connected
    });
  }

  #enable(id: string, isEnabled: boolean): void {
    this.#restoreChoices(); // another window may have chosen something that this one has yet to hear of
    const { enabled } = state.localStorageInfo;
    const index = enabled.indexOf(id);
    if (isEnabled === index >= 0) return;
    if (isEnabled) {
      enabled.push(id);
      dropEarlierLogin(id);
    } else enabled.splice(index, 1);
    publish('updateLocalStorage', state.localStorageInfo);
  }

  #store(key: StoredKey, list: readonly unknown[]): boolean {
    return !this.#isCleared && writeList(key, list);
  }

  #clear(): void {
    this.#isCleared = true;
    emptyStorage();
  }

  #restore(): void {
    if (!isStorageUsable()) return;
    if (!this.#isArranged) restoreArrangement();
    this.#isArranged = true; // later, the page may have been arranged anew
    this.#restoreChoices();
    const [pageData] = readList('updatePageDataState');
    if (isRecord(pageData)) publish('pageDataStateUpdated', readPageData(pageData));
    publish('uiSavedStateRestored');
  }

  #restoreChoices(): void {
    const document = readDocument();
    if (!document || this.#isBehind) return;
    const { loggedOut, enabled, ...choices } = document;
    for (const entry of document.token) if (entry.token) tokenVault.put(keyOf(entry), entry.token);
    publish('retrieveLocalStorage', {
      ...choices,
      enabled: [...new Set([...enabled, ...this.#migrate(loggedOut)])],
      token: document.token.flatMap(withToken),
    });
    if (loggedOut && this.#canMigrate()) this.#storeChoices(state.localStorageInfo);
  }

  /** Earlier versions connected all systems that need no log-in, but for those that were logged out. */
  #migrate(loggedOut: readonly string[] | undefined): string[] {
    if (!loggedOut || !this.#canMigrate() || this.#authType !== serviceAuthTypes.none) return [];
    const open = getServersList().filter((server) => server.isPassthroughServer());
    return open.map(({ id }) => id).filter((id) => !loggedOut.includes(id));
  }

  #canMigrate = () => this.#areSystemsKnown && this.#authType !== undefined;

  #storeChoices(choices: StoredChoices): void {
    if (this.#isCleared) return;
    const document = readDocument();
    const stored = document?.token ?? [];
    const owners = choices.token.filter(({ serverId }) => serverId);
    for (const owner of owners) tokenVault.put(keyOf(owner), owner.token);
    // What an earlier version has left in the open stays there until the vault has it.
    const isLeft = (owner: TokenEntry) =>
      !tokenVault.isSaved(keyOf(owner)) && stored.some(({ token }) => token === owner.token);
    const token = [
      ...owners.map((owner): StoredEntry => (isLeft(owner) ? owner : omitToken(owner))),
      // The vault may still be closed, or another window may not have put a token there yet.
      ...stored.filter(
        (entry) => !findToken(entry) && owners.every(({ serverId }) => serverId !== entry.serverId),
      ),
    ];
    const keys = token.map(keyOf);
    tokenVault.removeUnless((key) => keys.includes(key));
    const loggedOut = this.#canMigrate() ? undefined : document?.loggedOut;
    this.#isBehind = !this.#store(CHOICES, [{ ...choices, token, loggedOut }]);
    void tokenVault.settled().then(() => this.#store(TOKENS, [Date.now()]));
  }
}

/**
 * The log-in of whoever has disconnected a system waits for their next press. If it is connected without that, as by an address to
 * one that is open to all, the next start mustn't use it either.
 */
function dropEarlierLogin(id: string): void {
  const { token } = state.localStorageInfo;
  const system = getSystem(id);
  const index = token.findIndex(
    (entry) => entry.serverId === id && entry.username !== system?.server.username,
  );
  if (system?.loaded && index >= 0) token.splice(index, 1);
}

const omitToken = ({ serverId, username }: StoredEntry): StoredEntry => ({ serverId, username });

const readDocument = (): StoredDocument | undefined => readChoices(readList(CHOICES)[0]);

/** An entry whose token is gone is worth nothing. */
function withToken(entry: StoredEntry): TokenEntry[] {
  const token = findToken(entry);
  return token ? [{ ...entry, token }] : [];
}

function readPageData(stored: Record<string, unknown>): PageData {
  const pages = Object.entries(stored).flatMap(([name, page]) => {
    const columns = isRecord(page) && Array.isArray(page.hiddenColumns) ? page.hiddenColumns : [];
    const hiddenColumns = columns.filter((column): column is number => Number.isInteger(column));
    return [[name, { hiddenColumns }] as const];
  });
  return Object.fromEntries(pages);
}
