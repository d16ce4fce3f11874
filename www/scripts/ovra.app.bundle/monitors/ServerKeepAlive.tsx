import type * as KZWEB2 from '../../api-v2';
import ServerActions from '../actions/ServerActions';
import { getConnectedServers, getServerStatus, getServersWithSession } from '../stores/aggregators/Server';
import ServerStore from '../stores/ServerStore';
import { ConnectionTypes } from '../types/ConnectionTypes';
import { getServerKey } from '../types/StoreUtils';
import { KeepAlivePoll } from './KeepAlivePoll';
import { usePolledServers } from './usePolledServers';

const hasErrors = (server: KZWEB2.Server) => getServerStatus(server) === ConnectionTypes.connectedWithErrors;

/**
 * Checks the session of every recorder that has one, and keeps those open that a log-in has opened. Behind a web
 * service that is cut off only the checks go on, or all of them would begin anew on its return. Draws nothing.
 */
export function ServerKeepAlive() {
  const checked = usePolledServers(getServersWithSession);
  // Whoever has failed to answer is checked at once: with its web service gone, "connected" would be wrong.
  const failing = usePolledServers(() => getServersWithSession().filter(hasErrors));
  const loggedIn = usePolledServers(() => getConnectedServers().filter(ServerStore.getLoginInfo));
  return (
    <>
      {[checked, failing].map((servers) =>
        servers.map((server) => (
          <KeepAlivePoll
            key={getServerKey(server)}
            source={server}
            action={ServerActions.checkSession.defer}
          />
        )),
      )}
      {loggedIn.map((server) => (
        <KeepAlivePoll
          key={getServerKey(server)}
          source={server}
          action={ServerActions.performKeepAlive.defer}
        />
      ))}
    </>
  );
}
