import type * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import ServerPageActions from '../../actions/ServerPageActions';
import { PageTypes } from '../../libs/PageTypes';

/** Shows the details of a recorder, or of the web service that a placeholder stands for. */
export function openServerDetails(server: KZWEB2.Server): void {
  ServerPageActions.setTargetServer(server);
  ApplicationActions.changePage(PageTypes.serverDetails);
}

export function openLoginEditor(server: KZWEB2.Server): void {
  ServerPageActions.setTargetServer(server);
  ApplicationActions.changePage(PageTypes.serverDetailsLoginEdit);
}
