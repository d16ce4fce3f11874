import type { Setback } from '../network/StreamFailure';
import type { Source } from '../Source';
import { SET_ASIDE } from '../tuning';
import { Health } from './Health';

type State = { name: 'ready' | 'showing' } | { name: 'setAside'; until: number; setback: Setback };

/** How one candidate of a list is doing, and when it gets its next turn after it has failed. */
export class Standing {
  #state: State = { name: 'ready' };
  #health: Health;
  readonly #source: Source;
  /** Since it was last steady, or there was new hope. */
  #failures = 0;

  constructor(source: Source) {
    this.#source = source;
    this.#health = new Health(source);
  }

  get health(): Health {
    return this.#health;
  }

  get isSetAside(): boolean {
    return this.#state.name === 'setAside';
  }

  /** Why it was set aside, while it is. */
  get setback(): Setback | undefined {
    return this.#state.name === 'setAside' ? this.#state.setback : undefined;
  }

  /** It was tried, and nothing came. */
  get isSilent(): boolean {
    return this.setback === 'silent';
  }

  /** It is opened because somebody wants it, and not since it has failed. */
  begin(): void {
    this.#health = new Health(this.#source);
  }

  /** Tells whether it is the first since the candidate was opened. */
  noteFrame(): boolean {
    if (this.#state.name !== 'ready') return false; // one that plays badly goes on until there is another one
    this.#state = { name: 'showing' };
    return true;
  }

  setAside(setback: Setback): void {
    if (this.#health.wasSteady) this.#failures = 0;
    const pause = Math.min(SET_ASIDE.firstPause * 2 ** this.#failures, SET_ASIDE.longestPause);
    this.#failures += 1;
    this.#state = { name: 'setAside', until: performance.now() + pause, setback };
  }

  /** There is new hope: its next turn may come at once. */
  endPause(): void {
    this.#failures = 0;
    if (this.#state.name === 'setAside') this.#state = { ...this.#state, until: performance.now() };
  }

  /** Tells whether its next turn has come just now. */
  takeTurn(): boolean {
    if (this.#state.name !== 'setAside' || this.#state.until > performance.now()) return false;
    this.#state = { name: 'ready' };
    return true;
  }
}
