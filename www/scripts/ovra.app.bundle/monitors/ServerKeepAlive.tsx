import { useEffect } from 'react';
import type * as KZWEB2 from '../../api-v2';
import ServerActions from '../actions/ServerActions';
import { followStores } from '../libs/followStores';
import APIFetchStore from '../stores/APIFetchStore';
import ApplicationStore from '../stores/ApplicationStore';
import { getServerStatus, getServersWithSession, isConnected } from '../stores/aggregators/Server';
import ServerStore from '../stores/ServerStore';
import { APIFetchState } from '../types/APIFetchState';
import { ConnectionTypes } from '../types/ConnectionTypes';
import { getServerKey } from '../types/StoreUtils';
import { repeat } from '../utils/repeat';
import { KeepAlivePoll } from './KeepAlivePoll';
import { useOpenServers } from './usePolledServers';

/**
 * Checks the session of every recorder that has one, and keeps those open that a log-in has opened. Behind a web
 * service that is cut off only the checks go on, or all of them would begin anew on its return. Draws nothing.
 */
export function ServerKeepAlive() {
  return useOpenServers(getServersWithSession).map((server) => (
    <KeptSession key={getServerKey(server)} server={server} />
  ));
}

function KeptSession({ server }: { server: KZWEB2.Server }) {
  useEffect(() => lookAfterFailures(server), [server]);
  return <KeepAlivePoll source={server} action={keepSession} />;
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
  const { checkSession, performKeepAlive } = ServerActions;
  checkSession.defer(server);
  const isLoggedIn = ServerStore.getLoginInfo(server) !== undefined && isConnected(server);
  const isWaiting = APIFetchStore.getAPIFetchState(server, performKeepAlive) === APIFetchState.started;
  if (isLoggedIn && !isWaiting) performKeepAlive.defer(server);
}
