import type * as KZWEB2 from '../../api-v2';
import SecurityIntegrationsActions from '../actions/SecurityIntegrationsActions';
import { hasSensorStateUpdated } from '../libs/securityIntegrations/SecurityIntegrationsUtils';
import ApplicationStore from '../stores/ApplicationStore';
import SecurityIntegrationsStore from '../stores/SecurityIntegrationsStore';
import { getDeviceSensorKey } from '../types/StoreUtils';
import { isSensorListDue } from './sensorLists';

/** Milliseconds between two looks: a little more than must lie between two requests for the same list. */
const INTERVAL = 1050;

/** Milliseconds after which a sensor that doesn't show what was asked of it is left to the polls. */
const PATIENCE = 10_000;

/**
 * Asks how a sensor stands after an action: at once, and every second until it shows what was asked of it.
 *
 * @param action nothing when it was refused, since there is nothing to wait for
 */
export function watchSensor(sensor: KZWEB2.SecurityIntegrationsDeviceSensor, action?: number): void {
  const key = getDeviceSensorKey(sensor);
  if (!SecurityIntegrationsStore.getSensorByKey(key)) return; // its recorder was switched off before the answer came
  SecurityIntegrationsActions.fetchSensors.defer(sensor.device, true);
  if (action === undefined) return;

  const end = performance.now() + PATIENCE;
  const timer = window.setInterval(() => {
    const shown = SecurityIntegrationsStore.getSensorByKey(key);
    const isOver = !shown || hasSensorStateUpdated(shown, action) || performance.now() > end;
    if (isOver || ApplicationStore.isAppPaused()) clearInterval(timer);
    else if (isSensorListDue(shown.device)) SecurityIntegrationsActions.fetchSensors(shown.device, true);
  }, INTERVAL);
}
