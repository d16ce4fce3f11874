import { useStores } from '../libs/useStores';
import { getAlertsSettings } from '../stores/container/settings';
import { useContainer } from '../stores/container/useContainer';
import SystemAlertsStore from '../stores/SystemAlertsStore';

/** How many system alerts wait, of the kinds that the user wants to hear of. */
export function useAlertCount(): number {
  const { outOfDateWebService, whatsNew } = useContainer(getAlertsSettings);
  return useStores(() => SystemAlertsStore.getNumberOfAlerts(outOfDateWebService, whatsNew));
}
