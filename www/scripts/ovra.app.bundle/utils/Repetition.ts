import { runLater } from '../libs/flux/runLater';
import ApplicationStore from '../stores/ApplicationStore';
import { isReconnecting } from './managers/suspensions';

/** Milliseconds until something is asked for again. Each further pause is twice as long, up to the longest. */
const FIRST_PAUSE = 5000;
const LONGEST_PAUSE = 60_000;

/** How far something has come that a web service is asked for. */
export type Progress = 'asking' | 'failed' | 'complete';

/**
 * The one rule for what a web service has failed to send: it is asked for again by itself, after growing pauses, and at
 * once when the user opens another page, which may need it.
 */
export class Repetition {
  readonly #getProgress: () => Progress;
  readonly #ask: () => void;
  #pause = FIRST_PAUSE;
  #stopWaiting: (() => void) | undefined;

  constructor(getProgress: () => Progress, ask: () => void) {
    this.#getProgress = getProgress;
    this.#ask = ask;
  }

  /** To be called whenever the progress may have changed. */
  follow(): void {
    const progress = this.#getProgress();
    if (progress === 'complete') this.#pause = FIRST_PAUSE;
    if (progress === 'failed') this.#stopWaiting ??= this.#wait();
    else this.stop();
  }

  stop(): void {
    this.#stopWaiting?.();
    this.#stopWaiting = undefined;
  }

  #wait(): () => void {
    const getPage = () => ApplicationStore.getCurrentPageInfo().pageId;
    const page = getPage();
    const timer = setTimeout(() => this.#repeat(), this.#pause);
    const unsubscribe = ApplicationStore.listen(() => {
      if (getPage() === page) return;
      unsubscribe(); // the next change of the store is none of the page
      runLater(() => this.#stopWaiting && this.#repeat());
    });
    return () => {
      clearTimeout(timer);
      unsubscribe();
    };
  }

  /** After a pause or a dead spot, a new log-in comes first. */
  #repeat(): void {
    this.stop();
    if (this.#getProgress() !== 'failed') return;
    if (isReconnecting()) {
      this.follow();
      return;
    }
    this.#pause = Math.min(2 * this.#pause, LONGEST_PAUSE);
    this.#ask();
  }
}
