import type { ReactNode } from 'react';
import type * as KZWEB2 from '../../../api-v2';
import { SecurityIntegrationIcon } from '../../common/integrations/SecurityIntegrationIcon';
import { StateText } from '../../common/integrations/StateText';
import { ListItem } from '../../common/list/ListItem';
import textStyles from '../../common/texts.module.css';
import { useStores } from '../../libs/useStores';
import { follow } from '../../stores/aggregators/follow';

type SensorRowProps = {
  sensor: KZWEB2.SecurityIntegrationsDeviceSensor;
  /** How its state is told, unless the state alone will do. */
  state?: ReactNode;
  /** What can be done with it. */
  actions: ReactNode;
  onTap?: () => void;
};

/** A sensor on a page that keeps its state polled. */
export function SensorRow({ sensor, state = <StateText item={sensor} />, actions, onTap }: SensorRowProps) {
  const name = useStores(() => follow(sensor).name.trim());
  return (
    <ListItem
      left={<SecurityIntegrationIcon sensor={sensor} />}
      lines={[
        // A whole name tells what the buttons beside it act on.
        name && <span className={textStyles.threeLines}>{name}</span>,
        state,
      ]}
      actions={actions}
      onTap={onTap}
    />
  );
}
