import type * as KZWEB2 from '../../../api-v2';
import { AudioConnectionHandler } from './AudioConnectionHandler';
import type { ConnectionReport } from './AudioEngine';
import { AudioUtils } from './AudioUtils';
import { findRepetition } from './findRepetition';
import { Retry } from './Retry';

/** Bytes that one connection may bring before the next one takes its place. */
const MAX_STREAM_LENGTH = 1024 * 1024;

/** Milliseconds between two attempts, also where the web service ends each reply in good order. */
const MIN_PAUSE = 1000;

/** Milliseconds until a connection that works is to be replaced again, where the web service has refused a second one. */
const RENEWAL_PAUSE = 30_000;

/** Milliseconds of sound by which a new connection finds its place in that of the old one. */
const HEAD = 30;

/** Milliseconds of the old connection in which it looks for that place. */
const MEMORY = 1000;

/**
 * What a microphone hears now, over as many connections as it takes. The next one is opened while the old one still brings
 * sound, and replaces it as soon as it does so itself.
 */
export class LiveSound {
  readonly #device: KZWEB2.AudioDevice;
  readonly #onSamples: (samples: Float32Array, isJump: boolean) => void;
  readonly #retry: Retry;
  #current: AudioConnectionHandler | undefined;
  #next: AudioConnectionHandler | undefined;
  /** What the next connection has brought so far. */
  #head = new Float32Array();
  /** The last second, and when it had come. */
  #memory = new Float32Array();
  #heardAt = Number.NEGATIVE_INFINITY;
  /** How many samples are still to come that the connection before has brought already. */
  #repeated = 0;
  #openedAt = 0;
  #mayRenewAt = 0;

  /** @param onSamples tells whether the samples don't go on from those before */
  constructor(
    device: KZWEB2.AudioDevice,
    onSamples: (samples: Float32Array, isJump: boolean) => void,
    report: (report: ConnectionReport) => void,
  ) {
    this.#device = device;
    this.#onSamples = onSamples;
    this.#retry = new Retry(() => this.#open(), report);
    this.#open();
  }

  stop(): void {
    this.#retry.cancel();
    for (const connection of [this.#current, this.#next]) connection?.stop();
    this.#current = this.#next = undefined;
  }

  #open(): void {
    if (this.#next) return;
    this.#openedAt = performance.now();
    this.#head = new Float32Array();
    this.#next = new AudioConnectionHandler(this.#device, undefined, this.#onData, this.#onComplete);
    this.#next.start();
  }

  readonly #onData = (data: Uint8Array, received: number, id: string) => {
    const samples = AudioUtils.bytesToSamples(data);
    if (id === this.#current?.getId()) {
      const repeated = Math.min(this.#repeated, samples.length);
      this.#repeated -= repeated;
      this.#give(samples.subarray(repeated), false);
      if (received > MAX_STREAM_LENGTH && performance.now() >= this.#mayRenewAt) this.#open();
    } else if (id === this.#next?.getId()) {
      this.#head = AudioUtils.join(this.#head, samples);
      if (this.#head.length >= this.#toSamples(HEAD)) this.#moveOn();
    }
  };

  readonly #onComplete = (id: string, outcome: KZWEB2.SoundOutcome) => {
    if (id === this.#current?.getId()) {
      this.#current = undefined;
      if (this.#next) return;
      if (outcome === 'failed') this.#retry.fail();
      else this.#retry.tryIn(Math.max(0, this.#openedAt + MIN_PAUSE - performance.now()));
    } else if (id === this.#next?.getId()) {
      this.#next = undefined;
      if (this.#current) this.#mayRenewAt = performance.now() + RENEWAL_PAUSE;
      else this.#retry.fail();
    }
  };

  /** The next connection becomes the current one. */
  #moveOn(): void {
    const silence = performance.now() - this.#heardAt;
    this.#current?.stop();
    this.#current = this.#next;
    this.#next = undefined;
    this.#retry.cancel();
    this.#retry.succeed();

    if (silence > MEMORY) {
      this.#repeated = 0;
      this.#give(this.#head, true);
      return;
    }
    const expected = this.#head.length - this.#toSamples(silence);
    const found = findRepetition(this.#memory, this.#head, expected);
    const repeated = found ?? Math.max(0, expected);
    this.#repeated = Math.max(0, repeated - this.#head.length);
    this.#give(this.#head.subarray(repeated), found === undefined);
  }

  #give(samples: Float32Array, isJump: boolean): void {
    this.#heardAt = performance.now();
    this.#memory = AudioUtils.join(this.#memory, samples).slice(-this.#toSamples(MEMORY));
    this.#onSamples(samples, isJump);
  }

  #toSamples(duration: number): number {
    return Math.round((duration * this.#device.frequency) / 1000);
  }
}
