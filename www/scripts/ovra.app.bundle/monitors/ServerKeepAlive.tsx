import type * as KZWEB2 from '../../api-v2';
import ServerActions from '../actions/ServerActions';
import { Poll } from '../common/Poll';
import { getConnectedServers } from '../libs/aggregators/Server';
import { getServerKey } from '../libs/StoreUtils';
import { UxConstants } from '../libs/UxConstants';
import ServerStore from '../stores/ServerStore';
import { usePolledServers } from './usePolledServers';

/** Checks the session of every connected recorder, and keeps those open that a log-in has opened. Draws nothing. */
export function ServerKeepAlive() {
  const connected = usePolledServers(getConnectedServers);
  const loggedIn = usePolledServers(() => getConnectedServers().filter(ServerStore.getLoginInfo));
  return (
    <>
      {connected.map((server) => poll(server, ServerActions.checkSession.defer))}
      {loggedIn.map((server) => poll(server, ServerActions.performKeepAlive.defer))}
    </>
  );
}

const poll = (server: KZWEB2.Server, action: (server: KZWEB2.Server) => void) => (
  <Poll
    key={getServerKey(server)}
    action={action}
    args={[server]}
    interval={UxConstants.interval.keepAlive}
  />
);
