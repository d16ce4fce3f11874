import { type Frame, ROI_SCALING_MAX, transformOf } from '@brinmoor/renderer';
import { useCallback, useState } from 'react';
import FrameStore from '../stores/FrameStore';
import PanelStore from '../stores/PanelStore';
import styles from './StillFrame.module.css';

type StillFrameProps = {
  groupId: string;
  slot: number;
  /** The longer side that the copy has at most, in pixels. */
  maxSize: number;
};

/**
 * A copy of what a panel shows at the moment in which this is first drawn, zoom included. It fits into its box as the
 * video does. A second player in its place would open a second stream.
 */
export function StillFrame({ groupId, slot, maxSize }: StillFrameProps) {
  const [{ frame, roi }] = useState(() => ({
    frame: FrameStore.getFrameForSlot(groupId, slot),
    roi: PanelStore.getRoiForSlot(groupId, slot),
  }));
  const zoom = roi ? ROI_SCALING_MAX / roi.width : 1;
  const draw = useCallback(
    (canvas: HTMLCanvasElement | null) => {
      if (canvas && frame) copyFrame(frame, canvas, maxSize * zoom * window.devicePixelRatio);
    },
    [frame, maxSize, zoom],
  );
  return (
    <div className={styles.box}>
      {frame && <canvas ref={draw} style={{ transform: roi && transformOf(roi) }} />}
    </div>
  );
}

/** More pixels than the camera has sent would not be seen. */
function copyFrame(frame: Frame, canvas: HTMLCanvasElement, maxPixels: number): void {
  const scale = Math.min(1, maxPixels / Math.max(frame.width, frame.height, 1));
  canvas.width = Math.round(frame.width * scale);
  canvas.height = Math.round(frame.height * scale);
  const context = canvas.getContext('2d', { alpha: false });
  if (context && canvas.width > 0 && canvas.height > 0) frame.drawOn(context);
}
