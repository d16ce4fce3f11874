import type * as KZWEB2 from '../../api-v2';
import { getAudioDeviceKey, getServerKey } from './StoreUtils';

/** A microphone or a speaker as lists and views pass it around: a cheap wrapper, so compare keys. */
export class AudioDevice {
  readonly itemType = 'audio';
  readonly key: string;
  readonly name: string;
  readonly serverKey: string;

  constructor(readonly source: KZWEB2.AudioDevice) {
    this.key = getAudioDeviceKey(source);
    this.name = source.name;
    this.serverKey = getServerKey(source.server);
  }

  /** The recorder's name. */
  get server(): string {
    return this.source.server.name;
  }

  /** The web service's name. */
  get service(): string {
    return this.source.server.service.name;
  }

  enabled(): boolean {
    return this.source.enabled;
  }

  /** Whether one can listen to it. */
  supportsInput(): boolean {
    return this.source.supportsInput;
  }

  /** Whether one can talk to it. */
  supportsOutput(): boolean {
    return this.source.supportsOutput;
  }
}
