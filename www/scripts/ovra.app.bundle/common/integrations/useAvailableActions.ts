import type * as KZWEB2 from '../../../api-v2';
import { useStores } from '../../libs/useStores';
import { getAvailableActions } from '../../stores/aggregators/SecurityIntegrations';

/** What the user may have a sensor do now: members of `KZWEB2.securityIntegrationsSensorAction`. */
export const useAvailableActions = (sensor: KZWEB2.SecurityIntegrationsDeviceSensor): readonly number[] =>
  useStores(() => getAvailableActions(sensor).map(({ actionType }) => actionType));
