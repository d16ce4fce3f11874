import type { ROI } from '@brinmoor/renderer';
import type * as KZWEB2 from '../../api-v2';
import type { ItemId } from '../../api-v2/ItemId';
import type { Camera } from './Camera';

/**
 * The digital-PTZ view that a panel is to show in place of its camera's own picture: what the recorder has made, or has
 * yet to make.
 */
type WantedView = {
  /** One of `digitalPtzTypes`. */
  digitalPtzType?: string;
  /** What part of the camera's picture it shows, or is to show first, in pixels of that picture. */
  digitalPtzRect?: ROI;
  /** The preset at which a dewarped one was left, or is to begin. */
  digitalPtzPreset?: ItemId;
  /** The recorder's view whose stored position it begins with, and the panel there. */
  digitalPtzOrigin?: { view: KZWEB2.View; slot: number };
  /** The recorded search that it is made over; none for live video. */
  digitalPtzSearch?: string | number;
  /** What the panel shows again when the view goes. */
  digitalPtzSource?: Camera;
};

/** A camera in its panel. Without a region of interest the whole picture is shown. */
export type LiveCamera = WantedView & {
  camera: Camera;
  slot: number;
  roi?: ROI;
};

/** One of `digitalPtzTypes`: what the user has chosen for a panel, be it made or not. */
export const getWantedType = ({ camera, digitalPtzType }: LiveCamera): string =>
  digitalPtzType ?? camera.getDigitalPtzType();
