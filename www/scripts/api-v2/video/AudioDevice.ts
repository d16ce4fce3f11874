import { getListeningAddress, type Recording } from '../audioDevice/listening';
import { type SpeechOutcome, sendSpeech } from '../audioDevice/sendSpeech';
import { type SoundListeners, streamSound } from '../audioDevice/streamSound';
import { getTalkBackAddress, sendAudio } from '../audioDevice/talkBack';
import { audioDeviceNativeFormatTypes, audioOutputStreamFormatTypes } from '../head/mediaTypes';
import type { ItemId } from '../ItemId';
import type { Callback } from '../request/call';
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

  /**
   * The address of its sound, live or of a recorded search. Throws when one can't listen to it.
   * @param type a value of `audioInputStreamFormatTypes`
   * @param start, end the first and the last audio frame of the search to be heard
   */
  getAudio(type: string, searchId?: ItemId, start?: number, end?: number): string {
    return getListeningAddress(this, type, { searchId, start, end });
  }

  /**
   * Receives its sound, live or of a recorded search, until the returned function is called. Throws when one can't listen
   * to it.
   */
  streamSound(listeners: SoundListeners, recording?: Recording): () => void {
    return streamSound(this, listeners, recording);
  }

  /** The address that talk-back is posted to, for callers who do that themselves. */
  getAudioOutput(type: string = audioOutputStreamFormatTypes.native): string {
    return getTalkBackAddress(this, type);
  }

  /** Posts one piece of talk-back, and hands the device back in either case. Throws when one can't talk to it. */
  sendAudio(callback: Callback<[device: AudioDevice]>, data: Blob | BufferSource, type?: string): void {
    sendAudio(this, callback, data, type);
  }

  /**
   * Posts a piece of what somebody says right now. What doesn't leave within two seconds is given up, since nobody should hear it
   * later.
   * @param samples of 16 bits with a sign, the lower byte first, `frequency` a second
   * @param onSent called when the last of it has left. Whoever sends the next piece before the answer risks that it overtakes this
   * one.
   */
  sendSpeech(
    samples: Uint8Array<ArrayBuffer>,
    onEnd: (outcome: SpeechOutcome) => void,
    onSent?: () => void,
  ): void {
    sendSpeech(this, samples, onEnd, onSent);
  }
}
