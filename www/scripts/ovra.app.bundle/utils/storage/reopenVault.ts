import { isEqual } from 'es-toolkit';
import ApplicationActions from '../../actions/ApplicationActions';
import ServerActions from '../../actions/ServerActions';
import { appFlux } from '../../libs/appFlux';
import { credentials } from '../../libs/device/credentials';
import { stateContainer } from '../../stores/container/index';
import { changeWebService, readServiceState } from '../../stores/container/service';
import ServerStore from '../../stores/ServerStore';
import { documentIn, isStoredDocument, type StoredDocument } from '../../types/StoredDocument';
import { getServerKey } from '../../types/StoreUtils';
import { CONTAINER_KEY, getDocuments } from './container';
import { parseDocument, referencesIn, withoutWriting, writeDocument } from './documents';
import { addChanges } from './mergeChanges';
import type { Documents } from './replaceDocuments';
import { STORAGE_KEYS } from './StorageKeys';
import { readText } from './storedTexts';

/**
 * Tries a vault that could not be opened at the start again after each pause, until the returned function is called. Once it
 * opens, the passwords come back, and what has been held back for them is written.
 *
 * @param loaded what the stores have made of their documents without the passwords
 */
export function reopenVault(loaded: Documents): () => void {
  let state: 'waiting' | 'opening' | 'over' = 'waiting';
  const unsubscribe = appFlux.listenTo(ApplicationActions.setRunState, (isPaused) => {
    // A second attempt would put what the vault held at its beginning in the place of what the first one has written.
    if (isPaused || !credentials.isLocked || state !== 'waiting') return;
    state = 'opening';
    void credentials
      .open(() => state === 'opening' && catchUp(loaded))
      .finally(() => {
        if (state === 'opening') state = 'waiting';
      });
  });
  return () => {
    state = 'over';
    unsubscribe();
  };
}

function catchUp(loaded: Documents): void {
  const keysWithSecrets = Object.keys(loaded).filter((key) => referencesIn(readText(key)).size > 0);
  const present = stateContainer.dispatch(getDocuments);
  const whole = Object.fromEntries(
    keysWithSecrets.map((key) => [key, addChanges(loaded[key], present[key], parseDocument(readText(key)))]),
  );
  const logins = ServerStore.getState().userData;
  withoutWriting(() => {
    restoreWebServices(documentIn(documentIn(whole, CONTAINER_KEY), 'service'));
    for (const { key, action } of STORAGE_KEYS) {
      if (isStoredDocument(whole[key])) action.loadStorageData(whole[key]);
    }
  });
  for (const [key, document] of Object.entries(stateContainer.dispatch(getDocuments)))
    writeDocument(key, () => document);
  logInAgain(logins);
}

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
    if (userData[key]?.password === before[key]?.password || !ServerStore.isEnabled(server)) continue;
    ServerActions.disconnectServer.defer(server);
    ServerActions.enableServer.defer(server);
  }
}
