import type * as KZWEB2 from '../../../api-v2';
import { getDeviceSensorKey } from '../../types/StoreUtils';
import { ActionButton, ActionMenuItem } from './ActionButton';
import { ActionMenu } from './ActionMenu';
import styles from './SensorActions.module.css';
import { useAvailableActions } from './useAvailableActions';

type PartitionActionsProps = { partition: KZWEB2.SecurityIntegrationsDeviceSensor };

/** Arms a partition in one of its modes, or disarms it, at the end of its row. */
export function PartitionActions({ partition }: PartitionActionsProps) {
  const actions = useAvailableActions(partition);
  const [first] = actions;
  if (first === undefined) return null;
  return (
    <div className={styles.action}>
      <ActionButton sensor={partition} action={first} />
      <ActionMenu
        sensor={partition}
        name={KZ._('Actions')}
        offer={`${actions.join(' ')} ${getDeviceSensorKey(partition)}`}
      >
        {actions.map((action) => (
          <ActionMenuItem key={action} sensor={partition} action={action} />
        ))}
      </ActionMenu>
    </div>
  );
}
