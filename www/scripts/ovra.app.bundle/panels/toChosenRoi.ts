import type { ROI } from '@brinmoor/renderer';
import FrameStore from '../stores/FrameStore';
import type { ChosenRoi } from '../types/LiveCamera';

/** A region together with the panel and the picture for which it was chosen, once there is a picture. */
export function toChosenRoi(id: string, slot: number, roi: ROI, panelShape: number): ChosenRoi | undefined {
  const picture = FrameStore.getFrameForSlot(id, slot);
  return picture && { ...roi, panelShape, pictureShape: picture.width / picture.height };
}
