import type * as KZWEB2 from '../../api-v2';
import { DeviceUtils } from '../libs/device/DeviceUtils';
import { useStores } from '../libs/useStores';
import { layoutForArea, portraitLayoutForLayout } from '../libs/video/LayoutUtils';
import { getPageDimensions } from '../stores/container/common';
import { useContainer } from '../stores/container/useContainer';
import PanelStore from '../stores/PanelStore';

type Size = { width: number; height: number };

/**
 * The layout of a panel group for the shape that the page has now: a square page counts as landscape.
 *
 * @param area where it fills only a part of the page
 */
export function useGroupLayout(groupId: string, area?: Size): KZWEB2.Layout {
  const layout = useStores(() => PanelStore.getLayout(groupId));
  const page = useContainer(getPageDimensions);
  const isMeasured = page.width > 0 || page.height > 0;
  const { width, height } = isMeasured ? page : guessPageSize();
  if (area) return layoutForArea(layout, area);
  return width < height ? portraitLayoutForLayout(layout) : layout;
}

/** An iPhone tells the size of its screen as if it were upright. */
const guessPageSize = () =>
  DeviceUtils.getDeviceType() === 'iOS'
    ? { width: window.innerWidth, height: window.innerHeight }
    : window.screen;
