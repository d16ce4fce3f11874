import * as KZWEB2 from '../../../api-v2';
import { ActionButton } from './ActionButton';
import { SensorActionMenu } from './SensorActionMenu';
import styles from './SensorActions.module.css';
import { useAvailableActions } from './useAvailableActions';

/** In seconds. */
const UNLOCK_ACTION_DURATIONS = [10, 30, 60, 300, 600];

type SensorActionsProps = { sensor: KZWEB2.SecurityIntegrationsDeviceSensor };

/** What can be done with a lock, a reader and the like, at the end of its row. */
export function SensorActions({ sensor }: SensorActionsProps) {
  const actions = useAvailableActions(sensor);
  if (actions.length === 0) return null;
  return (
    <div className={styles.actions}>
      {actions.map((action, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: "Lock" takes the place of "Unlock", and keeps the focus
        <SensorAction key={index} sensor={sensor} action={action} />
      ))}
    </div>
  );
}

type SensorActionProps = SensorActionsProps & {
  /** One of `KZWEB2.securityIntegrationsSensorAction`. */
  action: number;
};

/** A button, and beside it either its menu or as much room, so that the buttons of all rows stand in line. */
const SensorAction = ({ sensor, action }: SensorActionProps) => (
  <div className={styles.action}>
    <ActionButton sensor={sensor} action={action} duration={0} />
    {action === KZWEB2.securityIntegrationsSensorAction.unlock && (
      <SensorActionMenu sensor={sensor} action={action} durations={UNLOCK_ACTION_DURATIONS} />
    )}
  </div>
);
