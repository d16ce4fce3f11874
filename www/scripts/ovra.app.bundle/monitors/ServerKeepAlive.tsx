import ServerActions from '../actions/ServerActions';
import { getConnectedServers } from '../stores/aggregators/Server';
import ServerStore from '../stores/ServerStore';
import { getServerKey } from '../types/StoreUtils';
import { KeepAlivePoll } from './KeepAlivePoll';
import { usePolledServers } from './usePolledServers';

/** Checks the session of every connected recorder, and keeps those open that a log-in has opened. Draws nothing. */
export function ServerKeepAlive() {
  const connected = usePolledServers(getConnectedServers);
  const loggedIn = usePolledServers(() => getConnectedServers().filter(ServerStore.getLoginInfo));
  return (
    <>
      {connected.map((server) => (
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
