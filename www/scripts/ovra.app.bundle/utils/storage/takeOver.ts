import { delay, isEqual, omit, partition } from 'es-toolkit';
import ApplicationActions from '../../actions/ApplicationActions';
import ServerActions from '../../actions/ServerActions';
import { credentials } from '../../libs/device/credentials';
import { Logger } from '../../libs/Logger';
import { PageTypes } from '../../libs/PageTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import { lacksLogin } from '../../stores/aggregators/Server';
import type { ContainerThunk } from '../../stores/container/ContainerState';
import { stateContainer } from '../../stores/container/index';
import {
  adoptWebService,
  changeWebService,
  deleteWebService,
  readServiceState,
} from '../../stores/container/service';
import type { WebService } from '../../stores/container/WebService';
import { stateRead } from '../../stores/container/wholeState';
import ServerStore from '../../stores/ServerStore';
import ServiceStore from '../../stores/ServiceStore';
import { readStoredServers } from '../../stores/server/storedServers';
import { restoreAddresses } from '../../stores/service/storedAddresses';
import { documentIn, isStoredDocument, type StoredDocument } from '../../types/StoredDocument';
import { getServerKey, getServiceKey } from '../../types/StoreUtils';
import { followNumbers } from '../followNumbers';
import { openServersPage } from '../openServersPage';
import { CONTAINER_KEY, SECTIONS, toStorageData } from './container';
import {
  parseDocument,
  referencesIn,
  sharedDocuments,
  toStoredText,
  withoutWriting,
  writeDocument,
} from './documents';
import { mergeChanges } from './mergeChanges';
import { getNamedSecrets } from './namedSecrets';
import { ownTexts } from './ownTexts';
import { OF_WINDOW, STORAGE_KEYS } from './StorageKeys';
import { scrollViewPlace } from './scrollViewPlace';
import { parse, readText, writeText } from './storedTexts';

const logger = Logger.getLogger('storage');

/** Milliseconds. One change of the user may be in several documents. */
const GATHERING_TIME = 100;

/**
 * Brings the stores and what other windows of the browser have written together, and connects and disconnects accordingly.
 *
 * @param event has told that something may have been written
 * @param signal ends whatever this window does for the others
 */
export async function takeOver(event: Event, signal: AbortSignal): Promise<void> {
  addEventListener('pagehide', storeOwn, { signal }); // it is added only once
  if (event instanceof StorageEvent) restoreOverwritten(event);
  if (!SECTIONS.some(isBehind)) return;
  await delay(GATHERING_TIME);
  await credentials.learnAbout(getNamedSecrets());

  const [ofWindow, ofAll] = partition(STORAGE_KEYS, ({ key }) => OF_WINDOW.includes(key));
  // The web services first: the other documents speak of them.
  renew(
    CONTAINER_KEY,
    () => toStorageData(stateContainer.getState()),
    (document) => stateContainer.dispatch(adopt(document)),
  );
  ownTexts.keepSites(); // only now does storage have those of both windows
  followStoredNumbers();
  for (const { key, store, action } of ofAll) {
    renew(key, store.toStorageData, (document) =>
      action.loadStorageData(key === ServerStore.storageKey ? switchServers(document) : document),
    );
  }
  for (const { key, store } of ofWindow) writeDocument(key, store.toStorageData); // something may have followed from that
}

/** A new window begins with what was left last: so what belongs to this one takes the place of what others have written since. */
function storeOwn(): void {
  try {
    for (const key of OF_WINDOW) replaceText(key, readText(key));
    const container = parse(readText(CONTAINER_KEY));
    const { list } = stateContainer.getState();
    if (isStoredDocument(container)) replaceText(CONTAINER_KEY, JSON.stringify({ ...container, list }));
    scrollViewPlace.keep();
  } catch (reason) {
    logger.warn('what this window shows is not kept', reason); // as when another one has restored a backup
  }
}

function replaceText(key: string, text: string): void {
  const stored = localStorage.getItem(key);
  if (stored && stored !== text) writeText(key, text); // what is missing was removed by a reset
}

/** What is missing was removed by a reset, after which the page is loaded anew. */
function isBehind(key: string): boolean {
  const stored = readText(key);
  return stored !== '' && sharedDocuments.has(key) && sharedDocuments.get(key)?.stored !== stored;
}

/**
 * Two windows may write at the same moment, each in a process of its own. The later one, which hears of the other only after
 * that, puts back what it has written over.
 */
function restoreOverwritten({ key, newValue, timeStamp }: StorageEvent): void {
  const { stored, written } = sharedDocuments.get(key ?? '') ?? {};
  if (!key || !newValue || !stored || !written || OF_WINDOW.includes(key) || isBehind(key)) return;
  // The clock of a browser stands still for a moment: what comes in the same one may have come after.
  if (timeStamp >= written.time) writeText(key, merge(written.over, newValue, written.over, stored));
}

