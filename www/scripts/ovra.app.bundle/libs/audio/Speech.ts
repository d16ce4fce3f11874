import { steadyNow } from '@brinmoor/chain';
import { once } from 'es-toolkit';
import type * as KZWEB2 from '../../../api-v2';
import { AudioUtils } from './AudioUtils';
import { Resampler } from './Resampler';

// All of these are milliseconds.

/** Long enough to be worth a request, and short enough to talk to each other. */
const PIECE = 200;

/** How long words may wait to be sent. A speaker that talks much later frightens people. */
const PATIENCE = 2000;

/** After so long without an answer the next words leave as well: one dead connection must not hold up all of them. */
const ANSWER_TIME = 1000;

/** Up to so much that is lost is hardly noticed. */
const TOLERATED_LOSS = 2 * PIECE;

/** `lossy`: some of it is lost. `unheard`: none of it has arrived so far. `rejected`: the recorder doesn't take it. */
export type SpeechProblem = 'lossy' | 'unheard' | 'rejected';

/**
 * What the user says in one press, on its way to the speaker that the press began with. It leaves piece after piece, since of two
 * requests at once the later one may arrive first. What is said meanwhile makes the next piece longer.
 */
export class Speech {
  readonly #device: KZWEB2.AudioDevice;
  readonly #tell: (problem: SpeechProblem) => void;
  readonly #told = new Set<SpeechProblem>();
  #resampler: Resampler | undefined;
  /** What hasn't left yet, and when the last of it was said. */
  #words = new Float32Array();
  #saidAt = 0;
  /** `closed`: until `begin`. `taken`: by a piece that could be overtaken. */
  #way: 'closed' | 'free' | 'taken' = 'closed';
  #unanswered = 0;
  #isAnyHeard = false;
  /** Milliseconds of speech. */
  #lost = 0;
  #isFinished = false;

  /** @param tell hears of each problem once, maybe after the end of the press */
  constructor(device: KZWEB2.AudioDevice, tell: (problem: SpeechProblem) => void) {
    this.#device = device;
    this.#tell = tell;
  }

  /** Sends what was said so far, and from now on whatever is. */
  begin(): void {
    this.#way = 'free';
    this.#sendNext();
  }

  /** @param rate samples a second, always the same */
  add(samples: Float32Array, rate: number): void {
    const { frequency } = this.#device;
    if (rate !== frequency) this.#resampler ??= new Resampler(rate, frequency);
    this.#words = AudioUtils.join(this.#words, this.#resampler?.process(samples) ?? samples);
    this.#saidAt = steadyNow();
    this.#sendNext();
  }

  /** Nothing more is said. What is left still leaves. */
  finish(): void {
    if (this.#resampler) this.#words = AudioUtils.join(this.#words, this.#resampler.flush());
    this.#isFinished = true;
    this.#sendNext();
    this.#conclude();
  }

  #sendNext(): void {
    if (this.#way !== 'free') return;
    this.#dropOldWords();
    const words = this.#words;
    if (words.length === 0 || (!this.#isFinished && this.#durationOf(words) < PIECE)) return;
    this.#words = new Float32Array();
    this.#way = 'taken';
    this.#unanswered += 1;
    let timer: number | undefined;
    const goOn = once(() => {
      clearTimeout(timer);
      this.#way = 'free';
      this.#sendNext();
    });
    const onEnd = (outcome: KZWEB2.SpeechOutcome) => {
      this.#unanswered -= 1;
      if (outcome === 'accepted') this.#isAnyHeard = true;
      if (outcome === 'lost') this.#lost += this.#durationOf(words);
      if (outcome === 'refused') this.#report('rejected');
      goOn();
      this.#conclude();
    };
    this.#device.sendSpeech(AudioUtils.samplesToBytes(words), onEnd, () => {
      timer = window.setTimeout(goOn, ANSWER_TIME);
    });
  }

  /** Also those that the device has slept over. */
  #dropOldWords(): void {
    const timeLeft = Math.max(0, PATIENCE - (steadyNow() - this.#saidAt));
    const surplus = this.#words.length - Math.round((timeLeft * this.#device.frequency) / 1000);
    if (surplus <= 0) return;
    this.#lost += this.#durationOf(this.#words.subarray(0, surplus));
    this.#words = this.#words.slice(surplus);
  }

  #durationOf(words: Float32Array): number {
    return (1000 * words.length) / this.#device.frequency;
  }

  #conclude(): void {
    const isOver = this.#isFinished && this.#way === 'free' && this.#unanswered === 0;
    const tolerated = isOver && !this.#isAnyHeard ? 0 : TOLERATED_LOSS;
    if (this.#lost > tolerated) this.#report(this.#isAnyHeard ? 'lossy' : 'unheard');
  }

  #report(problem: SpeechProblem): void {
    if (this.#told.has(problem)) return;
    this.#told.add(problem);
    this.#tell(problem);
  }
}
