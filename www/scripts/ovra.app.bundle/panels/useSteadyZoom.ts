import type { ROI } from '@brinmoor/renderer';
import { useCallback, useEffectEvent, useRef } from 'react';
import PanelActions from '../actions/PanelActions';
import { isSame } from '../libs/useStores';
import { isRoiActive } from '../libs/video/PanelGroupUtils';
import { type ChosenRoi, fitRoi, type Size } from '../libs/video/zoomRoi';
import FrameStore from '../stores/FrameStore';
import PanelStore from '../stores/PanelStore';

/** From what was chosen, each region in use was made. It outlives its panel, which may come back in another shape. */
const origins = new WeakMap<ROI, ChosenRoi>();

/**
 * Keeps a zoomed picture where it is while its panel changes its shape, as on its way into focus and back. Gives the
 * panel's `ref`, and what is to be called with each region that the user chooses there.
 */
export function useSteadyZoom(id: string, slot: number) {
  const size = useRef<Size>(undefined);
  const findOrigin = (roi: ROI): ChosenRoi | undefined => {
    const frame = FrameStore.getFrameForSlot(id, slot);
    const known = origins.get(roi);
    if (known || !frame || !size.current) return known;
    return { roi, panel: size.current, picture: { width: frame.width, height: frame.height } };
  };
  const choose = (roi: ROI) => {
    const origin = findOrigin(roi);
    if (origin) origins.set(roi, origin);
    PanelActions.setPanelRoi({ id, slot, roi });
  };

  const follow = useEffectEvent((panel: Size) => {
    const roi = PanelStore.getRoiForSlot(id, slot);
    const origin = roi && isRoiActive(roi) ? findOrigin(roi) : undefined;
    size.current = panel;
    if (!origin) return;
    const fitted = fitRoi(origin, panel);
    if (isSame(fitted, roi)) return;
    origins.set(fitted, origin);
    PanelActions.fitPanelRoi({ id, slot, roi: fitted });
  });
  const ref = useCallback((element: HTMLElement | null) => {
    if (!element) return;
    const sizes = new ResizeObserver(() => {
      const { clientWidth: width, clientHeight: height } = element;
      if (width > 0 && height > 0) follow({ width, height });
    });
    sizes.observe(element);
    return () => sizes.disconnect();
  }, []);
  return { ref, choose };
}
