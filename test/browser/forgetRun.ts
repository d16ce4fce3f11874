import ApplicationActions from '../../www/scripts/ovra.app.bundle/actions/ApplicationActions';
import { appFlux } from '../../www/scripts/ovra.app.bundle/libs/appFlux';
import { stateContainer } from '../../www/scripts/ovra.app.bundle/stores/container';
import { resetAllData } from '../../www/scripts/ovra.app.bundle/utils/storage/container';

/** Forgets all that is known, as the end of the application does: also a pause, which a reset of all data outlives. */
export function forgetRun(): void {
  ApplicationActions.resetAllData();
  appFlux.recycle('ApplicationStore');
  stateContainer.dispatch(resetAllData());
}
