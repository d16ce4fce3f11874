import type { ItemId } from '../ItemId';
import type { Server } from '../Server';

/** How an audio device codes its sound. `pcm` is G.711 mu-law at the device's sample rate. */
export const audioDeviceNativeFormatTypes = {
  none: -1,
  pcm: 0,
  adpcm: 1,
  mp2: 2,
  mp3: 3,
  aac: 4,
  g726: 5,
} as const;

/** One microphone or speaker of a recorder, or both in one. */
export class AudioDevice {
  /**
   * @param supportsInput whether one can listen to it
   * @param supportsOutput whether one can talk to it
   * @param frequency samples per second of the sound that the web service returns
   */
  constructor(
    public server: Server,
    public id: ItemId = '',
    public name = 'Undefined',
    public enabled = false,
    public supportsInput = false,
    public supportsOutput = false,
    public nativeFormat: number = audioDeviceNativeFormatTypes.none,
    public frequency = 0,
    public isSearchOnly = false,
  ) {}
}
