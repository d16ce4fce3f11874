import { pickBy, uniqBy } from 'es-toolkit';
import * as KZWEB2 from '../../../api-v2';
import ServerActions from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
import { schemeOf } from '../../libs/connection/enteredAddress';
import type { FoundService } from '../../libs/connection/findWebService';
import { Logger } from '../../libs/Logger';
import { OemContent } from '../../libs/OemContent';
import type { ServiceUserData } from '../../types/ServiceUserData';
import { documentsIn, type StoredDocument, textIn } from '../../types/StoredDocument';
import { listAwaitedKeys } from '../awaitRecorders';
import ServiceStore from '../ServiceStore';
import { listKeysWithoutOwnName } from '../server/users';
import { createService } from '../service/createService';
import { type ContainerChange, type ContainerState, type ContainerThunk, changeOf } from './ContainerState';
import { closeItemsOf } from './list';
import { createWebService, type NewWebService, readWebService, toUrl, type WebService } from './WebService';

const logger = Logger.getLogger('WebServices');

/** Milliseconds. */
const UPDATE_TIMEOUT = 30_000;

export type ServiceState = {
  services: readonly WebService[];
  /** The latest version of the web service that there is to install, once it is known. */
  updateVersion?: string;
};

/** Reads what an earlier run, or a backup, has kept. The version is asked for in each run anew. */
export const readServiceState = (document: StoredDocument): ServiceState => {
  const stored = documentsIn(document, 'services').filter((service) => textIn(service, 'url') !== '');
  // Two under one key, as in a file that somebody has pieced together, would share their passwords.
  return { services: uniqBy(stored.map(readWebService), ({ slug }) => slug) };
};

const changeServices = (
  change: (services: readonly WebService[]) => readonly WebService[],
): ContainerChange => changeOf('service', (state) => ({ ...state, services: change(state.services) }));

export const getUpdateVersion = ({ service }: ContainerState): string | undefined => service.updateVersion;

/** @param found where it has answered, if it was looked for already */
export const addWebService = (options: NewWebService, found?: FoundService | null): ContainerThunk =>
  adoptWebService(createWebService(options), found);

export const adoptWebService =
  (added: WebService, found?: FoundService | null): ContainerThunk =>
  (dispatch) => {
    dispatch(changeServices((services) => [...services, added]));
    const { service, userData } = createService(added);
    ServiceActions.addService({ service, userData });
    if (found) ServiceActions.performAddressSelectionSuccess(service, found);
  };

export const deleteWebService =
  (slug: string): ContainerThunk =>
  (dispatch) => {
    dispatch(closeItemsOf(slug));
    dispatch(changeServices((services) => services.filter((service) => service.slug !== slug)));
    const service = ServiceStore.getService(slug);
    if (!service) return;
    const awaited = listAwaitedKeys(service);
    ServiceActions.deleteService(service);
    ServiceActions.awaitRecorders(awaited);
  };

/** Brings a web service into use again. What failed before counts no longer. */
export const enableService =
  (slug: string): ContainerThunk =>
  () => {
    const service = ServiceStore.getService(slug);
    if (service) ServiceActions.enableService(service);
  };

export const setWebServiceUrl = (slug: string, address: string): ContainerThunk => {
  const url = toUrl(address);
  // Another site may lie there, so its name is asked for anew (`monitors/reconnection/description.ts`).
  return changeWebService(slug, (service) => ({ ...service, name: '', url, protocol: schemeOf(url) }), {
    enteredUrl: url, // also the same one again, for a web service that has taken the place of the one before
  });
};

/** Takes the name that a web service gives itself. All that is connected stays so. */
export const setWebServiceName =
  (service: KZWEB2.Service, name: string): ContainerThunk =>
  (dispatch) => {
    dispatch(
      changeServices((services) =>
        services.map((known) => (known.slug === service.slug ? { ...known, name } : known)),
      ),
    );
    ServiceActions.setName(service, name);
  };

/** @param password the saved one stays where this is missing or blank */
export const setWebServiceAuth = (
  slug: string,
  enabled: boolean,
  username: string,
  password = '',
): ContainerThunk =>
  changeWebService(slug, (service) => ({
    ...service,
    auth: { enabled, username, password: password.trim() ? password : service.auth.password },
  }));

/** @param decided what counts as changed although it may be as it was */
export function changeWebService(
  slug: string,
  edit: (service: WebService) => WebService,
  decided: Partial<ServiceUserData> = {},
): ContainerThunk {
  return (dispatch, getState) => {
    const known = getState().service.services.find((service) => service.slug === slug);
    const live = ServiceStore.getService(slug);
    if (!known || !live) return;
    const changed = edit(known);
    dispatch(
      changeServices((services) => services.map((service) => (service === known ? changed : service))),
    );
    const before = createService(known).userData;
    const userData = {
      ...pickBy(createService(changed).userData, (value, name) => value !== before[name]),
      ...decided,
    };
    if (userData.authUsername !== undefined) ServerActions.changeUser.defer(listKeysWithoutOwnName(live));
    const isInUse = ServiceStore.isEnabled(live);
    // Each in a dispatch of its own that is drawn: all that is connected ends, and begins anew with the settings.
    if (isInUse) ServiceActions.disableService.defer(live);
    ServiceActions.setUserData.defer({ service: live, userData });
    if (isInUse) ServiceActions.enableService.defer(live);
  };
}

let request: Promise<void> | undefined;

/** Asks which version of the web service is the latest. Dispatched as it is, as often as anyone misses the answer. */
export const fetchUpdateVersion: ContainerThunk<Promise<void>> = (dispatch) => {
  request ??= readUpdateVersion()
    .then((version) => {
      dispatch(changeOf('service', (state) => ({ ...state, updateVersion: version.toString() })));
      ServiceActions.kzFileInfoRetrieved(version);
    })
    .catch((reason) => logger.warn('fetch update version', reason))
    .finally(() => {
      request = undefined;
    });
  return request;
};

async function readUpdateVersion(): Promise<KZWEB2.ServiceVersion> {
  const response = await fetch(OemContent.url.update, { signal: AbortSignal.timeout(UPDATE_TIMEOUT) });
  if (!response.ok) throw new Error(`Status ${response.status}`);
  const version = new KZWEB2.ServiceVersion();
  const [text = ''] = /\d+(\.\d+){3}/.exec(await response.text()) ?? [];
  if (!version.populateFromString(text)) throw new Error('The update information names no version.');
  return version;
}
