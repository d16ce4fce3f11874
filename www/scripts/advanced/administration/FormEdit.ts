import type { ResponseStatus } from '../../api-v2';
import type { ConfigPage } from './ConfigPage';
import { outcomeOf, tellOfFailure } from './outcome';

/** `stored`: the form holds what the recorder has. `refused`: what was typed stands there still, and can be sent again. */
export type FormState = 'stored' | 'edited' | 'sending' | 'refused';

type FormConfig = {
  page: ConfigPage;
  /** What nobody may touch while a change is on its way: the form, and whatever would put something else into it. */
  locked: readonly HTMLElement[];
  /** Draws the buttons for the new state. */
  onState: (state: FormState) => void;
};

type Change = {
  send: (callback: (status: ResponseStatus) => void) => void;
  /** The recorder has taken the change, and only now may it count as stored. */
  onConfirmed: () => void;
  /** What the user is told when it has not. */
  failureText: string;
  /** Reads what the recorder holds: nobody knows whether the change was carried out. */
  readAgain: () => void;
};

/** Carries a form from what is stored to what is stored next. What a page knows of its recorder changes with its word alone. */
export class FormEdit {
  readonly #config: FormConfig;
  #state: FormState = 'stored';

  constructor(config: FormConfig) {
    this.#config = config;
    config.onState(this.#state);
  }

  get state(): FormState {
    return this.#state;
  }

  /** Whether the form holds something that would be lost. */
  get isEdited(): boolean {
    return this.#state !== 'stored';
  }

  /** The user has typed, or something else is shown. While a change is on its way the form stays as it is. */
  setEdited(isEdited: boolean): void {
    if (this.#state !== 'sending') this.#enter(isEdited ? 'edited' : 'stored');
  }

  /** Sends one change, or several at once, each of which counts by its own answer. */
  save(...changes: readonly Change[]): void {
    if (this.#state === 'sending') return;
    const unlock = this.#lock();
    this.#enter('sending');
    const answers = new Map<Change, ResponseStatus>();
    for (const change of changes) {
      change.send((status) => {
        answers.set(change, status);
        if (answers.size < changes.length) return;
        unlock();
        if (!this.#config.page.ending.aborted) this.#conclude(answers);
      });
    }
  }

  #conclude(answers: ReadonlyMap<Change, ResponseStatus>): void {
    const areConfirmed = [...answers.values()].every((status) => outcomeOf(status) === 'confirmed');
    this.#enter(areConfirmed ? 'stored' : 'refused');
    for (const [{ onConfirmed, failureText, readAgain }, status] of answers) {
      const outcome = outcomeOf(status);
      if (outcome === 'confirmed') onConfirmed();
      else tellOfFailure(status, failureText);
      if (outcome === 'unanswered') readAgain();
    }
  }

  #enter(state: FormState): void {
    this.#state = state;
    this.#config.onState(state);
  }

  /** Gives the focus back, which an inert element loses. */
  #lock(): () => void {
    const { activeElement } = document;
    const setLocked = (isLocked: boolean) => {
      for (const element of this.#config.locked) {
        element.inert = isLocked;
        element.ariaBusy = `${isLocked}`;
      }
    };
    setLocked(true);
    return () => {
      setLocked(false);
      const hasMoved = document.activeElement && document.activeElement !== document.body;
      if (!hasMoved && activeElement instanceof HTMLElement) activeElement.focus({ preventScroll: true });
    };
  }
}
