import type { cameraFormats } from '../../www/scripts/api-v2/head/mediaTypes';
import type { Id } from '../Id';
import type { Aim } from '../pictures/Picture';
import type { Speeds } from '../ptzCommands';
import type { Osd } from './cameraSettings';

export type CameraFormat = keyof typeof cameraFormats;

/** What a camera reports; motion is left to its picture when it isn't given. */
export type CameraStatus = { motion?: boolean; loss?: boolean };

/** Where a mechanical camera points. Whoever has set off without a stop is moving, also where it can turn no further. */
export type PtzPosition = Aim & { isMoving: boolean };

/** What clients can set for a camera. Only a mechanical one has speeds, which apply from its next move on. */
export type CameraSettings = { name: string; osd: Osd; speeds?: Speeds };

/** A digital-PTZ view; the kinds are those of `digitalPtzTypes`. */
export type OpenView = { id: number; camera: number; kind: string; speeds: Speeds };

/** One that a client has made, and each time that somebody wanted it deleted, in milliseconds since 1970. */
export type MadeView = Omit<OpenView, 'speeds'> & { madeAt: number; deletedAt: number[] };

/**
 * What a camera or a digital-PTZ view has obeyed, and when, in milliseconds since 1970. The value is a direction, the
 * number of a preset or a speed.
 */
export type PtzCommand = {
  recorder: number;
  camera: number;
  kind: 'move' | 'stop' | 'preset' | 'speed';
  value: string;
  time: number;
};

/**
 * Its pictures tell whose they are: each JPEG by the ids of recorder and camera, and H.264 by its number. A digital-PTZ view has
 * the id of its own in a JPEG (`madeViews()` tells of which camera it is), and the numbers of its camera in H.264.
 */
export type NumberedCamera = {
  recorder: number;
  camera: number;
  name: string;
  /** The camera whose further stream this is. */
  parent?: number;
  /**
   * Of its H.264, if it sends any, which goes through `CLIP_FRAMES` numbers from here on, over and over. With `isNumbered`, no
   * other camera has them, unless there are more cameras than `ownClips`.
   */
  firstNumber?: number;
};

/** Cameras and their digital-PTZ views. */
export type CameraSteering = {
  /** While a camera has lost its video, its streams stall, its frames are refused and its thumbnail stays the last one. */
  setCameraStatus(recorder: Id, camera: Id, status: CameraStatus): void;
  /** From now on, all cameras are listed with those of their formats that are named here: H.264 always wins otherwise. */
  limitFormats(...formats: CameraFormat[]): void;
  /** Lists a camera without its resolution, as some recorders do. */
  hideResolution(recorder: Id, camera: Id): void;
  /** Those of all recorders with `isNumbered`; otherwise those of the test room alone. */
  numberedCameras(): NumberedCamera[];
  getCameraSettings(recorder: Id, camera: Id): CameraSettings;
  getPtzPosition(recorder: Id, camera: Id): PtzPosition;
  /** Every PTZ command that was obeyed, oldest first. */
  ptzCommands(): PtzCommand[];
  /** The digital-PTZ views that clients have made on a recorder and could still watch, oldest first. */
  openViews(recorder: Id): OpenView[];
  /** All of them so far, oldest first, whoever has made them and whatever has become of them. */
  madeViews(recorder: Id): MadeView[];
};
