import type * as KZWEB2 from '../../api-v2';
import { type CameraSourceType, CameraSourceTypes } from './CameraSourceTypes';
import { getCameraKey } from './StoreUtils';

/** A camera as lists and panels pass it around: a cheap wrapper, so compare keys. */
export class Camera {
  readonly sourceType: CameraSourceType;
  readonly key: string;

  constructor(readonly source?: KZWEB2.Camera) {
    this.sourceType = source ? CameraSourceTypes.nvr : CameraSourceTypes.unknown;
    this.key = source ? getCameraKey(source) : '';
  }
}
