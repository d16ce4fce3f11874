import { keepCallingEach } from '@brinmoor/chain/keepCallingEach';
import { useEffect } from 'react';
import type * as KZWEB2 from '../../api-v2';
import ServerActions from '../actions/ServerActions';
import { followStores } from '../libs/followStores';
import { UxConstants } from '../libs/UxConstants';
import { useStores } from '../libs/useStores';
import APIFetchStore from '../stores/APIFetchStore';
import ApplicationStore from '../stores/ApplicationStore';
import { getServerStatus, getServersWithSession, isConnected } from '../stores/aggregators/Server';
import ServerStore from '../stores/ServerStore';
import { APIFetchState } from '../types/APIFetchState';
import { ConnectionTypes } from '../types/ConnectionTypes';
import { getServerKey } from '../types/StoreUtils';
import { isAskable } from '../utils/isAskable';
import { repeat } from '../utils/repeat';
import { useLiveServers } from './usePolledServers';

/**
 * Checks the session of every recorder that has one, and keeps those open that a log-in has opened, each in its turn. Nobody needs
 * that sooner: there is a new log-in after every pause. Draws nothing.
 */
export function ServerKeepAlive() {
  const isPaused = useStores(ApplicationStore.isAppPaused);
  useEffect(
    () => (isPaused ? undefined : keepCallingEach(listKept, keepSession, UxConstants.interval.keepAlive)),
    [isPaused],
  );
  return useLiveServers(listKept).map((server) => (
    <FailureWatch key={getServerKey(server)} server={server} />
  ));
}

/** Behind a web service that is cut off, the checks go on. */
const listKept = () => getServersWithSession().filter(isAskable);

function FailureWatch({ server }: { server: KZWEB2.Server }) {
  useEffect(() => lookAfterFailures(server), [server]);
  return null;
}

/** Whoever has failed to answer anything is checked soon: with its web service gone, "connected" would be wrong. */
function lookAfterFailures(server: KZWEB2.Server): () => void {
  const hasFailed = () =>
    !ApplicationStore.isAppPaused() && getServerStatus(server) === ConnectionTypes.connectedWithErrors;
  const repetition = repeat(
    server,
    () => (hasFailed() ? 'failed' : 'known'),
    () => {
      keepSession(server);
      repetition.follow();
    },
  );
  const unfollow = followStores(() => repetition.follow());
  return () => {
    unfollow();
    repetition.stop();
  };
}

function keepSession(server: KZWEB2.Server): void {
  // It may have gone since its turn was planned, or be getting a new log-in.
  if (APIFetchStore.isRefreshing(getServerKey(server)) || !listKept().includes(server)) return;
  const { checkSession, performKeepAlive } = ServerActions;
  checkSession.defer(server);
  const isKept = ServerStore.getLoginInfo(server) !== undefined && isConnected(server);
  const isWaiting = APIFetchStore.getAPIFetchState(server, performKeepAlive) === APIFetchState.started;
  if (isKept && !isWaiting) performKeepAlive.defer(server);
}
