import type * as KZWEB2 from '../../../api-v2';
import { AudioConnectionHandler } from './AudioConnectionHandler';
import type { ConnectionReport } from './AudioEngine';
import { AudioUtils } from './AudioUtils';
import { Retry } from './Retry';
import { SoundBuffer } from './SoundBuffer';
import { readSoundClips, type SoundClip } from './SoundClip';
import { FADE } from './SoundRun';

/** Bytes that are kept in memory at the most, however long a recording is. */
const MAX_STORAGE_LENGTH = 1024 * 1024;

// All of these are seconds.

/** A request asks for no more than this: after a seek the pictures need the network, too. */
const LONGEST_REQUEST = 10;

/** The next request is made while there is still so much. */
const RESERVE = 5;

/** Playback may turn out to begin a little before the place that it was sent to. */
const MARGIN = 0.1;

/** After a pause, sound begins a little before the end of what was heard. */
const KEPT = 1;

/**
 * What a search has recorded of a device, fetched piece by piece shortly before it is heard. All places are samples, counted
 * from the start of the search.
 */
export class RecordedSound {
  readonly #device: KZWEB2.AudioDevice;
  readonly #search: KZWEB2.Search;
  readonly #clips: readonly SoundClip[];
  readonly #retry: Retry;
  /** Set after a failure, until it is time for the next attempt. */
  #isHeld = false;
  #buffer = new SoundBuffer();
  /** All that was recorded between these two is in the buffer. At first, that is nothing: any place lies before it. */
  #known = { from: Number.POSITIVE_INFINITY, until: Number.POSITIVE_INFINITY };
  #connection: { handler: AudioConnectionHandler; until: number } | undefined;

  constructor(device: KZWEB2.AudioDevice, search: KZWEB2.Search, report: (report: ConnectionReport) => void) {
    this.#device = device;
    this.#search = search;
    this.#clips = readSoundClips(search, device);
    this.#retry = new Retry(() => {
      this.#isHeld = false;
    }, report);
  }

  get isEmpty(): boolean {
    return this.#clips.length === 0;
  }

  stop(): void {
    this.#retry.cancel();
    this.#disconnect();
  }

  /**
   * Playback is about to go on at a place. One elsewhere is asked for at once, and waits neither for much other sound nor
   * for the next attempt at what has failed.
   */
  seek(place: number): void {
    const { from, until } = this.#known;
    if (place < from || place > until + KEPT * this.#device.frequency) {
      this.#isHeld = false;
      this.#beginAt(place);
    }
    this.provide(place);
  }

  /** Sees to it that the sound from a place on is there in time. */
  provide(place: number): void {
    const until = Math.max(this.#known.until, this.#connection?.until ?? 0);
    if (place < this.#known.from || place > until) this.#beginAt(place);
    this.#known.from = Math.max(this.#known.from, place - KEPT * this.#device.frequency);
    this.#buffer.dropBefore(this.#known.from);
    const isDue = this.#known.until - place < RESERVE * this.#device.frequency;
    if (isDue && !this.#connection && !this.#isHeld) this.#connect();
  }

  /** Nothing while some of it is on its way. What was never recorded is silence. */
  read(start: number, end: number): Float32Array | undefined {
    if (start < this.#known.from || end > this.#known.until) return undefined;
    const samples = this.#buffer.read(start, end);
    const heard = new Float32Array(samples.length);
    const fade = FADE * this.#device.frequency; // a recording that begins or ends within a tone would click
    for (const clip of this.#clips) {
      for (let place = Math.max(start, clip.start); place < Math.min(end, clip.end); place++) {
        const loudness = Math.min(1, (place - clip.start) / fade, (clip.end - place) / fade);
        heard[place - start] = (samples[place - start] ?? 0) * loudness;
      }
    }
    return heard;
  }

  #beginAt(place: number): void {
    this.#disconnect();
    this.#buffer = new SoundBuffer();
    const from = place - MARGIN * this.#device.frequency;
    this.#known = { from, until: this.#findNext(from) };
  }

  /** The first place from another one on at which something was recorded. */
  #findNext(place: number): number {
    const clip = this.#findClip(place);
    return clip ? Math.max(clip.start, place) : Number.POSITIVE_INFINITY;
  }

  #findClip(place: number): SoundClip | undefined {
    return this.#clips.find(({ end }) => end > place);
  }

  /** Asks for what comes next. Frames are counted from the start of the search, gaps included. */
  #connect(): void {
    const { until: begin } = this.#known;
    const clip = this.#findClip(begin);
    if (!clip) return;
    const { samplesPerFrame } = clip;
    const room = (MAX_STORAGE_LENGTH - this.#buffer.length) / AudioUtils.SAMPLE_SIZE_16_BIT;
    const frames = Math.floor(Math.min(room, LONGEST_REQUEST * this.#device.frequency) / samplesPerFrame);
    const first = Math.floor(begin / samplesPerFrame);
    const last = Math.min(first + frames, Math.ceil(clip.end / samplesPerFrame)) - 1;
    if (last < first) return;

    const until = Math.min((last + 1) * samplesPerFrame, clip.end);
    const isOwn = (id: string) => id === this.#connection?.handler.getId();
    const onData = (samples: Uint8Array, received: number, id: string) => {
      if (!isOwn(id)) return;
      const end = first * samplesPerFrame + received / AudioUtils.SAMPLE_SIZE_16_BIT;
      this.#buffer.add(end - samples.length / AudioUtils.SAMPLE_SIZE_16_BIT, samples);
      this.#known.until = Math.max(begin, Math.min(end, until));
    };
    const onComplete = (id: string, outcome: KZWEB2.SoundOutcome) => {
      if (!isOwn(id)) return;
      this.#disconnect();
      if (outcome === 'ended') this.#onEnded(until);
      else this.#onFailed();
    };
    const recording = { searchId: this.#search.searchId, start: first, end: last };
    const handler = new AudioConnectionHandler(this.#device, recording, onData, onComplete);
    this.#connection = { handler, until };
    handler.start();
  }

  /** What is missing from a reply that has ended in good order is silence. */
  #onEnded(until: number): void {
    this.#known.until = this.#findNext(until);
    this.#retry.succeed();
  }

  #onFailed(): void {
    this.#isHeld = true;
    this.#retry.fail();
  }

  #disconnect(): void {
    this.#connection?.handler.stop();
    this.#connection = undefined;
  }
}
