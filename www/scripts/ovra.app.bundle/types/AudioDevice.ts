import type * as KZWEB2 from '../../api-v2';
import { getAudioDeviceKey } from './StoreUtils';

/** A microphone or a speaker as lists and views pass it around: a cheap wrapper, so compare keys. */
export class AudioDevice {
  readonly key: string;

  constructor(readonly source: KZWEB2.AudioDevice) {
    this.key = getAudioDeviceKey(source);
  }
}
