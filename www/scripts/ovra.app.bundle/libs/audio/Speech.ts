import type * as KZWEB2 from '../../../api-v2';
import { AudioUtils } from './AudioUtils';
import { Resampler } from './Resampler';

/** Pieces a second: long enough to be worth a request, and short enough to talk to each other. */
const SEND_RATE = 5;

/** The newest uploads may wait for a connection. An older one that still does is given up for them. */
const MAX_BUFFERED_SETS = 5;

/** Up to so many lost pieces are hardly noticed. */
const NOTIFY_THRESHOLD = 2;

/** `lossy`: some of it is lost. `unheard`: none of it has arrived so far. `rejected`: the recorder doesn't take it. */
export type SpeechProblem = 'lossy' | 'unheard' | 'rejected';

/** What the user says in one press, on its way to the speaker that the press began with. */
export class Speech {
  readonly #device: KZWEB2.AudioDevice;
  readonly #tell: (problem: SpeechProblem) => void;
  readonly #told = new Set<SpeechProblem>();
  #resampler: Resampler | undefined;
  /** What doesn't fill a piece yet. */
  #rest = new Float32Array();
  #uploads: readonly KZWEB2.SpeechUpload[] = [];
  #accepted = 0;
  #lost = 0;
  #isFinished = false;

  /** @param tell hears of each problem once, maybe after the end of the press */
  constructor(device: KZWEB2.AudioDevice, tell: (problem: SpeechProblem) => void) {
    this.#device = device;
    this.#tell = tell;
  }

  /** @param rate samples a second, always the same */
  add(samples: Float32Array, rate: number): void {
    const { frequency } = this.#device;
    if (rate !== frequency) this.#resampler ??= new Resampler(rate, frequency);
    this.#queue(this.#resampler?.process(samples) ?? samples);
    const size = Math.round(frequency / SEND_RATE);
    while (this.#rest.length >= size) {
      this.#send(this.#rest.subarray(0, size));
      this.#rest = this.#rest.slice(size);
    }
  }

  /** Sends what is left. */
  finish(): void {
    if (this.#resampler) this.#queue(this.#resampler.flush());
    if (this.#rest.length > 0) this.#send(this.#rest);
    this.#isFinished = true;
    this.#conclude();
  }

  #queue(samples: Float32Array): void {
    const queue = new Float32Array(this.#rest.length + samples.length);
    queue.set(this.#rest);
    queue.set(samples, this.#rest.length);
    this.#rest = queue;
  }

  #send(samples: Float32Array): void {
    const upload = this.#device.sendSpeech(AudioUtils.samplesToBytes(samples), (outcome) => {
      this.#uploads = this.#uploads.filter((other) => other !== upload);
      if (outcome === 'accepted') this.#accepted += 1;
      if (outcome === 'lost') this.#lost += 1;
      if (outcome === 'refused') this.#report('rejected');
      this.#conclude();
    });
    this.#uploads = [...this.#uploads, upload];
    for (const older of this.#uploads.slice(0, -MAX_BUFFERED_SETS)) {
      if (!older.hasBegun()) older.giveUp();
    }
  }

  #conclude(): void {
    const isOver = this.#isFinished && this.#uploads.length === 0;
    const tolerated = isOver && this.#accepted === 0 ? 0 : NOTIFY_THRESHOLD;
    if (this.#lost > tolerated) this.#report(this.#accepted === 0 ? 'unheard' : 'lossy');
  }

  #report(problem: SpeechProblem): void {
    if (this.#told.has(problem)) return;
    this.#told.add(problem);
    this.#tell(problem);
  }
}
