import { renewWhileShown, type ShownList } from '@brinmoor/chain';
import { takeTurn } from '@brinmoor/renderer';
import type * as KZWEB2 from '../../api-v2';
import { getListing, type Renewal } from '../actions/listings';
import ServerActions from '../actions/ServerActions';
import ServiceActions from '../actions/ServiceActions';
import { runLater } from '../libs/flux/runLater';
import APIFetchStore, { type CallReference } from '../stores/APIFetchStore';
import { getCallState, getListState } from '../stores/aggregators/lists';
import { getConnectedServers } from '../stores/aggregators/Server';
import { getConnectedServices } from '../stores/aggregators/Service';
import { getServerKey, getServiceKey } from '../types/StoreUtils';
import { isAskable } from './isAskable';
import { lacksExternalLogin } from './steps/externalLogin';

/** The action that asks a recorder for a list. */
export type ListCall = CallReference & ((server: KZWEB2.Server, renewal?: Renewal) => void);

/**
 * Tells that lists of recorders are on the screen, until the returned function is called: they are renewed meanwhile.
 *
 * @param getServers whose lists these are
 */
export const showLists = (
  calls: readonly ListCall[],
  getServers: () => readonly KZWEB2.Server[] = getConnectedServers,
): (() => void) =>
  show((signal) =>
    getServers()
      .filter((server) => isAskable(server) && !isRefreshing(getServerKey(server)))
      .flatMap((server) =>
        calls
          .filter((call) => getListState(server, call) === 'known')
          .map((call) => ({
            listing: getListing(server, call),
            renew: () => inTurn(server.service, signal, (endTurn) => renewList(server, call, endTurn)),
          })),
      ),
  );

/** Some recorders list nothing to a session that has ended. */
function renewList(server: KZWEB2.Server, call: ListCall, endTurn: () => void): void {
  call(server, () => {
    endTurn();
    runLater(() => {
      if (getListing(server, call).state === 'doubted') ServerActions.checkSession(server);
    });
  });
}

/** The same for the recorders themselves, whose names and things are on all pages. */
export const showServers = (): (() => void) =>
  show((signal) =>
    getConnectedServices()
      .filter((service) => !lacksExternalLogin(service) && !isRefreshing(getServiceKey(service)))
      .filter((service) => getCallState(service, fetchServers) === 'known')
      .map((service) => ({
        listing: getListing(service, fetchServers),
        renew: () => inTurn(service, signal, (endTurn) => lookForServers(service, endTurn)),
      })),
  );

const { fetchServers, lookForServers } = ServiceActions;
const { isRefreshing } = APIFetchStore;

function show(getLists: (signal: AbortSignal) => readonly ShownList[]): () => void {
  const end = new AbortController();
  const { signal } = end;
  runLater(() => {
    if (signal.aborted) return;
    const stop = renewWhileShown(() => getLists(signal));
    signal.addEventListener('abort', stop);
  });
  return () => end.abort();
}

/** The lists of many recorders come one after the other, and hold up no command. */
function inTurn(service: KZWEB2.Service, signal: AbortSignal, ask: (endTurn: () => void) => void): void {
  takeTurn(service.url(), signal).then(ask, () => {}); // nobody looks at it any more
}
