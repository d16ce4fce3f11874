import type * as KZWEB2 from '../../../api-v2';
import PanelActions from '../../actions/PanelActions';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { getClientViewData } from '../../stores/aggregators/View';
import { type ClientView, filterClientView } from '../../types/ClientView';
import { isServerKeyForService } from '../../types/StoreUtils';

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
