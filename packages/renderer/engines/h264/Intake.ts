import type { Source } from '../../Source';
import { frameIntervalOf } from '../../timing/sourceTimes';
import { Delay } from '../Delay';
import { FrameRate } from './FrameRate';
import { type Run, Sorter } from './Sorter';
import { type ReceivedFrame, Unpacker } from './Unpacker';

/** Takes in the frames of one live stream, for whatever decodes them, and tells which of its pictures come too late. */
export class Intake {
  readonly rate: FrameRate;
  readonly #delay = new Delay();
  readonly #unpacker = new Unpacker();
  readonly #sorter = new Sorter();
  /** For so many others a frame has to wait at most, because of the order in which they come. */
  #mostAwaited = 0;

  constructor(source: Pick<Source, 'fps'>) {
    this.rate = new FrameRate(frameIntervalOf(source));
  }

  /** Gives the frames that are ready to be decoded with this one. */
  *take(received: ReceivedFrame, time: number): Generator<Run> {
    this.#delay.note(time, performance.now());
    const frame = this.#unpacker.unpack(received, time);
    if (!frame) return;
    for (const run of this.#sorter.sort(frame)) {
      for (const taken of run.times) this.rate.note(taken);
      // The first of a run waits for the rest, for the whole next one, and for those that the decoder holds back.
      if (run.depth > 0)
        this.#mostAwaited = Math.max(this.#mostAwaited, 2 * run.frames.length - 1 + run.depth);
      yield run;
    }
  }

  /** What comes too late is seen, but counts as silence: so the viewer is told, and in the end another candidate plays. */
  isTooLate(time: number): boolean {
    return this.#delay.isTooLong(time, performance.now(), this.#mostAwaited * this.rate.interval);
  }
}
