import { cameraFormats } from '../head/mediaTypes';
import type { Camera } from '../video';

/** When a camera's own JPEG frame is taken instead of one that the web service would have to make. */
export class ServiceJpegForwardingSettings {
  /**
   * @param enabled whether forwarding is considered at all; callers ask this first
   * @param sizeThreshold percent of the camera's own width or height that a request must exceed
   * @param qualityThreshold percent of the camera's own quality that a request must exceed
   */
  constructor(
    public enabled = false,
    public sizeThreshold = 100,
    public qualityThreshold = 100,
  ) {}

  /** Whether a request for this size and quality is close enough to what the camera itself delivers. */
  shouldForward(
    { formats, quality: ownQuality, resolution }: Pick<Camera, 'formats' | 'quality' | 'resolution'>,
    width: number,
    height: number,
    quality: number,
  ): boolean {
    if (!formats.includes(cameraFormats.jpeg)) return false;
    const { width: ownWidth, height: ownHeight } = resolution ?? { width: 0, height: 0 };
    const share = this.sizeThreshold / 100;
    const isLarge = ownWidth * share < width || ownHeight * share < height;
    return isLarge && (ownQuality * this.qualityThreshold) / 100 < quality;
  }
}
