import type * as KZWEB2 from '../../../api-v2';
import PanelActions from '../../actions/PanelActions';
import { getClientViewData } from '../../libs/aggregators/View';
import { PanelGroupTypes } from '../../libs/PanelGroupTypes';
import { isServerKeyForService } from '../../libs/StoreUtils';
import { type ClientView, filterClientView } from '../../types/ClientView';

/**
 * Makes the function that puts a web service's share of the stored view back on the live page. What the user has
 * arranged there meanwhile stays: the panel store sees to that.
 */
export const createLiveViewRestorer =
  (storedView: ClientView | undefined) =>
  (service: KZWEB2.Service): void => {
    if (!storedView) return;
    const share = filterClientView(storedView, ({ serverKey }) => isServerKeyForService(serverKey, service));
    PanelActions.setClientView({ ...getClientViewData(PanelGroupTypes.live, share), isRestore: true });
  };
