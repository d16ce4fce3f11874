/*
 * Merges what the stores hold now with the stored documents, resolves the password references, and
 * loads the result into the stores while writing is paused. The completed documents are then
 * written, and recorders whose password has changed are logged in to again. The order matters: the
 * merge needs the entries in `sharedDocuments`, which are dropped only just before writing.
 */
import { isEqual, pick } from 'es-toolkit';
import ServerActions from '../../actions/ServerActions';
import { isBrowser } from '../../libs/device/device';
import { stateContainer } from '../../stores/container/index';
import { changeWebService, readServiceState } from '../../stores/container/service';
import ServerStore from '../../stores/ServerStore';
import { documentIn, isStoredDocument, type StoredDocument } from '../../types/StoredDocument';
import { getServerKey } from '../../types/StoreUtils';
import { CONTAINER_KEY, getDocuments } from './container';
import {
  addToStored,
  hasSecrets,
  parseDocument,
  sharedDocuments,
  toStoredText,
  withoutWriting,
  writeDocument,
} from './documents';
import { noteDocuments } from './noteDocuments';
import { STORAGE_KEYS } from './StorageKeys';
import { readText } from './storedTexts';

/**
 * Gives the stores the passwords of a vault that has opened only after the start, with what the user has changed meanwhile, and
 * stores what has waited for that.
 */
export function catchUp(): void {
  const present = stateContainer.dispatch(getDocuments);
  // Only documents with secrets in storage can lack something because of the closed vault.
  const waiting = Object.entries(present).filter(([key]) => hasSecrets(readText(key)));
  // The login in the store wins here, whereas `writeDocument` keeps the stored one while the vault
  // is closed.
  const takeTyped = (typed: unknown) => typed;
  const whole = Object.fromEntries(
    waiting.map(([key, document]) => [
      key,
      parseDocument(addToStored(key, toStoredText(key, document), takeTyped)),
    ]),
  );
  // Taken before the stores change, since `logInAgain` compares the passwords with these.
  const logins = ServerStore.getState().userData;
  withoutWriting(() => {
    restoreWebServices(documentIn(documentIn(whole, CONTAINER_KEY), 'service'));
    for (const { key, action } of STORAGE_KEYS) {
      if (isStoredDocument(whole[key])) action.loadStorageData(whole[key]);
    }
  });
  const complete = pick(
    stateContainer.dispatch(getDocuments),
    waiting.map(([key]) => key),
  );
  // Without a shared entry, `writeDocument` stores the document whole instead of merging again.
  // The vault must no longer count as waiting, or it would return without writing.
  for (const [key, document] of Object.entries(complete)) {
    sharedDocuments.delete(key); // the two have just been brought together
    writeDocument(key, () => document);
  }
  if (isBrowser()) noteDocuments(complete);
  else sharedDocuments.clear();
  logInAgain(logins);
}

/**
 * Replaces only services that differ: one with an empty password gets its own back, an unchanged
 * one causes no dispatch.
 */
function restoreWebServices(document: StoredDocument): void {
  const known = new Map(stateContainer.getState().service.services.map((service) => [service.slug, service]));
  for (const service of readServiceState(document).services) {
    if (!isEqual(known.get(service.slug), service))
      stateContainer.dispatch(changeWebService(service.slug, () => service));
  }
}

/** To the recorders in use whose own password was missing. */
function logInAgain(before: ReturnType<typeof ServerStore.getState>['userData']): void {
  const { userData } = ServerStore.getState();
  for (const server of ServerStore.getServers()) {
    const key = getServerKey(server);
    // A password that is the same as before, such as one typed meanwhile, leaves the connection
    // alone.
    if (userData[key]?.password === before[key]?.password || !ServerStore.isEnabled(server)) continue;
    ServerActions.disconnectServer.defer(server);
    ServerActions.enableServer.defer(server);
  }
}
