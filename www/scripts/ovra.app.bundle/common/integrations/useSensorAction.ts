import SecurityIntegrationsActions from '../../actions/SecurityIntegrationsActions';
import { useStores } from '../../libs/useStores';
import SecurityIntegrationsStore from '../../stores/SecurityIntegrationsStore';
import type { SensorRequest } from '../../types/SecurityIntegrations';
import { getDeviceSensorKey } from '../../types/StoreUtils';
import { useGuardedPress } from '../gestures/useGuardedPress';

/** What a control needs that has a sensor do something. It is disabled while the sensor is doing something already. */
export function useSensorAction(request: SensorRequest) {
  const { sensor, action, duration = 'default' } = request;
  const isBusy = useStores(() => SecurityIntegrationsStore.isSensorBusy(sensor));
  const act = () => void SecurityIntegrationsActions.performSensorAction(request);
  return useGuardedPress(`${action} ${duration} ${getDeviceSensorKey(sensor)}`, isBusy ? undefined : act);
}
