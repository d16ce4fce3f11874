import * as KZWEB2 from '../../../api-v2';
import { isAlarmed, isAlerted } from '../../libs/securityIntegrations/sensorStates';
import { useStores } from '../../libs/useStores';
import { getOldStateTime, INTEGRATION_STORES } from '../../stores/aggregators/SecurityIntegrations';
import { Icons } from '../icons/Icons';
import { ListIconPrimary } from '../list/ListIcon';

const types = KZWEB2.securityIntegrationsSensorType;

/** The icon of each type of sensor; an unknown type has none. */
export const ICON_FOR_TYPE: Readonly<Record<number, string>> = {
  [types.relay]: Icons.relay,
  [types.input]: Icons.input,
  [types.lock]: Icons.lock,
  [types.rex]: Icons.rex,
  [types.reader]: Icons.reader,
  [types.door]: Icons.door,
  [types.partition]: Icons.partition,
  [types.zone]: Icons.zone,
};

type SecurityIntegrationIconProps = { sensor: KZWEB2.SecurityIntegrationsDeviceSensor };

/** What kind of sensor a row is about, in the colour of its state. Of an old state, only an alarm still has one. */
export function SecurityIntegrationIcon({ sensor }: SecurityIntegrationIconProps) {
  const state = useStores(INTEGRATION_STORES, () => ({
    alarmed: isAlarmed(sensor),
    alerted: isAlerted(sensor) && getOldStateTime(sensor) === undefined,
  }));
  return <ListIconPrimary {...state} icon={ICON_FOR_TYPE[sensor.type] ?? ''} />;
}
