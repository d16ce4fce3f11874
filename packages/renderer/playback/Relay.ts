import type { Candidate } from '../engines/candidates';
import type { Group } from '../groups/Group';
import type { FailureState, Setback } from '../network/StreamFailure';
import type { Screen } from '../screen/Screen';
import { PATIENCE } from '../tuning';
import { openStream, type StreamListeners } from './openStream';

type Stream = { readonly candidate: Candidate; end(): void };

type RelayOptions = {
  group: Group;
  screen: Screen;
  /** They are told of the stream that is seen. */
  listeners: StreamListeners;
  /** The candidate that was to take over has failed. */
  onNextFailure(candidate: Candidate, setback: Setback): void;
};

/** Plays a candidate until another one takes over, which it does with its first picture. */
export class Relay {
  readonly #options: RelayOptions;
  #present: Stream;
  #next: Stream | undefined;

  constructor(candidate: Candidate, options: RelayOptions) {
    this.#options = options;
    this.#present = this.#open(candidate);
  }

  get candidate(): Candidate {
    return this.#present.candidate;
  }

  /** Only the last call counts, and with the present candidate everything stays as it is. */
  handOverTo(candidate: Candidate): void {
    if (candidate === (this.#next ?? this.#present).candidate) return;
    this.#next?.end();
    this.#next = candidate === this.candidate ? undefined : this.#open(candidate, PATIENCE.successor);
  }

  end(): void {
    this.#present.end();
    this.#next?.end();
  }

  #open(candidate: Candidate, headStart?: number): Stream {
    const { group, screen, listeners, onNextFailure } = this.#options;
    const isNext = () => this.#next === stream;
    const fail = (setback: Setback) => {
      this.#next = undefined;
      stream.end();
      onNextFailure(candidate, setback);
    };
    const own = {
      takesLateFrames: () => !isNext(), // there is a better one on the screen
      onFrame: (time: number, isLate: boolean) => {
        if (isNext()) this.#takeOver(stream);
        listeners.onFrame(time, isLate);
      },
      onNothingRecorded: () => (isNext() ? fail('refused') : listeners.onNothingRecorded()),
      onPostponed: () => (isNext() ? fail('broken') : listeners.onPostponed()),
      onUnreadable: () => isNext() || listeners.onUnreadable(),
      onMissing: () => isNext() || listeners.onMissing(),
      onLate: () => isNext() || listeners.onLate(),
      onFailure: (state: FailureState, setback: Setback) =>
        isNext() ? fail(setback) : listeners.onFailure(state, setback),
    };
    const stream: Stream = { candidate, end: openStream(candidate, group, screen, own, headStart) };
    return stream;
  }

  #takeOver(stream: Stream): void {
    this.#present.end();
    this.#present = stream;
    this.#next = undefined;
  }
}
