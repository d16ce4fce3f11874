import type { ROI } from '@brinmoor/renderer';
import type * as KZWEB2 from '../../api-v2';
import { type Camera, recorderCameraOf } from './Camera';

/**
 * The digital-PTZ view that a panel is to show in place of its camera's own picture: what the recorder has made, or has
 * yet to make.
 */
type WantedView = {
  /** Its kind and where it looks. A view that is shown already has the very same record. */
  digitalPtzView?: KZWEB2.DigitalPtzView;
  /** The recorded search that it is made over; none for live video. */
  digitalPtzSearch?: string | number;
  /** What the panel shows again when the view goes. */
  digitalPtzSource?: Camera;
};

/** A region as the user has chosen it, and the shapes for which they did: width divided by height. */
export type ChosenRoi = ROI & { readonly panelShape: number; readonly pictureShape: number };

/** A camera in its panel. Without a region of interest the whole picture is shown. */
export type LiveCamera = WantedView & {
  camera: Camera;
  slot: number;
  roi?: ROI;
  /** From what `roi` was made: a panel of another shape has other bars, and needs another region. */
  chosenRoi?: ChosenRoi;
};

/** What the user has chosen for a panel, be it made or not. */
export const getWantedView = ({ camera, digitalPtzView }: LiveCamera): KZWEB2.DigitalPtzView | undefined =>
  digitalPtzView ?? recorderCameraOf(camera)?.digitalPtzView;
