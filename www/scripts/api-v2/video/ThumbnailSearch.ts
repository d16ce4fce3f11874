import { jpegFields } from '../camera/formats';
import { urls } from '../head/urls';
import type { Callback } from '../request/call';
import { withFields } from '../request/mediaAddress';
import type { Server } from '../Server';
import { closeSession } from '../server/session';
import { Date2IETF } from '../util/dates';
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

/** Still pictures of a camera, spread over a stretch of its recordings. They have a session of their own. */
export class ThumbnailSearch {
  /** @param start, end as date texts of the web service */
  constructor(
    readonly sessionId = '',
    readonly camera: Camera | null = null,
    readonly start = Date2IETF(new Date()),
    readonly end = Date2IETF(new Date()),
    readonly framesInfo: readonly ThumbnailSearchInfo[] = [],
  ) {}

  /** Asks the web service to keep the search open. */
  notifyUse(callback?: Callback): void {
    this.#server().notifyUse(callback);
  }

  /** Ends the search. The log-in to the recorder stays. */
  logout(callback?: Callback): void {
    closeSession(this.#server(), callback);
  }

  #server(): Server {
    if (!this.camera) throw new Error('Camera required');
    return this.camera.server.withSession(this.sessionId);
  }
}
