import type * as KZWEB2 from '../../api-v2';
import { appFlux } from '../libs/appFlux';

class ServerPageActionSet {
  /** Chooses the recorder, or the `ServicePlaceholder`, that the details and the log-in editor show. */
  setTargetServer(server: KZWEB2.Server) {
    return server;
  }
}

const ServerPageActions = appFlux.createActions(ServerPageActionSet, 'ServerPageActions');
export default ServerPageActions;
