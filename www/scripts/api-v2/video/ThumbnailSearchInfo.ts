import { jpegFields } from '../camera/formats';
import { urls } from '../head/urls';
import { withFields } from '../request/mediaAddress';
import type { Camera } from './Camera';

/** One still picture that a thumbnail search has found. */
export class ThumbnailSearchInfo {
  /**
   * @param frameTimestamp seconds since 1970
   * @param frameIndex its place in the search, from 0
   */
  constructor(
    readonly sessionId = '',
    readonly camera: Camera | null = null,
    readonly frameTimestamp = Math.floor(Date.now() / 1000),
    readonly frameIndex = -1,
  ) {}

  /** The address of the picture, good as long as the search is; the empty text when the camera offers none. */
  getThumbnailImageUrl(width: number, height: number, quality: number): string {
    const { sessionId, camera, frameIndex } = this;
    if (!camera?.supportsGetFrame()) return '';
    const fields = { s: sessionId, frame: frameIndex, ...jpegFields(camera, { width, height, quality }) };
    return withFields(camera.server.service.url() + urls.thumbnail, fields, ';');
  }
}
