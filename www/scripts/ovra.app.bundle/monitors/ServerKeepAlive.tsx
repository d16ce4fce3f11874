import type * as KZWEB2 from '../../api-v2';
import ServerActions from '../actions/ServerActions';
import APIFetchStore from '../stores/APIFetchStore';
import { getConnectedServers, getServerStatus, getServersWithSession } from '../stores/aggregators/Server';
import ServerStore from '../stores/ServerStore';
import { APIFetchState } from '../types/APIFetchState';
import { ConnectionTypes } from '../types/ConnectionTypes';
import { getServerKey } from '../types/StoreUtils';
import { KeepAlivePoll } from './KeepAlivePoll';
import { useOpenServers } from './usePolledServers';

/** Milliseconds between two calls to a recorder that has failed to answer. It may be well again at any time. */
const REPEAT_INTERVAL = 15_000;

const hasErrors = (server: KZWEB2.Server) => getServerStatus(server) === ConnectionTypes.connectedWithErrors;

const isUnkept = (server: KZWEB2.Server) =>
  APIFetchStore.getLastOutcome(server, ServerActions.performKeepAlive) === APIFetchState.error;

/**
 * Checks the session of every recorder that has one, and keeps those open that a log-in has opened. Behind a web
 * service that is cut off only the checks go on, or all of them would begin anew on its return. Draws nothing.
 */
export function ServerKeepAlive() {
  const checked = useOpenServers(getServersWithSession);
  // Whoever has failed to answer is checked at once: with its web service gone, "connected" would be wrong.
  const failing = useOpenServers(() => getServersWithSession().filter(hasErrors));
  const loggedIn = useOpenServers(getLoggedInServers);
  const unkept = useOpenServers(() => getLoggedInServers().filter(isUnkept));
  const { checkSession, performKeepAlive } = ServerActions;
  return [
    drawPolls(checked, checkSession.defer),
    drawPolls(failing, checkSession.defer, REPEAT_INTERVAL),
    drawPolls(loggedIn, performKeepAlive.defer),
    drawPolls(unkept, performKeepAlive.defer, REPEAT_INTERVAL),
  ];
}

const getLoggedInServers = () => getConnectedServers().filter(ServerStore.getLoginInfo);

const drawPolls = (
  servers: readonly KZWEB2.Server[],
  action: (server: KZWEB2.Server) => void,
  interval?: number,
) =>
  servers.map((server) => (
    <KeepAlivePoll key={getServerKey(server)} source={server} action={action} interval={interval} />
  ));
