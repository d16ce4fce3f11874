import type { ROI } from '@brinmoor/renderer';
import type { Camera } from './Camera';

/** A camera in its panel. Without a region of interest the whole picture is shown. */
export type LiveCamera = {
  camera: Camera;
  slot: number;
  roi?: ROI;
  /** The kind of digital-PTZ stream that a view wants in this panel, and what that stream is to show. */
  digitalPtzType?: string;
  digitalPtzRect?: ROI;
};
