import type * as KZWEB2 from '../../api-v2';
import { DeviceUtils } from '../libs/device/DeviceUtils';
import { useStores } from '../libs/useStores';
import { portraitLayoutForLayout } from '../libs/video/LayoutUtils';
import { getPageDimensions } from '../stores/container/common';
import { useContainer } from '../stores/container/useContainer';
import PanelStore from '../stores/PanelStore';

/** The layout of a panel group for the shape that the page has now: a square page counts as landscape. */
export function useGroupLayout(groupId: string): KZWEB2.Layout {
  const layout = useStores([PanelStore], () => PanelStore.getLayout(groupId));
  const page = useContainer(getPageDimensions);
  const isMeasured = page.width > 0 || page.height > 0;
  const { width, height } = isMeasured ? page : guessPageSize();
  return width < height ? portraitLayoutForLayout(layout) : layout;
}

/** An iPhone tells the size of its screen as if it were upright. */
const guessPageSize = () =>
  DeviceUtils.getDeviceType() === 'iOS'
    ? { width: window.innerWidth, height: window.innerHeight }
    : window.screen;
