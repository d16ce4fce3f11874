import { renewWhileShown, type ShownList } from '@brinmoor/chain/renewWhileShown';
import type * as KZWEB2 from '../../api-v2';
import { isRefusal } from '../../api-v2/request/answers';
import { getListing } from '../actions/listings';
import ServerActions from '../actions/ServerActions';
import ServiceActions from '../actions/ServiceActions';
import { runLater } from '../libs/flux/runLater';
import APIFetchStore from '../stores/APIFetchStore';
import { getCallState, getListState } from '../stores/aggregators/lists';
import type { ListCall } from '../stores/aggregators/lookUp';
import { getConnectedServers } from '../stores/aggregators/Server';
import { getConnectedServices } from '../stores/aggregators/Service';
import { getServerKey, getServiceKey } from '../types/StoreUtils';
import { isAskable } from './isAskable';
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
            renew: () => new Promise<void>((onAnswer) => renewList(server, call, onAnswer)),
          })),
      ),
  );

/**
 * Rights come with a log-in: one under which a list is refused that was there before is replaced. Some recorders list nothing to a
 * session that has ended.
 */
export function renewList(server: KZWEB2.Server, call: ListCall, onAnswer: () => void): void {
  const end = getListing(server, call).beginRenewal(); // whoever shows it needn't ask as well
  call(server, (status) => {
    const judge = () => {
      end();
      onAnswer();
      if (isRefusal(status)) ServerActions.checkSessionError(server, false);
      else if (getListing(server, call).state === 'doubted') ServerActions.checkSession(server);
    };
    runLater(() => runLater(judge)); // the list takes the answer in between
  });
}

/** The same for the recorders themselves, whose names and things are on all pages. */
export const showServers = (): (() => void) =>
  show(() =>
    getConnectedServices()
      .filter((service) => !lacksExternalLogin(service) && !isRefreshing(getServiceKey(service)))
      .filter((service) => getCallState(service, fetchServers) === 'known')
      .map((service) => ({
        listing: getListing(service, fetchServers),
        renew: () => new Promise<void>((onAnswer) => lookForServers(service, () => onAnswer())),
      })),
  );

const { fetchServers, lookForServers } = ServiceActions;
const { isRefreshing } = APIFetchStore;

function show(getLists: () => readonly ShownList[]): () => void {
  const end = new AbortController();
  const { signal } = end;
  runLater(() => {
    if (signal.aborted) return;
    const stop = renewWhileShown(getLists);
    signal.addEventListener('abort', stop);
  });
  return () => end.abort();
}
