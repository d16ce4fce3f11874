import { getMetadataFrameAddress } from '../metadata/frameAddress';
import { ResponseStatus } from '../ResponseStatus';
import type { Callback } from '../request/call';
import type { Server } from '../Server';
import { closeSession, notifyUse } from '../server/session';
import { Date2IETF } from '../util/dates';
import type { AudioDevice } from './AudioDevice';
import type { Camera } from './Camera';
import type { MetadataItem } from './MetadataItem';

/** The recorded stretches of one camera or microphone. */
export class MetadataInformation<Input extends Camera | AudioDevice = Camera | AudioDevice> {
  /**
   * @param instance the very record that was asked about
   * @param start, end as date texts of the web service
   */
  constructor(
    readonly instance: Input | null = null,
    readonly metadata: readonly MetadataItem[] = [],
    readonly start = Date2IETF(new Date()),
    readonly end = Date2IETF(new Date()),
  ) {}
}

/** When some inputs of one recorder have recorded, and why: what a timeline shows. */
export class Metadata {
  server: Server | null;

  /**
   * @param start, end what was asked for
   * @param sessionId under which single frames can be had; empty on older web services. Whoever logs out clears it.
   */
  constructor(
    readonly cameras: readonly MetadataInformation<Camera>[] = [],
    readonly audioInputs: readonly MetadataInformation<AudioDevice>[] = [],
    readonly start = new Date(),
    readonly end = new Date(),
    public sessionId = '',
  ) {
    this.server = (audioInputs[0] ?? cameras[0])?.instance?.server ?? null;
  }

  /** The address of a recorded frame, for a preview without a search; the empty text when there is none to be had. */
  getFrameAtTime(camera: Camera, timestamp: Date, width: number, height: number, quality: number): string {
    return getMetadataFrameAddress(this, camera, timestamp, { width, height, quality });
  }

  /** Asks the web service to keep the session open. */
  notifyUse(callback?: Callback): void {
    this.#inSession(notifyUse, callback);
  }

  /** Ends the session. The log-in to the recorder stays. */
  logout(callback?: Callback): void {
    this.#inSession(closeSession, callback);
  }

  #inSession(operation: (session: Server, callback?: Callback) => void, callback?: Callback): void {
    if (this.server && this.sessionId) operation(this.server.withSession(this.sessionId), callback);
    else callback?.(new ResponseStatus(false, 'Metadata instance is not avaialble.')); // callers know it so spelt
  }
}
