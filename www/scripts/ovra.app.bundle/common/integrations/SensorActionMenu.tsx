import { formatString } from '../../libs/UiUtils';
import type { SensorRequest } from '../../types/SecurityIntegrations';
import { getDeviceSensorKey } from '../../types/StoreUtils';
import { ActionMenuItem } from './ActionButton';
import { ActionMenu } from './ActionMenu';

const SECONDS_IN_A_MINUTE = 60;

type SensorActionMenuProps = Pick<SensorRequest, 'sensor' | 'action'> & {
  /** In seconds. */
  durations: readonly number[];
};

/** Offers an action that ends by itself. */
export function SensorActionMenu({ sensor, action, durations }: SensorActionMenuProps) {
  const title = KZ._('Temporarily Unlock');
  return (
    <ActionMenu sensor={sensor} name={title} title={title} offer={`${action} ${getDeviceSensorKey(sensor)}`}>
      {durations.map((duration) => (
        <ActionMenuItem key={duration} {...{ sensor, action, duration }} text={describe(duration)} />
      ))}
    </ActionMenu>
  );
}

const describe = (duration: number): string =>
  duration > SECONDS_IN_A_MINUTE
    ? formatString(KZ._('{0} Minutes'), [duration / SECONDS_IN_A_MINUTE])
    : formatString(KZ._('{0} Seconds'), [duration]);
