import type * as KZWEB2 from '../../../api-v2';
import { SensorActions } from './SensorActions';

type ZoneActionsProps = { zone: KZWEB2.SecurityIntegrationsDeviceSensor };

/** Bypasses a zone or allows it again, at the end of its row. */
export const ZoneActions = ({ zone }: ZoneActionsProps) => <SensorActions sensor={zone} />;
