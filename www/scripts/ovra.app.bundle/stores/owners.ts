import { difference } from 'es-toolkit';
import ApplicationActions from '../actions/ApplicationActions';
import { getListingState } from '../actions/listings';
import ServerActions from '../actions/ServerActions';
import ServiceActions, { type FetchedServers } from '../actions/ServiceActions';
import type { StoreModel } from '../libs/appFlux';
import { getServerKey, getServiceKey, isServerKeyForService, withoutOwners } from '../types/StoreUtils';

type Binder = Pick<StoreModel<object>, 'bindAction'>;

/** Gets the keys of the recorders and web services concerned. */
type OwnersHandler = (ownerKeys: readonly string[]) => void;

/** Tells a store that the user has switched off a recorder, or has deleted a web service. */
export function whenGivenUp(store: Binder, handle: OwnersHandler): void {
  store.bindAction(ServerActions.disableServer, (server) => handle([getServerKey(server)]));
  store.bindAction(ServiceActions.deleteService, (service) => handle([getServiceKey(service)]));
}

/**
 * The same, and when a web service is switched off, or lists a recorder no longer. It is on again at once if only its address or
 * log-in has changed.
 */
export function whenSwitchedOff(store: Binder, handle: OwnersHandler): void {
  whenGivenUp(store, handle);
  store.bindAction(ServerActions.dropServer, (server) => handle([getServerKey(server)]));
  store.bindAction(ServiceActions.disableService, (service) => handle([getServiceKey(service)]));
}

/** The same, and when a recorder is logged out of. */
export function whenLoggedOut(store: Binder, handle: OwnersHandler): void {
  whenSwitchedOff(store, handle);
  store.bindAction(ServerActions.disconnectServer, (server) => handle([getServerKey(server)]));
  store.bindAction(ServerActions.performLogout, ({ server }) => handle([getServerKey(server)]));
}

/**
 * Tells a store that nobody may use any more what was the user's on a recorder, since somebody else is going to log in there or the web
 * service is deleted. While a recorder is only switched off, it waits for the return of that.
 */
export function whenUserLeaves(store: Binder, handle: OwnersHandler): void {
  store.bindAction(ServerActions.changeUser, handle);
  store.bindAction(ServiceActions.deleteService, (service) => handle([getServiceKey(service)]));
}

/** Tells a store that the connection to a recorder or a web service has ended, for good or to be made anew. */
export function whenDisconnected(store: Binder, handle: OwnersHandler): void {
  whenLoggedOut(store, handle);
  store.bindAction(ServiceActions.setUserData, ({ service }) => handle([getServiceKey(service)]));
  store.bindAction(ApplicationActions.resetConnection, ({ enabledServices = [] }) =>
    handle(enabledServices.map(getServiceKey)),
  );
}

/**
 * Has a store forget what it has fetched from a recorder when the connection to it ends.
 *
 * @param fields records whose keys begin with that of a recorder
 */
export function forgetWithOwner<Field extends string, State extends Record<Field, Record<string, unknown>>>(
  store: StoreModel<State>,
  ...fields: readonly Field[]
): void {
  whenDisconnected(store, (ownerKeys) => {
    const kept = fields.map((field) => [field, withoutOwners(store.state[field], ...ownerKeys)]);
    store.setState(Object.fromEntries(kept));
  });
}

/**
 * Takes out what belongs to recorders that their web service lists no longer, as with what is known from an earlier run. A
 * list that is doubted takes nothing away.
 *
 * @param record whose keys are those of recorders
 */
export function withoutUnlisted<Value>(
  record: Readonly<Record<string, Value>>,
  { service, servers }: FetchedServers,
): Readonly<Record<string, Value>> {
  if (getListingState(service, ServiceActions.fetchServers) === 'doubted') return record;
  const listed = servers.map((server) => getServerKey(server));
  const known = Object.keys(record).filter((key) => isServerKeyForService(key, service));
  return withoutOwners(record, ...difference(known, listed));
}
