import ApplicationActions from '../../../actions/ApplicationActions';
import { chooseStartPage } from '../../../libs/chooseStartPage';
import { credentials } from '../../../libs/device/credentials';
import store from '../../../stores/container';
import { shouldDisplayAddServerAlert } from '../../../stores/container/app';
import { addWebService } from '../../../stores/container/service';
import PermissionsStore from '../../../stores/PermissionsStore';
import { Permissions } from '../../../types/Permissions';
import { CONTAINER_KEY } from '../../../utils/storage/container';
import { type AddServerData, toNewWebService } from './AddServerData';

/** @param expected what a web service will allow that has not logged in yet */
export function leaveForm(expected = new Permissions()): void {
  const permissions = new Permissions(expected.getPermissions());
  permissions.mergePermissions(PermissionsStore.getAppPermissions());
  ApplicationActions.changePage(chooseStartPage(permissions, shouldDisplayAddServerAlert(store.getState())));
}

/** Adds the web service and leaves the page, unless `signal` is aborted first. Both happen at once, or neither. */
export async function addAndLeaveForm(
  data: AddServerData,
  expected: Permissions,
  signal: AbortSignal,
): Promise<void> {
  const options = toNewWebService(data);
  // The password first: the vault takes its time, and the application may end at any moment.
  if (options.password && !signal.aborted) {
    credentials.keep(CONTAINER_KEY, options.password);
    await credentials.settled();
  }
  if (signal.aborted) return;
  store.dispatch(addWebService(options));
  leaveForm(expected);
}
