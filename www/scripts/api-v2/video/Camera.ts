import { cameraFormats, ptzTypes } from '../head/mediaTypes';
import type { ItemId } from '../ItemId';
import type { Server } from '../Server';
import { CameraConfig } from './CameraConfig';
import { getFrameAddress } from './frameAddress';

/** Width and height of a picture in pixels. */
export class CameraResolution {
  constructor(
    readonly width = 0,
    readonly height = 0,
  ) {}
}

/** The short form of a camera's on-screen text, as the camera list gives it. */
export type CameraOsd = {
  position?: string;
  name?: boolean;
  time?: boolean;
  date?: boolean;
  timezone?: boolean;
};

const frameFormats: readonly string[] = [cameraFormats.jpeg, cameraFormats.transcodedJpeg];
const videoFormats: readonly string[] = [
  cameraFormats.mpeg1,
  cameraFormats.mpeg2,
  cameraFormats.h263,
  cameraFormats.mpeg4,
  cameraFormats.h264,
];

/** One camera stream of a recorder, or a digital-PTZ view of one. */
export class Camera {
  /** The camera itself; for a digital-PTZ view, the camera it was made from. */
  sourceCamera: Camera = this;
  /** The kind of a digital-PTZ view; null for a camera of the recorder's list. */
  digitalPtzType: string | null = null;
  readonly config = new CameraConfig(this);
  /** The primary stream of the same device; a primary stream names itself. */
  parentId: ItemId;
  #supportsGetFrame: boolean | undefined;
  #supportsGetVideo: boolean | undefined;

  /**
   * @param quality the camera's own image quality, 1 to 10; 0 when the recorder doesn't say
   * @param frameRate frames per second; -1 when the recorder doesn't say
   * @param isRVWConfigured whether a password protects the viewing of this camera
   * @param isRVWOverride whether that protection is lifted
   */
  constructor(
    public server: Server,
    public id: ItemId,
    readonly ctx = 0,
    public name = '',
    public ptz = false,
    public disabled = false,
    public video = false,
    public osd: CameraOsd = {},
    public ptzType: string = ptzTypes.none,
    public digitalPtzTypes: readonly string[] = [],
    public formats: readonly string[] = [],
    public resolution: CameraResolution | null = null,
    public quality = 0,
    public frameRate = -1,
    parentId: ItemId | null = null,
    public rotation = 0,
    public streamFormats: readonly string[] = [],
    public isSearchOnly = false,
    public isRVWConfigured = false,
    public isRVWOverride = false,
  ) {
    this.parentId = parentId ?? id;
  }

  /** Whether single frames can be had. */
  supportsGetFrame(): boolean {
    this.#supportsGetFrame ??= this.formats.some((format) => frameFormats.includes(format));
    return this.#supportsGetFrame;
  }

  /** Whether a coded video stream can be had. */
  supportsGetVideo(): boolean {
    this.#supportsGetVideo ??= this.formats.some((format) => videoFormats.includes(format));
    return this.#supportsGetVideo;
  }

  /** The address of one frame, live or of a recorded search; the empty text when there is none to be had. */
  getFrame(width: number, height: number, quality: number, searchId?: ItemId, streamId?: string): string {
    return getFrameAddress(this, { width, height, quality, searchId, streamId });
  }

  /** A camera of its own for a further view of the same picture; frame rate, parent and rotation start anew. */
  cloneCamera(): Camera {
    const clone = new Camera(
      this.server,
      this.id,
      this.ctx,
      this.name,
      this.ptz,
      this.disabled,
      this.video,
      this.osd,
      this.ptzType,
      [...this.digitalPtzTypes],
      [...this.formats],
      this.resolution && new CameraResolution(this.resolution.width, this.resolution.height),
      this.quality,
    );
    clone.sourceCamera = this.sourceCamera;
    clone.digitalPtzType = this.digitalPtzType;
    clone.isSearchOnly = this.isSearchOnly;
    clone.isRVWConfigured = this.isRVWConfigured;
    clone.isRVWOverride = this.isRVWOverride;
    return clone;
  }
}
