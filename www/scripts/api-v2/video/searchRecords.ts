import { audioDeviceNativeFormatTypes } from '../head/mediaTypes';
import type { AudioDevice } from './AudioDevice';
import type { Camera } from './Camera';

/** How many frames of a search can be played. Pictures and sound are numbered each by themselves. */
export class SearchFrameCounts {
  constructor(
    readonly video = 0,
    readonly audio = 0,
  ) {}
}

/** One stretch of recorded video. It may end when it starts. */
export class SearchVideoClipInfo {
  constructor(
    readonly start = new Date(),
    readonly end = new Date(),
  ) {}
}

/** What a search has found of one camera. */
export class SearchVideoInfo {
  constructor(
    readonly camera: Camera | null = null,
    readonly clips: readonly SearchVideoClipInfo[] = [],
  ) {}
}

/** One stretch of recorded sound. */
export class SearchAudioClipInfo {
  /** @param frequency samples per second of the sound that the web service returns */
  constructor(
    readonly start = new Date(),
    readonly end = new Date(),
    readonly nativeFormat: number = audioDeviceNativeFormatTypes.none,
    readonly frequency = 0,
    readonly frames = 0,
    readonly samplesPerFrame = 0,
  ) {}
}

/** What a search has found of one microphone. */
export class SearchAudioInfo {
  /** @param frames of all its clips together */
  constructor(
    readonly audioInput: AudioDevice | null = null,
    readonly audioClipsInformation: readonly SearchAudioClipInfo[] = [],
    readonly frames = 0,
  ) {}
}

/** How far the web service has come in retrieving the frames of a search. */
export class SearchStatus {
  /**
   * @param status a value of `SearchStatusType`
   * @param frames those retrieved so far; no others can be played
   */
  constructor(
    readonly status: number,
    readonly frames: number,
    readonly totalFrames: number,
  ) {}
}
