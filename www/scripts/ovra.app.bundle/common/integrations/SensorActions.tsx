import type * as KZWEB2 from '../../../api-v2';
import { useStores } from '../../libs/useStores';
import { getAvailableActions, INTEGRATION_STORES } from '../../stores/aggregators/SecurityIntegrations';
import { ActionButton } from './ActionButton';

type SensorActionsProps = { sensor: KZWEB2.SecurityIntegrationsDeviceSensor };

/** What can be done with a lock, a reader and the like, at the end of its row. */
export function SensorActions({ sensor }: SensorActionsProps) {
  const actions = useStores(INTEGRATION_STORES, () =>
    getAvailableActions(sensor).map(({ actionType }) => actionType),
  );
  return actions.map((action) => <ActionButton key={action} sensor={sensor} action={action} duration={0} />);
}
