import * as KZWEB2 from '../../../api-v2';
import { isAlarmed, isAlerted, isUnlocked } from '../../libs/securityIntegrations/sensorStates';
import { useStores } from '../../libs/useStores';
import { follow } from '../../stores/aggregators/follow';
import { getOldStateTime } from '../../stores/aggregators/SecurityIntegrations';
import { Icons } from '../icons/Icons';
import { ListIconPrimary } from '../list/ListIcon';

const types = KZWEB2.securityIntegrationsSensorType;

/** The icon of each type of sensor. */
const ICON_FOR_TYPE: Readonly<Record<number, string>> = {
  [types.relay]: Icons.relay,
  [types.input]: Icons.input,
  [types.lock]: Icons.lock,
  [types.rex]: Icons.rex,
  [types.reader]: Icons.reader,
  [types.door]: Icons.door,
  [types.partition]: Icons.partition,
  [types.zone]: Icons.zone,
};

/** An open lock has an icon of its own: a closed one would belie the colour. Empty for a sensor of an unknown type. */
export const getSensorIcon = (sensor: KZWEB2.SecurityIntegrationsDeviceSensor): string =>
  sensor.type === types.lock && isUnlocked(sensor) ? Icons.unlock : (ICON_FOR_TYPE[sensor.type] ?? '');

type SecurityIntegrationIconProps = { sensor: KZWEB2.SecurityIntegrationsDeviceSensor };

/** What kind of sensor a row is about, in the colour of its state. Of an old state, only an alarm still has one. */
export function SecurityIntegrationIcon({ sensor }: SecurityIntegrationIconProps) {
  const look = useStores(() => ({
    icon: getSensorIcon(follow(sensor)),
    alarmed: isAlarmed(sensor),
    alerted: isAlerted(sensor) && getOldStateTime(sensor) === undefined,
  }));
  return <ListIconPrimary {...look} />;
}
