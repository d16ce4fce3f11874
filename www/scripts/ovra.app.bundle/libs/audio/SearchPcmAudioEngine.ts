import { clamp } from 'es-toolkit';
import { deviceSupportsStorageType } from '../device/device';
import type { AudioEngine, ConnectionReport } from './AudioEngine';
import type { AudioRequest } from './AudioRequest';
import { AudioSampleSet } from './AudioSampleSet';
import { isLeftSoundKey } from './leftSound';
import { RecordedSound } from './RecordedSound';

/** Milliseconds by which sound and pictures may be apart, one frame of most cameras. Beyond that, the sound jumps. */
const MAX_DRIFT = 1000 / 15;

/**
 * The clocks of sound and pictures are never quite the same. Below a jump, the sound makes up for it within so many
 * milliseconds, and by no more than this part of its speed, which nobody hears.
 */
const CATCHING_UP = { time: 5000, most: 0.005 };

/** The sound of a search, in step with its pictures: each piece is that of the moment at which it will be heard. */
export class SearchPcmAudioEngine implements AudioEngine {
  readonly #frequency: number;
  readonly #start: number;
  readonly #getTime: () => number;
  readonly #sound: RecordedSound;
  /** The end of what was handed out, in samples from the start of the search. */
  #position = Number.NaN;

  constructor({ source, timeFn }: AudioRequest, report: (report: ConnectionReport) => void) {
    const { device, search } = source;
    if (!search?.start) throw new Error('Without a search that has begun there is no recorded sound.');
    this.#frequency = device.frequency;
    this.#start = search.start.getTime();
    this.#getTime = timeFn;
    this.#sound = new RecordedSound(device, search, report);
    this.prepare();
  }

  /** Gives sound of exactly this duration, or none while some of it is on its way. */
  getSamples(duration: number, delay: number): AudioSampleSet {
    if (this.#sound.isEmpty) return new AudioSampleSet();
    const wanted = this.#placeIn(delay);
    const drift = ((wanted - this.#position) / this.#frequency) * 1000;
    const isNear = Math.abs(drift) <= MAX_DRIFT;
    const start = isNear ? this.#position : wanted;
    const speed = isNear ? 1 + clamp(drift / CATCHING_UP.time, -CATCHING_UP.most, CATCHING_UP.most) : 1;
    const end = start + this.#toSamples(duration * speed);
    this.#sound.provide(start);
    const samples = this.#sound.read(start, end);
    if (!samples) return new AudioSampleSet();
    this.#position = end;
    return new AudioSampleSet(samples, this.#frequency, { speed, isJump: !isNear });
  }

  prepare(): void {
    this.#sound.seek(this.#placeIn(0));
  }

  destroy(): void {
    this.#sound.stop();
    const kind = (['sessionStorage', 'localStorage'] as const).find(deviceSupportsStorageType);
    if (!kind) return;
    const stored = Object.keys(window[kind]).filter(isLeftSoundKey);
    for (const key of stored) window[kind].removeItem(key);
  }

  #toSamples(duration: number): number {
    return Math.round((duration * this.#frequency) / 1000);
  }

  /** What is to be heard in some milliseconds. */
  #placeIn(delay: number): number {
    return this.#toSamples(this.#getTime() + delay - this.#start);
  }
}
