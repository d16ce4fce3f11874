import { ConnectionTypes, getConnectionType } from '../device/deviceNetwork';
import type { AudioEngine, ConnectionReport } from './AudioEngine';
import { ADVANCE_SCHEDULE_TIME } from './AudioPlayer';
import type { AudioRequest } from './AudioRequest';
import { AudioSampleSet } from './AudioSampleSet';
import { LiveSound } from './LiveSound';
import { Reserve } from './Reserve';
import { SampleQueue } from './SampleQueue';

/** Milliseconds of reserve beyond what the player schedules of any sound, by the kind of network. */
const BUFFER_DURATIONS = { wifi: 125, fast_cell: 500, slow_cell: 1000, unknown: 500 };

/** Milliseconds of sound that may wait beyond these. */
const MAX_SURPLUS = 1000;

/** Samples that come within so many milliseconds count as one piece. */
const PIECE = 50;

/** What a microphone hears now, with a short delay that stays the same. */
export class LivePcmAudioEngine implements AudioEngine {
  readonly #frequency: number;
  readonly #reserve: Reserve;
  readonly #maxLength: number;
  readonly #queue = new SampleQueue();
  readonly #sound: LiveSound;
  #pieceSince = 0;
  /** How many samples have come so far. */
  #received = 0;
  /**
   * Where the stream would have been when the page was opened, going by its most punctual piece since the sound has run
   * out. Pieces come late, but never early.
   */
  #origin = Number.NEGATIVE_INFINITY;
  #isPlaying = false;
  /** When all is over that was handed out. */
  #playsUntil = 0;

  constructor({ source: { device } }: AudioRequest, report: (report: ConnectionReport) => void) {
    const minimum = getBufferDuration();
    this.#frequency = device.frequency;
    this.#maxLength = this.#toSamples(minimum + MAX_SURPLUS);
    this.#reserve = new Reserve(minimum + ADVANCE_SCHEDULE_TIME * 1000);
    this.#sound = new LiveSound(device, (samples, isJump) => this.#add(samples, isJump), report);
  }

  /** All of the reserve: as long as that is, the page may be busy with other things. Only a surplus waits here. */
  get advance(): number {
    return this.#reserve.target;
  }

  getSamples(duration: number, _delay: number, lead: number): AudioSampleSet {
    if (lead === 0 && !this.#start()) return new AudioSampleSet();
    const { speed } = this.#reserve;
    const { samples, isJump } = this.#queue.take(this.#toSamples(duration * speed));
    const set = new AudioSampleSet(samples, this.#frequency, { speed, isJump });
    this.#playsUntil = performance.now() + lead + set.getDuration();
    return set;
  }

  destroy(): void {
    this.#sound.stop();
  }

  /** Whether there is enough to be heard when nothing is. What is too old by now is left out. */
  #start(): boolean {
    const now = performance.now();
    // The page was busy, and its sound has waited.
    if (this.#isPlaying) this.#queue.drop(this.#toSamples(now - this.#playsUntil));
    if (this.#queue.length === 0) {
      this.#isPlaying = false;
      this.#origin = Number.NEGATIVE_INFINITY;
    }
    if (this.#isPlaying) return true;

    const place = this.#origin + this.#toSamples(now - this.#reserve.target);
    const surplus = place - (this.#received - this.#queue.length);
    if (!(surplus >= 0)) return false;
    this.#queue.drop(surplus);
    this.#reserve.reset();
    this.#isPlaying = true;
    return true;
  }

  #add(samples: Float32Array, isJump: boolean): void {
    const now = performance.now();
    if (now - this.#pieceSince > PIECE) {
      this.#pieceSince = now;
      this.#origin = Math.max(this.#origin, this.#received - this.#toSamples(now));
      if (this.#playsUntil > now) this.#hold(now);
    }
    this.#received += samples.length;
    this.#queue.append(samples, isJump);
    this.#queue.drop(this.#queue.length - this.#maxLength);
  }

  #hold(now: number): void {
    const waiting = (this.#queue.length / this.#frequency) * 1000;
    const surplus = this.#reserve.measure(waiting + this.#playsUntil - now, now);
    this.#queue.drop(this.#toSamples(surplus));
  }

  #toSamples(duration: number): number {
    return Math.round((duration * this.#frequency) / 1000);
  }
}

function getBufferDuration(): number {
  const { ethernet, wifi, cell_2g, cell_3g, cell_4g } = ConnectionTypes;
  const kind = getConnectionType();
  if (kind === wifi || kind === ethernet) return BUFFER_DURATIONS.wifi;
  if (kind === cell_4g) return BUFFER_DURATIONS.fast_cell;
  if (kind === cell_2g || kind === cell_3g) return BUFFER_DURATIONS.slow_cell;
  return BUFFER_DURATIONS.unknown;
}
