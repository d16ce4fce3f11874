import type * as KZWEB2 from '../../../api-v2';
import { StateText } from '../../common/integrations/StateText';
import styles from './SensorState.module.css';

type SensorStateProps = { sensor: KZWEB2.SecurityIntegrationsDeviceSensor };

/** The whole state of a sensor, on as many lines as it needs: how old it is stands at its end. */
export const SensorState = ({ sensor }: SensorStateProps) => (
  <span className={styles.state}>
    <StateText item={sensor} />
  </span>
);
