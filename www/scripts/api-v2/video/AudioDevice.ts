import { audioDeviceNativeFormatTypes } from '../head/mediaTypes';
import type { ItemId } from '../ItemId';
import type { Server } from '../Server';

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
