import PanelActions from '../actions/PanelActions';
import { isSame } from '../libs/useStores';
import { fitRoi } from '../libs/video/zoomRoi';
import PanelStore from '../stores/PanelStore';
import { toChosenRoi } from './toChosenRoi';

/** Its width divided by its height. A hidden panel has none. */
const shapeOf = ({ clientWidth, clientHeight }: HTMLElement): number | undefined =>
  clientWidth > 0 && clientHeight > 0 ? clientWidth / clientHeight : undefined;

/**
 * Keeps the enlarged part of a picture in sight where its panel has another shape than the one in which it was chosen, as on
 * the way into focus and back, or after a restart. The returned function ends that.
 */
export function keepZoom(panel: HTMLElement, id: string, slot: number): () => void {
  let shape = shapeOf(panel);
  const fit = () => {
    const before = shape;
    shape = shapeOf(panel) ?? before;
    const shown = PanelStore.getCameraForSlot(id, slot);
    if (!shown?.roi || !shape) return;
    // Where nobody has noted the shapes, the region was right until now.
    const chosenRoi = shown.chosenRoi ?? toChosenRoi(id, slot, shown.roi, before ?? shape);
    const roi = chosenRoi && fitRoi(chosenRoi, shape);
    if (roi && !isSame(roi, shown.roi)) PanelActions.fitPanelRoi({ id, slot, roi, chosenRoi });
  };

  const sizes = new ResizeObserver(fit);
  sizes.observe(panel);
  return () => sizes.disconnect();
}
