import type * as KZWEB2 from '../../../api-v2';
import { ActionButton } from './ActionButton';
import styles from './SensorActions.module.css';
import { useAvailableActions } from './useAvailableActions';

type ZoneActionsProps = { zone: KZWEB2.SecurityIntegrationsDeviceSensor };

/** Bypasses a zone or allows it again, at the end of its row. */
export const ZoneActions = ({ zone }: ZoneActionsProps) => (
  <div className={styles.actions}>
    {useAvailableActions(zone).map((action, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: "Allow Zone" takes the place of "Bypass Zone", and keeps the focus
      <ActionButton key={index} sensor={zone} action={action} duration={0} />
    ))}
  </div>
);
