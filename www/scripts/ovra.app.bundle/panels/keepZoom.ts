import type { ROI } from '@brinmoor/renderer';
import PanelActions from '../actions/PanelActions';
import { isSame } from '../libs/useStores';
import { type ChosenRoi, fitRoi, type Size } from '../libs/video/zoomRoi';
import FrameStore from '../stores/FrameStore';
import PanelStore from '../stores/PanelStore';

/** From what was chosen, each region in use was made. It outlives its panel, which may come back in another shape. */
const origins = new WeakMap<ROI, ChosenRoi>();

/**
 * Keeps the enlarged part of a picture in sight while its panel changes its shape, as on its way into focus and back. The
 * returned function ends that.
 */
export function keepZoom(panel: HTMLElement, id: string, slot: number): () => void {
  /** The last one that it had: a hidden panel has none. */
  let size: Size | undefined;
  const measure = () => {
    const { clientWidth: width, clientHeight: height } = panel;
    if (width > 0 && height > 0) size = { width, height };
  };
  const findOrigin = () => {
    const roi = PanelStore.getRoiForSlot(id, slot);
    const frame = FrameStore.getFrameForSlot(id, slot);
    if (roi && frame && size && !origins.has(roi)) {
      origins.set(roi, { roi, panel: size, picture: { width: frame.width, height: frame.height } });
    }
    return roi && origins.get(roi);
  };
  const fit = () => {
    const origin = findOrigin(); // as long as the former size is known
    measure();
    if (!origin || !size) return;
    const roi = fitRoi(origin, size);
    if (isSame(roi, PanelStore.getRoiForSlot(id, slot))) return;
    origins.set(roi, origin);
    PanelActions.fitPanelRoi({ id, slot, roi });
  };

  measure();
  const stopListening = PanelStore.listen(findOrigin);
  const sizes = new ResizeObserver(fit);
  sizes.observe(panel);
  return () => {
    stopListening();
    sizes.disconnect();
  };
}
