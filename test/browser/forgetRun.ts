import ApplicationActions from '../../www/scripts/ovra.app.bundle/actions/ApplicationActions';
import PushNotificationsActions from '../../www/scripts/ovra.app.bundle/actions/PushNotificationsActions';
import { appFlux } from '../../www/scripts/ovra.app.bundle/libs/appFlux';
import { stateContainer } from '../../www/scripts/ovra.app.bundle/stores/container';
import { resetAllData } from '../../www/scripts/ovra.app.bundle/utils/storage/container';

/**
 * Forgets all that is known, as the end of the application does: also what outlives a reset of all data, such as a pause, and
 * what web services have yet to be told.
 */
export function forgetRun(): void {
  ApplicationActions.resetAllData();
  appFlux.recycle('ApplicationStore');
  PushNotificationsActions.loadStorageData({});
  stateContainer.dispatch(resetAllData());
}
