import { useEffect } from 'react';
import ApplicationActions from '../actions/ApplicationActions';
import PanelActions from '../actions/PanelActions';
import { UxConstants } from '../libs/UxConstants';
import { useStores } from '../libs/useStores';
import PanelStore from '../stores/PanelStore';
import { showOnLive } from '../utils/showOnLive';

/**
 * Offers the user what they had arranged on the live page, once they have made something else their arrangement that only passed there.
 * Draws nothing.
 */
export function FormerArrangementMonitor() {
  const former = useStores(PanelStore.getFormerArrangement);
  useEffect(() => {
    if (!former) return;
    ApplicationActions.setSnackbar({
      message: KZ._('Your own arrangement was replaced.'),
      timeout: UxConstants.timeout.slow,
      button: { text: KZ._('Undo'), callback: () => showOnLive(PanelActions.takeBackArrangement) },
    });
  }, [former]);
  return null;
}
