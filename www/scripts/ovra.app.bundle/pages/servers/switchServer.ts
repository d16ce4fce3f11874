import type * as KZWEB2 from '../../../api-v2';
import ServerActions from '../../actions/ServerActions';
import { lacksLogin } from '../../stores/aggregators/Server';
import ServerStore from '../../stores/ServerStore';
import { askForServers } from '../../utils/askForServers';
import { openLoginEditor } from './openServer';

/** Switches a recorder on or off. One that lacks its log-in gets that first. */
export function switchServer(server: KZWEB2.Server): void {
  if (lacksLogin(server)) {
    openLoginEditor(server);
  } else if (ServerStore.isEnabled(server)) {
    ServerActions.disableServer(server);
  } else {
    ServerActions.enableServer(server);
    askForServers(server.service); // it may have another name by now
  }
}
