import { credentials } from '../../host/credentials';
import { DeviceUtils } from '../../libs/DeviceUtils';
import { isStoredDocument, type StoredDocument } from '../../types/StoredDocument';
import { Logger } from '../Logger';

const logger = Logger.getLogger('storage');

/*
 * Local storage holds no secrets. Whatever a document calls a password or a token goes into the vault, and the
 * document says where: {"password": {"credential": "servers.k3x9q2..."}}. No store has to think of it.
 */
const SECRET_NAME = /(password|token)$/i;

// Large documents have no secrets, as a rule, and would be slow to walk through: a look at the text is enough.
const HOLDS_SECRETS = /(password|token)":\s*"[^"]/i;
const HOLDS_REFERENCES = /"credential":/;

/** Reads a document back, secrets included. One that is missing or unreadable is empty. */
export function readDocument(key: string): StoredDocument {
  const text = readText(key);
  const document = parse(text, HOLDS_REFERENCES.test(text) ? resolveReference : undefined);
  if (!isStoredDocument(document)) return {};
  if (HOLDS_SECRETS.test(text)) writeDocument(key, document); // an earlier version wrote them down as they are
  return document;
}

/** Writes a document in place of the one before, which stays when the storage has no room. */
export function writeDocument(key: string, document: object): void {
  const ids = new Set<string>();
  const keepSecret = (name: string, value: unknown) => {
    if (typeof value !== 'string' || value === '' || !SECRET_NAME.test(name)) return value;
    const credential = credentials.keep(key, value);
    ids.add(credential);
    return { credential };
  };
  const before = readText(key);
  // The document before knows where its secrets are. Until they can be read again, that outweighs the change.
  if (credentials.isLocked && HOLDS_REFERENCES.test(before)) return;
  const plain = JSON.stringify(document);
  const text = HOLDS_SECRETS.test(plain) ? JSON.stringify(document, keepSecret) : plain;
  // Most changes of a store are none of its document, and writing blocks the page far longer than comparing.
  if (text === before || !DeviceUtils.deviceSupportsStorageType('localStorage')) return;
  try {
    localStorage.setItem(key, text);
  } catch (reason) {
    logger.error('write document', key, reason);
    return; // the document before still needs its own secrets
  }
  credentials.removeOthers(key, ids);
}

function resolveReference(_name: string, value: unknown): unknown {
  const id = isStoredDocument(value) ? value.credential : undefined;
  return typeof id === 'string' ? (credentials.get(id) ?? '') : value;
}

function readText(key: string): string {
  try {
    return localStorage.getItem(key) ?? '';
  } catch {
    return ''; // the user has forbidden the page to store anything
  }
}

function parse(text: string, revive?: (name: string, value: unknown) => unknown): unknown {
  try {
    return JSON.parse(text, revive);
  } catch {
    return undefined; // nothing was ever written, or by somebody else
  }
}
