import { cameraFormats } from '../head/mediaTypes';
import type { Camera } from '../video';

/** What a camera delivers by itself. */
type OwnFrames = Pick<Camera, 'formats' | 'quality' | 'resolution'>;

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

  /**
   * Whether a request for this size and quality is close enough to what the camera itself delivers. Never where
   * that isn't known.
   */
  shouldForward(camera: OwnFrames, width: number, height: number, quality: number): boolean {
    if (!camera.resolution || !this.shouldForwardQuality(camera, quality)) return false;
    const { width: ownWidth, height: ownHeight } = camera.resolution;
    return (ownWidth * this.sizeThreshold) / 100 < width || (ownHeight * this.sizeThreshold) / 100 < height;
  }

  /** The same for a request that names no size. */
  shouldForwardQuality({ formats, quality: ownQuality, resolution }: OwnFrames, quality: number): boolean {
    if (!formats.includes(cameraFormats.jpeg) || !ownQuality || !resolution) return false;
    return (ownQuality * this.qualityThreshold) / 100 < quality;
  }
}
