import type { Callback } from '../request/call';
import type { Server } from '../Server';
import { closeSession } from '../server/session';
import { Date2IETF } from '../util/dates';
import type { Camera } from './Camera';
import type { ThumbnailSearchInfo } from './ThumbnailSearchInfo';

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
