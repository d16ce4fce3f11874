import type * as KZWEB2 from '../../../api-v2';
import SecurityIntegrationsActions from '../../actions/SecurityIntegrationsActions';
import { getSensorActionString } from '../../libs/securityIntegrations/sensorTexts';
import { formatString } from '../../libs/UiUtils';
import { getDeviceSensorKey } from '../../types/StoreUtils';
import { TextButton } from '../buttons/TextButton';
import { useGuardedPress } from '../gestures/useGuardedPress';

type ActionButtonProps = {
  sensor: KZWEB2.SecurityIntegrationsDeviceSensor;
  /** One of `KZWEB2.securityIntegrationsSensorAction`. */
  action: number;
  /** In seconds, 0 for an action without an end; the sensor's own when it isn't given. */
  duration?: number;
};

/** A button that has a sensor do something. */
export function ActionButton({ sensor, action, duration }: ActionButtonProps) {
  const press = useGuardedPress(`${action} ${getDeviceSensorKey(sensor)}`, () =>
    SecurityIntegrationsActions.performSensorAction({ sensor, action, duration }),
  );
  const name = getSensorActionString(sensor.type, action);
  return (
    <TextButton {...press} label={formatString(KZ._('{0}, {1}'), [name, sensor.name])}>
      {name}
    </TextButton>
  );
}
