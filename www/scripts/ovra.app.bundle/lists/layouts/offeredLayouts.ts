import type * as KZWEB2 from '../../../api-v2';
import { DeviceTypes } from '../../libs/device/DeviceTypes';
import { DeviceUtils } from '../../libs/device/DeviceUtils';
import { LayoutTypes, PhoneLayouts, TabletLayouts } from '../../libs/video/LayoutTypes';
import { portraitLayoutForLayout } from '../../libs/video/LayoutUtils';
import { isScrollViewName } from '../../libs/video/PanelGroupUtils';

/** The layouts that this device offers, in their forms for a page that is taller than wide, if it is. */
export function getLayouts(isUpright: boolean): readonly KZWEB2.Layout[] {
  const layouts = getDeviceLayouts();
  return isUpright ? layouts.map(portraitLayoutForLayout) : layouts;
}

function getDeviceLayouts(): readonly KZWEB2.Layout[] {
  if (!DeviceUtils.isDevice()) return LayoutTypes;
  if (!DeviceUtils.isPhone()) return TabletLayouts;
  return DeviceUtils.getDeviceType() === DeviceTypes.android ? PhoneLayouts.slice(1) : PhoneLayouts;
}

/** Whether two layouts are the same to the user, whichever way the page is turned. */
export const isSameLayout = (one: KZWEB2.Layout, other: KZWEB2.Layout): boolean =>
  one.length === other.length && isScrollViewName(one.name) === isScrollViewName(other.name);
