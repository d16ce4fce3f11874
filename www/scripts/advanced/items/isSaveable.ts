import { Camera } from '../../api-v2/video/Camera';
import type { Search } from '../../api-v2/video/Search';
import type { PanelItem } from '../core/records';
import { may } from '../state/rights';
import { keyOf } from './keyOf';

/** Whether the user can save the picture that a search has of what a panel shows. Live, its camera may have none by now. */
export const isSaveable = (item: PanelItem | undefined, search: Search | undefined): item is Camera =>
  item instanceof Camera &&
  search?.cameras.some(({ sourceCamera }) => keyOf(sourceCamera) === keyOf(item.sourceCamera)) === true &&
  may('saveRecorded', item.server);
