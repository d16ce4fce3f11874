import ServerActions from '../actions/ServerActions';
import { getConnectedServers, getServersWithSession } from '../stores/aggregators/Server';
import ServerStore from '../stores/ServerStore';
import { getServerKey } from '../types/StoreUtils';
import { KeepAlivePoll } from './KeepAlivePoll';
import { usePolledServers } from './usePolledServers';

/**
 * Checks the session of every recorder that has one, and keeps those open that a log-in has opened. Behind a web
 * service that is cut off only the checks go on: nothing else would notice that it is back. Draws nothing.
 */
export function ServerKeepAlive() {
  const checked = usePolledServers(getServersWithSession);
  const loggedIn = usePolledServers(() => getConnectedServers().filter(ServerStore.getLoginInfo));
  return (
    <>
      {checked.map((server) => (
        <KeepAlivePoll key={getServerKey(server)} source={server} action={ServerActions.checkSession.defer} />
      ))}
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
