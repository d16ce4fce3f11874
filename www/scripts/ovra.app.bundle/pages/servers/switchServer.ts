import type * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import ServerActions from '../../actions/ServerActions';
import { lacksLogin } from '../../stores/aggregators/Server';
import ServerStore from '../../stores/ServerStore';
import { MessageDialogTypes } from '../../types/MessageDialog';
import { MissingServer } from '../../types/MissingServer';
import { askForServers } from '../../utils/askForServers';
import { openLoginEditor } from './openServer';

/** Switches a recorder on or off. One that lacks its log-in gets that first. One that is missing leaves the list by that. */
export function switchServer(server: KZWEB2.Server): void {
  if (server instanceof MissingServer) {
    confirmRemoval(server);
  } else if (lacksLogin(server)) {
    openLoginEditor(server);
  } else if (ServerStore.isEnabled(server)) {
    ServerActions.disableServer(server);
  } else {
    ServerActions.enableServer(server);
    askForServers(server.service); // it may have another name by now
  }
}

/** Should it be listed again, it is switched off, and has its log-in. */
const confirmRemoval = (server: MissingServer) =>
  ApplicationActions.showMessageDialog({
    message: KZ._('Are you sure you want to remove this server?'),
    type: MessageDialogTypes.CUSTOM,
    customCancelButtonText: KZ._("Don't Remove"),
    customOkButtonText: KZ._('Remove'),
    onOK: () => ServerActions.disableServer(server),
  });
