/*
 * Keeps lists up to date while something on the screen shows them. Both exported functions give
 * show a function that works out what is to be renewed, without recorders or services that can't
 * be asked or are being refreshed, and without lists whose state isn't 'known'. The caller has to
 * call the returned function once the lists have left the screen, or the renewal goes on.
 */
import { renewWhileShown, type ShownList } from '@brinmoor/chain/renewWhileShown';
import type * as KZWEB2 from '../../api-v2';
import { getListing } from '../actions/listings';
import ServiceActions from '../actions/ServiceActions';
import { runLater } from '../libs/flux/runLater';
import APIFetchStore from '../stores/APIFetchStore';
import { getCallState, getListState } from '../stores/aggregators/lists';
import type { ListCall } from '../stores/aggregators/lookUp';
import { getConnectedServers } from '../stores/aggregators/Server';
import { getConnectedServices } from '../stores/aggregators/Service';
import { getServerKey, getServiceKey } from '../types/StoreUtils';
import { isAskable } from './isAskable';
import { renewList } from './renewList';
import { lacksExternalLogin } from './steps/externalLogin';

/**
 * Tells that lists of recorders are on the screen, until the returned function is called: they are renewed meanwhile.
 *
 * @param getServers whose lists these are
 */
export const showLists = (
  calls: readonly ListCall[],
  getServers: () => readonly KZWEB2.Server[] = getConnectedServers,
): (() => void) =>
  show(() =>
    getServers()
      .filter((server) => isAskable(server) && !isRefreshing(getServerKey(server)))
      .flatMap((server) =>
        calls
          .filter((call) => getListState(server, call) === 'known')
          .map((call) => ({
            listing: getListing(server, call),
            // The promise stays pending until renewList reports its answer.
            renew: () => new Promise<boolean>((onAnswer) => renewList(server, call, onAnswer)),
          })),
      ),
  );

/** The same for the recorders themselves, whose names and things are on all pages. */
export const showServers = (): (() => void) =>
  show(() =>
    getConnectedServices()
      .filter((service) => !lacksExternalLogin(service) && !isRefreshing(getServiceKey(service)))
      .filter((service) => getCallState(service, fetchServers) === 'known')
      .map((service) => ({
        listing: getListing(service, fetchServers),
        renew: () =>
          new Promise<boolean>((onAnswer) => lookForServers(service, ({ success }) => onAnswer(success))),
      })),
  );

/**
 * These stand below the functions that use them, which works as long as nobody calls those before
 * this module has been evaluated.
 */
const { fetchServers, lookForServers } = ServiceActions;
const { isRefreshing } = APIFetchStore;

function show(getLists: () => readonly ShownList[]): () => void {
  const end = new AbortController();
  const { signal } = end;
  runLater(() => {
    // The caller may have ended it before this postponed start. Renewal would then begin with
    // nothing to stop it, since a listener added after the abort is never called.
    if (signal.aborted) return;
    const stop = renewWhileShown(getLists);
    signal.addEventListener('abort', stop);
  });
  // Calling it again does nothing, as a signal aborts only once.
  return () => end.abort();
}
