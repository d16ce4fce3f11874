import { administer, askLate } from '../admin/administer';
import {
  getDownloadAddress,
  getFrameAddress,
  getSnapshotAddress,
  getSocketAddress,
  getThumbnailAddress,
  getVideoAddress,
} from '../camera/addresses';
import {
  createDigitalPtzCamera,
  deleteDigitalPtzCamera,
  getDigitalPtzRectangle,
  type RectangleCallback,
  setDigitalPtzRectangle,
} from '../camera/digitalPtz';
import { getPtzPresets, ptzCanMove, requirePtz, sendPtzSpeed, steer } from '../camera/ptz';
import type { Association } from '../events';
import { cameraFormats, cameraThumbnailSizes, ptzTypes } from '../head/mediaTypes';
import type { ItemId } from '../ItemId';
import type { Callback } from '../request/call';
import type { Server } from '../Server';
import { CameraConfig } from './CameraConfig';
import { DigitalPtzView } from './DigitalPtzView';
import type { PtzPreset } from './PtzPreset';
import type { ThumbnailSearch } from './ThumbnailSearch';
import { VideoStream } from './VideoStream';
import type { View } from './View';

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
  /** What a digital-PTZ view is to show; nothing for a camera of the recorder's list. */
  digitalPtzView: DigitalPtzView | undefined;
  /** Whether a browser that was given its H.264 could not decode it: then only JPEG helps. */
  nativeDecodingFailed = false;
  readonly config = new CameraConfig(this);
  /** The primary stream of the same device; a primary stream names itself. */
  parentId: ItemId;
  #ptzSpeed: number | undefined;

  /**
   * @param quality the camera's own image quality, 1 to 10; absent when the recorder doesn't say
   * @param frameRate frames per second; -1 when the recorder doesn't say
   * @param isRVWConfigured whether a password protects the viewing of this camera
   * @param isRVWOverride whether that protection is lifted
   */
  constructor(
    public server: Server,
    public id: ItemId,
    readonly ctx?: number,
    public name = '',
    public ptz = false,
    public disabled = false,
    public video = false,
    public osd: CameraOsd = {},
    public ptzType: string = ptzTypes.none,
    public digitalPtzTypes: readonly string[] = [],
    public formats: readonly string[] = [],
    public resolution: CameraResolution | null = null,
    public quality?: number,
    public frameRate = -1,
    parentId: ItemId | null = null,
    public rotation?: number,
    public streamFormats?: readonly string[],
    public isSearchOnly?: boolean,
    public isRVWConfigured?: boolean,
    public isRVWOverride?: boolean,
  ) {
    this.parentId = parentId ?? id;
  }

  /** The kind of a digital-PTZ view; null for a camera of the recorder's list. */
  get digitalPtzType(): string | null {
    return this.digitalPtzView?.kind ?? null;
  }

  set digitalPtzType(kind: string | null) {
    this.digitalPtzView = kind === null ? undefined : new DigitalPtzView(kind);
  }

  /** Whether single frames can be had. */
  supportsGetFrame(): boolean {
    return this.formats.some((format) => frameFormats.includes(format));
  }

  /** Whether a coded video stream can be had. */
  supportsGetVideo(): boolean {
    return this.formats.some((format) => videoFormats.includes(format));
  }

  /** The address of one frame, live or of a recorded search; the empty text when there is none to be had. */
  getFrame(width: number, height: number, quality: number, searchId?: ItemId, streamId?: string): string {
    return getFrameAddress(this, { width, height, quality }, { searchId, streamId });
  }

  /** The address of one frame as a file to save; the empty text when there is none to be had. */
  getDownloadFrame(fileName: string, quality: number, searchId?: ItemId, streamId?: string): string {
    return getDownloadAddress(this, fileName, quality, { searchId, streamId });
  }

  /**
   * The address of a stream over HTTP, for older callers; the empty text for a format that the camera lacks.
   * @param isMultipart whether every frame comes as a part of its own, with headers
   */
  getVideo(
    format: string,
    searchId?: ItemId,
    streamId?: string,
    fileName?: string,
    width?: number,
    height?: number,
    quality?: number,
    isMultipart = false,
  ): string {
    const feed = { searchId, streamId, fileName, isMultipart };
    return getVideoAddress(this, format, { width, height, quality }, feed);
  }

  /** Live video, not yet started. Size and quality count for transcoded JPEG alone. */
  getVideoStream(
    format: string,
    streamId?: string,
    width?: number,
    height?: number,
    quality?: number,
  ): VideoStream {
    return new VideoStream(getSocketAddress(this, format, { width, height, quality }, { streamId }), format);
  }

  /** The address of the frame that was recorded at a time. */
  getSearchSnapshot(time: Date, format: string, width?: number, height?: number, quality?: number): string {
    return getSnapshotAddress(this, time, format, { width, height, quality });
  }

  /** The address of the small picture that the web service keeps of the camera. */
  getThumbnailUrl(size: string = cameraThumbnailSizes.size80x80): string {
    return getThumbnailAddress(this, size);
  }

  /**
   * Opens a search for still pictures; it is null when nothing was recorded.
   * @param interval seconds from one picture to the next
   */
  getThumbnailSearch(
    callback: Callback<[search: ThumbnailSearch | null]>,
    start: Date,
    end: Date,
    interval: number,
  ): void {
    askLate(callback, (lists) => lists.getThumbnailSearch(this, callback, start, end, interval));
  }

  setName(callback: Callback<[camera: Camera]>, name: string): void {
    administer(callback, (calls) => calls.setName(this, callback, name));
  }

  /** Lifts the protection of the camera's picture. */
  overrideRVW(callback: Callback<[camera: Camera]>, password: string): void {
    administer(callback, (calls) => calls.overrideRVW(this, callback, password));
  }

  /** What the recorder relates to the camera's primary stream; null when there is nothing. */
  getAssociations(callback: Callback<[association: Association | null]>): void {
    askLate(callback, (lists) => lists.getAssociations(this, callback));
  }

  getPtzPresets(callback: Callback<[camera: Camera, presets: PtzPreset[]]>): void {
    getPtzPresets(this, callback);
  }

  /** @param callback as that of `ptzMove` */
  recallPtzPreset(presetId: ItemId, callback?: Callback): void {
    steer(this, { preset: presetId }, callback);
  }

  /**
   * A mechanical camera moves until it is sent the direction `none`; a digital-PTZ view takes one step.
   * @param callback hears when the web service has dealt with it, not what has come of it
   */
  ptzMove(direction: string, callback?: Callback): void {
    steer(this, { dir: direction }, callback);
  }

  /** Whether there is room left in a direction. */
  ptzCanMove(callback: Callback<[canMove: boolean]>, direction: string): void {
    ptzCanMove(this, callback, direction);
  }

  /** @param speed percent, of panning, tilting and zooming alike */
  setPtzSpeed(speed: number): void {
    requirePtz(this);
    sendPtzSpeed(this, speed, ({ success }) => {
      if (!success && this.#ptzSpeed === speed) this.#ptzSpeed = undefined;
    });
    this.#ptzSpeed = speed; // not before: what can't be sent throws
  }

  /** The speed that was last set through this object, unless that failed; the web service doesn't tell its own. */
  getPtzSpeed(): number | undefined {
    return this.#ptzSpeed;
  }

  /**
   * Has the web service cut a digital-PTZ view out of this camera's picture. It lasts until it is deleted, or its
   * session ends.
   * @param searchId the recorded search that it shows, in place of the live picture
   * @param view, slotIndex the panel whose settings it starts with, counted as in the view that the recorder keeps
   */
  createDigitalPtzCamera(
    callback: RectangleCallback,
    type: string,
    searchId?: ItemId,
    view?: View,
    slotIndex?: number,
  ): void {
    createDigitalPtzCamera(this, callback, type, { searchId, view, slotIndex });
  }

  /** Fails for a dewarped view, which is no rectangle. */
  getDigitalPtzRectangle(callback: RectangleCallback): void {
    getDigitalPtzRectangle(this, callback);
  }

  /** Reports the rectangle that the web service has made of it. */
  setDigitalPtzRectangle(
    callback: RectangleCallback | undefined,
    x: number,
    y: number,
    width: number,
    height: number,
  ): void {
    setDigitalPtzRectangle(this, callback, { x, y, width, height });
  }

  deleteDigitalPtzCamera(callback?: Callback<[sourceCamera: Camera]>): void {
    deleteDigitalPtzCamera(this, callback);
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
    clone.digitalPtzView = this.digitalPtzView;
    clone.isSearchOnly = this.isSearchOnly;
    clone.isRVWConfigured = this.isRVWConfigured;
    clone.isRVWOverride = this.isRVWOverride;
    return clone;
  }
}
