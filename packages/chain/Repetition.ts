import type { LinkState } from './LinkState';

/**
 * Seconds until something is asked for again, after one attempt and the next. The last pause stays, short enough that all is
 * well again within a minute, once the outside is. What is doubted is asked about over a longer time than a recorder takes to
 * find its devices again.
 */
const PAUSES: Readonly<Partial<Record<LinkState, readonly number[]>>> = {
  failed: [5, 10, 20, 40, 45],
  missed: [5, 10, 20, 40, 45],
  doubted: [5, 20],
};

type Options = {
  /** The key of the recorder or the web service that is asked. */
  owner: string;
  getState: () => LinkState;
  /** Asks again. The state is to change with it, or `follow` to be called. */
  ask: () => void;
  /** Whether nothing may be asked at the moment, such as between a pause and the next log-in. */
  isHeld?: () => boolean;
};

/** All that wait for their next attempt, or are making one. */
const followed = new Set<Repetition>();

/**
 * The one rule for what a web service has failed to send, or has sent without what was there: it is asked for again by
 * itself, after growing pauses, and at once when somebody needs it.
 */
export class Repetition {
  readonly #options: Options;
  /** Since the last one that has led to something else. */
  #attempts = 0;
  /** What the last attempt has led to. The pauses grow for as long as that stays the same. */
  #outcome: LinkState | undefined;
  #timer: ReturnType<typeof setTimeout> | undefined;
  #state: LinkState | undefined;
  /** Whether somebody needs it who came during the present attempt. When that fails, the next one begins at once. */
  #isNeeded = false;

  constructor(options: Options) {
    this.#options = options;
  }

  get owner(): string {
    return this.#options.owner;
  }

  /** To be called whenever the state may have changed. */
  follow(): void {
    const state = this.#options.getState();
    if (state === this.#state) return;
    if (state !== 'asking' && state !== this.#outcome) {
      this.#outcome = state;
      this.#attempts = 0;
    }
    const pause = this.#isNeeded && state === 'failed' ? 0 : this.#getPause(state);
    this.stop();
    if (pause === undefined && state !== 'asking') return;
    this.#state = state;
    followed.add(this);
    if (pause !== undefined) this.#timer = setTimeout(() => this.repeat(), pause);
  }

  stop(): void {
    clearTimeout(this.#timer);
    this.#state = undefined;
    this.#isNeeded = false;
    followed.delete(this);
  }

  /** Asks at once, if anything is missing; if it is being asked for, once more should that be in vain. */
  hurry(): void {
    if (this.#state === 'asking') this.#isNeeded = true;
    else this.repeat();
  }

  /** Asks at once, if anything is missing. */
  repeat(): void {
    this.stop();
    const { getState, ask, isHeld } = this.#options;
    const state = getState();
    if (this.#getPause(state) === undefined) return;
    if (isHeld?.()) {
      this.follow();
      return;
    }
    this.#attempts += 1;
    ask();
  }

  /** In milliseconds; nothing where the state asks for no repetition. */
  #getPause(state: LinkState): number | undefined {
    const seconds = PAUSES[state];
    return seconds && 1000 * (seconds[this.#attempts] ?? seconds.at(-1) ?? 0);
  }
}

/**
 * Has all that is missing asked for at once: when a page opens that may need it, when a control is pressed that does, and
 * when anything else of the same recorder answers after a silence.
 *
 * @param owner the key of a recorder or a web service; without one, all are meant
 */
export function hurry(owner?: string): void {
  for (const repetition of [...followed])
    if (owner === undefined || repetition.owner === owner) repetition.hurry();
}