function renew(key: string, toDocument: () => object, load: (document: StoredDocument) => void): void {
  const shared = sharedDocuments.get(key);
  if (!shared || !isBehind(key)) return;
  const stored = readText(key);
  const own = toStoredText(key, toDocument());
  const text = merge(shared.own, own, shared.stored, stored);
  try {
    // A whole part that is missing has given way to something else, for want of room.
    if (text !== own) withoutWriting(() => load({ ...toDocument(), ...parseDocument(text) }));
  } catch (reason) {
    logger.error('take over', key, reason);
  }
  if (text !== stored && !writeText(key, text)) return;
  credentials.removeOthers(key, referencesIn(text));
  const ownNow = toStoredText(key, toDocument()); // what the store has made of it is no change
  if (sharedDocuments.has(key)) sharedDocuments.set(key, { own: ownNow, stored: text, isTakenOver: true });
}

function merge(...texts: [here: string, hereNow: string, there: string, thereNow: string]): string {
  const [here, hereNow, there, thereNow] = texts.map((text) => parse(text) ?? {});
  return JSON.stringify(mergeChanges(here, hereNow, there, thereNow));
}

const adopt =
  (document: StoredDocument): ContainerThunk =>
  (dispatch, getState) => {
    const known = new Map(getState().service.services.map((service) => [service.slug, service]));
    const { services } = readServiceState(documentIn(document, 'service'));
    for (const service of services) {
      const before = known.get(service.slug);
      known.delete(service.slug);
      if (!before) dispatch(adoptWebService(service));
      else if (!isEqual(withPasswordsOf(before, service), before)) {
        dispatch(changeWebService(service.slug, () => withPasswordsOf(before, service)));
      }
    }
    for (const slug of known.keys()) dispatch(deleteWebService(slug));
    // How the lists look is each window's own, too: the scroll view has the order of one.
    dispatch(stateRead({ ...omit(document, ['service']), list: getState().list }));
    if (services.length > 0) leaveWelcome();
  };

/** The page that asks a newcomer for a web service has no menu, since there was nothing to go to. */
function leaveWelcome(): void {
  const { pageId } = ApplicationStore.getCurrentPageInfo();
  if (pageId !== PageTypes.serverStartPage) return;
  ServerActions.setIsMenuButton(true);
  openServersPage();
  ApplicationActions.removePageFromHistory(pageId);
}

/** Where the browser has no vault, each window has only the passwords that were typed there. */
const withPasswordsOf = (
  before: WebService,
  { auth, serverDefaults, ...service }: WebService,
): WebService => ({
  ...service,
  auth: withPasswordOf(before.auth, auth),
  serverDefaults: withPasswordOf(before.serverDefaults, serverDefaults),
});

type Login = { username: string; password: string };

const withPasswordOf = <Kind extends Login>(before: Login, login: Kind): Kind =>
  login.password || login.username !== before.username ? login : { ...login, password: before.password };

/**
 * Another window may have heard first that a web service has numbered its recorders anew. Before anything is taken over that is filed
 * under the new numbers, what is here goes by them as well.
 */
function followStoredNumbers(): void {
  const { storageKey } = ServiceStore;
  if (!isBehind(storageKey)) return;
  const stored = restoreAddresses({}, parseDocument(readText(storageKey)));
  for (const service of ServiceStore.getServices())
    followNumbers(service, stored[getServiceKey(service)]?.recorders);
}

/**
 * Connects and disconnects the recorders, but for one that waits for its first log-in here. Gives the document with the log-ins
 * of this window, since a desktop browser stores none.
 */
function switchServers(document: StoredDocument): StoredDocument {
  const stored = readStoredServers(document);
  for (const server of ServerStore.getServers()) {
    const { enabled: isEnabled, hasOwnLogin } = stored[getServerKey(server)] ?? {};
    if (isEnabled === undefined || isEnabled === ServerStore.isEnabled(server)) continue;
    // One that has had a log-in of its own is stored by each window, also while it waits for that here: all must agree on it.
    const isStored = hasOwnLogin || ServerStore.getUserData(server)?.hasOwnLogin;
    if (!isEnabled) ServerActions.disableServer(server);
    else if (isStored || !lacksLogin(server)) ServerActions.enableServer(server);
  }

  const entries = Object.entries({ ...stored, ...ServerStore.getState().userData });
  const servers = entries.map(([serverKey, { enabled, hasOwnLogin, username, password, ...others }]) => {
    const isListed = ServerStore.getServerByKey(serverKey) !== undefined; // and switched, where that was to be
    return {
      serverKey,
      ...others,
      enabled: isListed ? enabled : (stored[serverKey]?.enabled ?? enabled),
      // Also where this window goes on with the log-in for all recorders: what it writes must not forget the other one.
      hasOwnLogin: hasOwnLogin || stored[serverKey]?.hasOwnLogin,
      credentials: { username, password },
    };
  });
  return { servers };
}
