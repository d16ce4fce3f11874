import { isEqual } from 'es-toolkit';
import { credentials } from '../../libs/device/credentials';
import { DeviceUtils } from '../../libs/device/DeviceUtils';
import { isBrowser } from '../../libs/device/device';
import { Logger } from '../../libs/Logger';
import { isStoredDocument, type StoredDocument } from '../../types/StoredDocument';
import { addChanges, type ChooseLogin } from './mergeChanges';
import { noteWritten, parse, readText, writeText } from './storedTexts';

const logger = Logger.getLogger('storage');

/*
 * Local storage holds no secrets. Whatever a document calls a password or a token goes into the vault, and the
 * document says where: {"password": {"credential": "servers.k3x9q2..."}}. No store has to think of it.
 */
const SECRET_NAME = /(password|token)$/i;

// Large documents have no secrets, as a rule, and would be slow to walk through: a look at the text is enough.
export const HOLDS_SECRETS = /(password|token)":\s*"[^"]/i;
export const hasSecrets = (text: string): boolean => HOLDS_SECRETS.test(text) || referencesIn(text).size > 0;
const REFERENCE = /"credential":"([^"]+)"/g;

/** How this window knows a document that has more in storage than its store, or that other windows of the browser write as well. */
type SharedDocument = {
  /** As the store here had it when it last agreed with storage. */
  own: string;
  /** As it stood in storage then. Another version of the application may have written it. */
  stored: string;
  /** When this window has written it since it last took something over, and in the place of what. */
  written?: { time: number; over: string };
  /** It was taken over from another window, which may run a later version: what the store here doesn't know stays. */
  isTakenOver?: boolean;
};

/** By key. On a phone, which has one window, there are some only for as long as the vault is closed. */
export const sharedDocuments = new Map<string, SharedDocument>();

let isPaused = false;

/** Reads a document back, secrets included. One that is missing or unreadable is empty. */
export function readDocument(key: string): StoredDocument {
  const text = readText(key);
  const references = referencesIn(text);
  credentials.removeOthers(key, references); // left behind when the application ended too soon
  const document = parseDocument(text);
  if (HOLDS_SECRETS.test(text)) writeDocument(key, () => document); // an earlier version wrote them down as they are
  return document;
}

/** The document that a text of local storage stands for, secrets included. */
export function parseDocument(text: string): StoredDocument {
  const document = parse(text, referencesIn(text).size ? resolveReference : undefined);
  return isStoredDocument(document) ? document : {};
}

/**
 * Writes a document in place of the one before, which stays when the new one can't be made, or until there is room.
 *
 * @param toDocument gives the document as it is whenever that is
 */
export function writeDocument(key: string, toDocument: () => object): void {
  if (isPaused) return;
  try {
    const before = readText(key);
    const shared = sharedDocuments.get(key);
    const isWaiting = credentials.state === 'waiting';
    // While it is read, nobody knows yet what the store lacks because of the closed vault.
    if (isWaiting && !shared && hasSecrets(before)) return;
    const own = toStoredText(key, toDocument());
    // Most changes of a store are none of its document, and writing blocks the page far longer than comparing.
    if (own === (shared?.own ?? before)) {
      noteWritten(key);
      return;
    }
    if (!DeviceUtils.deviceSupportsStorageType('localStorage')) return;
    if (isBrowser() && shared && before && shared.stored !== before) {
      dispatchEvent(new Event('storage')); // another window has written, and `takeOver` brings both together
      return;
    }
    const chooseLogin = isWaiting ? keepStoredLogin : takeChangedLogin;
    const hasMore = shared && (isWaiting || shared.isTakenOver);
    const text = hasMore ? addToStored(key, own, chooseLogin) : own;
    if (!writeText(key, text, () => writeDocument(key, toDocument))) {
      logger.error('no room for', key);
      return;
    }
    credentials.removeOthers(key, referencesIn(text)); // not sooner: the document before needed its own secrets
    if (shared) {
      const written = { time: performance.now(), over: shared.written?.over ?? before };
      sharedDocuments.set(key, { ...shared, own, stored: text, written });
    }
  } catch (reason) {
    logger.error('write document', key, reason);
  }
}

/** The stored document with what has changed here since the two last agreed. */
export function addToStored(key: string, own: string, chooseLogin: ChooseLogin): string {
  const stored = parse(readText(key));
  if (!stored) return own;
  const before = parse(sharedDocuments.get(key)?.own ?? '');
  return JSON.stringify(addChanges(before, parse(own), stored, chooseLogin));
}

/** What was typed while the vault is closed counts once that is open. */
const keepStoredLogin: ChooseLogin = (_typed, stored) => stored;

const takeChangedLogin: ChooseLogin = (own, stored, before) => (isEqual(own, before) ? stored : own);

/** Lets the stores change without a trace in local storage. */
export function withoutWriting(change: () => void): void {
  isPaused = true;
  try {
    change();
  } finally {
    isPaused = false;
  }
}

/** What local storage is to hold of a document. Its secrets are on their way into the vault after this. */
export function toStoredText(key: string, document: object): string {
  const plain = JSON.stringify(document);
  return HOLDS_SECRETS.test(plain) ? JSON.stringify(document, keepSecretsOf(key)) : plain;
}

export const isSecret = (name: string, value: unknown): value is string =>
  typeof value === 'string' && value !== '' && SECRET_NAME.test(name);

const keepSecretsOf = (key: string) => (name: string, value: unknown) => {
  if (!isSecret(name, value)) return value;
  const credential = credentials.keep(key, value);
  return credential ? { credential } : '';
};

function resolveReference(name: string, value: unknown): unknown {
  const id = SECRET_NAME.test(name) && isStoredDocument(value) ? value.credential : undefined;
  return typeof id === 'string' ? (credentials.get(id) ?? '') : value;
}

export const referencesIn = (text: string): ReadonlySet<string> =>
  new Set(Array.from(text.matchAll(REFERENCE), ([, id = '']) => id));
