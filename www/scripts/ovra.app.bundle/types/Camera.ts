import * as KZWEB2 from '../../api-v2';
import { ArchiveCamera } from './ArchiveCamera';
import { CameraSourceTypes } from './CameraSourceTypes';
import { digitalPtzTypes, ptzTypes } from './PtzTypes';
import { getCameraKey, getServerKey } from './StoreUtils';

/** The end of the key of a cloud copy, whose beginning is the key of the recorder's camera. */
export const ARCHIVE_KEY_SUFFIX = '-archive';

/** The key of the recorder's camera, also by that of its copy. */
export const withoutCopyMark = (key: string): string => key.replace(ARCHIVE_KEY_SUFFIX, '');

type Source = KZWEB2.Camera | ArchiveCamera;

class CameraRecord {
  readonly itemType = 'camera';
  /** Copies of one camera on two cloud targets share it. */
  readonly key: string = '';
  readonly name: string = '';
  /** The recorder's name. */
  readonly server: string = '';
  /** The web service's name. */
  readonly service: string = '';
  readonly serverKey: string = '';
  readonly sourceType: string = CameraSourceTypes.unknown;

  constructor(
    readonly source?: Source,
    /** Its further streams, then its cloud copies. A search leaves those out of its cameras that it can't play. */
    public children: readonly Camera[] = [],
  ) {
    if (source instanceof KZWEB2.Camera) {
      this.sourceType = CameraSourceTypes.nvr;
      this.key = getCameraKey(source);
      this.name = source.name;
      this.server = source.server.name;
      this.service = source.server.service.name;
      this.serverKey = getServerKey(source.server);
    } else if (source instanceof ArchiveCamera) {
      this.sourceType = CameraSourceTypes.cloudArchive;
      this.key = source.key + ARCHIVE_KEY_SUFFIX;
      this.name = source.name;
      this.server = source.server;
      this.service = source.service;
      this.serverKey = source.serverKey;
    }
  }

  get #recorderCamera(): KZWEB2.Camera | undefined {
    return this.source instanceof KZWEB2.Camera ? this.source : undefined;
  }

  isPTZ(): boolean {
    return this.#recorderCamera?.ptz ?? false;
  }

  /** One of `ptzTypes`. */
  getPtzType(): string {
    return this.#recorderCamera?.ptzType ?? ptzTypes.none;
  }

  /** One of `digitalPtzTypes`: what kind of digital-PTZ view this is. */
  getDigitalPtzType(): string {
    return this.#recorderCamera?.digitalPtzType || digitalPtzTypes.none;
  }

  /** The kinds of digital-PTZ views that can be had of it. */
  getDigitalPtzTypes(): readonly string[] {
    return this.#recorderCamera?.digitalPtzTypes ?? [];
  }

  resolution(): { width: number | null; height: number | null } {
    const { width = null, height = null } = this.#recorderCamera?.resolution ?? {};
    return { width, height };
  }

  /** Frames per second. A digital-PTZ view has the rate of its camera. */
  frameRate(): number {
    return this.source instanceof KZWEB2.Camera
      ? this.source.sourceCamera.frameRate
      : (this.source?.frameRate ?? 0);
  }

  /** In hours, where the recorder tells it. */
  getServerGMTOffset(): number | undefined {
    return this.#recorderCamera?.server.getTimeZone();
  }

  isSearchOnly(): boolean {
    return this.#recorderCamera?.sourceCamera.isSearchOnly ?? false;
  }
}

type OfKind<Type, Of> = Omit<CameraRecord, 'sourceType' | 'source'> & {
  readonly sourceType: Type;
  readonly source: Of;
};

export type RecorderCamera = OfKind<typeof CameraSourceTypes.nvr, KZWEB2.Camera>;
export type CloudCamera = OfKind<typeof CameraSourceTypes.cloudArchive, ArchiveCamera>;
type SourcelessCamera = OfKind<typeof CameraSourceTypes.unknown, undefined>;

/** A camera as the application passes it around: a cheap wrapper that is made anew for each query, so compare keys. */
export type Camera = RecorderCamera | CloudCamera | SourcelessCamera;

type CameraConstructor = {
  new (source: KZWEB2.Camera, children?: readonly Camera[]): RecorderCamera;
  new (source: ArchiveCamera, children?: readonly Camera[]): CloudCamera;
  new (source?: Source, children?: readonly Camera[]): Camera;
};

// The constructor sees to it that kind and source agree, which a class can't say of itself.
export const Camera = CameraRecord as CameraConstructor;

/** The camera of a recorder that stands behind a record; nothing behind a cloud copy. */
export const recorderCameraOf = (camera: Camera): KZWEB2.Camera | undefined =>
  camera.sourceType === CameraSourceTypes.nvr ? camera.source : undefined;

/** The key under which its recorder lists a camera. A digital-PTZ view has that of the camera of which it is a part. */
export function getListedKey(camera: Camera): string {
  const source = recorderCameraOf(camera);
  return source && source.sourceCamera !== source ? getCameraKey(source.sourceCamera) : camera.key;
}

/** The camera of which a digital-PTZ view is a part; any other camera as it is. */
export function withoutView(camera: Camera): Camera {
  const source = recorderCameraOf(camera);
  return source && source.sourceCamera !== source ? new Camera(source.sourceCamera, camera.children) : camera;
}

const singleCameras = new WeakMap<Source, Camera>();

/** A camera without children. It is the very same record at every call, until one of its texts has changed. */
export function toCamera(source: Source): Camera {
  const known = singleCameras.get(source);
  const camera = new Camera(source);
  if (known && isSameCamera(known, camera)) return known;
  singleCameras.set(source, camera);
  return camera;
}

const texts = ['name', 'server', 'service'] as const;

/** Whether two records say the same of the same camera. */
export const isSameCamera = (one: Camera, other: Camera): boolean =>
  one.source === other.source &&
  texts.every((name) => one[name] === other[name]) &&
  one.children.length === other.children.length &&
  one.children.every((child, index) => {
    const otherChild = other.children[index];
    return otherChild !== undefined && isSameCamera(child, otherChild);
  });
