import type * as KZWEB2 from '../../../api-v2';
import { SensorActions } from './SensorActions';

type PartitionActionsProps = { partition: KZWEB2.SecurityIntegrationsDeviceSensor };

/** Arms a partition in one of its modes, or disarms it, at the end of its row. */
export const PartitionActions = ({ partition }: PartitionActionsProps) => (
  <SensorActions sensor={partition} />
);
