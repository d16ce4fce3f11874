import type { Task } from '../Engine';
import type { Answer } from './fetchJpeg';
import { JpegViewer } from './JpegViewer';

/** What there is at a time. */
type RecordedFrame = { jpeg: Answer; time: number };

/** Keeps frames that came early, undecoded, and shows the newest one that isn't later than the playback time. */
export class FrameSchedule {
  readonly #task: Task;
  readonly #viewer: JpegViewer;
  /** The earliest first. */
  #frames: RecordedFrame[] = [];
  #shownTime = Number.NEGATIVE_INFINITY;
  #timer: number | undefined;

  constructor(task: Task) {
    this.#task = task;
    this.#viewer = new JpegViewer(task);
    task.signal.addEventListener('abort', () => clearTimeout(this.#timer));
  }

  add(frame: RecordedFrame): void {
    if (frame.time <= this.#shownTime || this.#task.signal.aborted) return;
    this.#frames = [...this.#frames, frame].sort((one, other) => one.time - other.time);
    this.#showDue();
  }

  #showDue(): void {
    clearTimeout(this.#timer);
    const now = this.#task.now();
    const due = this.#frames.findLast(({ time }) => time <= now);
    this.#frames = this.#frames.filter(({ time }) => time > now);
    const [next] = this.#frames;
    if (next) this.#timer = window.setTimeout(() => this.#showDue(), (next.time - now) / this.#task.speed);
    if (!due) return;
    this.#shownTime = due.time;
    if (due.jpeg === 'notYet') this.#task.postpone();
    else this.#viewer.show(due.jpeg, due.time);
  }
}
