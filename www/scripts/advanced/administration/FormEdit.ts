import type { ResponseStatus } from '../../api-v2/ResponseStatus';
import { showAlert } from '../kit/modal/showAlert';
import type { ConfigPage } from './ConfigPage';
import { describeFailure, outcomeOf, tellOfFailure } from './outcome';
import { settleFocus } from './settleFocus';

/**
 * `stored`: the form holds what the recorder has. `reading`: a change waits for what the recorder has by now. `refused`: what
 * was typed stands there still, and can be sent again.
 */
export type FormState = 'stored' | 'edited' | 'reading' | 'sending' | 'refused';

type FormConfig = {
  page: ConfigPage;
  /** What nobody may touch while a change is on its way: the form, and whatever would put something else into it. */
  locked: readonly HTMLElement[];
  /** Draws the buttons for the new state. */
  onState: (state: FormState) => void;
  /** Keeps the reason below the form, until something is typed. */
  onRefused?: (reason: string) => void;
};

export type Change = {
  send: (callback: (status: ResponseStatus) => void) => void;
  /** The recorder has taken the change, and only now may it count as stored. */
  onConfirmed: () => void;
  /** What the user is told when it has not. */
  failureText: string;
  /**
   * Reads what the recorder holds. Without an answer, nobody knows whether the change was carried out. And a browser that has
   * sent it twice hears what came of the second time.
   */
  readAgain: () => void;
  /** The step that has to follow this one. What ends the last step counts for all of them. */
  next?: Pick<Change, 'send' | 'failureText'> | undefined;
};

/** How a change has ended, with its last step. */
type Answer = { change: Change; status: ResponseStatus; failureText: string };

type Merge = {
  /** Reads what the recorder holds, and puts it under what was typed, as any news. Resolves with whether it has come. */
  read: () => Promise<boolean>;
  /** What the user is told when it has not, and nothing was sent. */
  failureText: string;
  /** The form holds both together now. */
  onMerged: () => void;
};

/** Carries a form from what is stored to what is stored next. What a page knows of its recorder changes with its word alone. */
export class FormEdit {
  /** Those that hold something unsaved. */
  static readonly #edited = new Set<FormEdit>();

  readonly #config: FormConfig;
  #state: FormState = 'stored';
  /** Has the browser ask before it closes the client: a change would end with the step that is on its way. */
  readonly #askToStay = (event: Event) => event.preventDefault();

  constructor(config: FormConfig) {
    this.#config = config;
    config.onState(this.#state);
    config.page.ending.addEventListener('abort', () => FormEdit.#edited.delete(this), { once: true });
  }

  /** Whether a page of the system holds something that would be lost with it. */
  static isAnyEdited(systemId: string): boolean {
    return [...FormEdit.#edited].some((form) => form.#config.page.systemId === systemId);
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
    if (this.#isBusy) return;
    this.#enter(isEdited ? 'edited' : 'stored');
    // By then the page has drawn all of it, and "Cancel" may have disabled itself.
    queueMicrotask(() => {
      const { container } = this.#config.page;
      const { activeElement } = document;
      if (activeElement?.matches(':disabled') && container.contains(activeElement)) settleFocus(container);
    });
  }

  /**
   * Goes before each change that the web service takes only as a whole record: what somebody else has changed of it in the
   * meantime would be undone without a word.
   */
  async merge({ read, failureText, onMerged }: Merge): Promise<void> {
    if (this.#isBusy) return;
    const { page } = this.#config;
    const { activeElement } = document;
    this.#setLocked(true);
    this.#enter('reading');
    await page.finish(async () => {
      const hasCome = await read();
      this.#setLocked(false);
      if (page.ending.aborted) return;
      this.#enter(hasCome ? 'edited' : 'refused');
      settleFocus(page.container, activeElement);
      if (hasCome) onMerged();
      else showAlert(failureText);
    });
  }

  /**
   * Sends one change, or several at once, each of which counts by its own answer. If the user leaves meanwhile, the page counts
   * as shown until the last answer.
   */
  save(...changes: readonly Change[]): void {
    if (this.#isBusy || changes.length === 0) return;
    const { page } = this.#config;
    const { activeElement } = document;
    this.#setLocked(true);
    this.#enter('sending');
    void page.finish(async () => {
      const answers = await Promise.all(changes.map(sendSteps));
      this.#setLocked(false);
      if (!page.ending.aborted) this.#conclude(answers, activeElement);
    });
  }

  get #isBusy(): boolean {
    return this.#state === 'reading' || this.#state === 'sending';
  }

  /** @param focused what had the focus when the changes were sent */
  #conclude(answers: readonly Answer[], focused: Element | null): void {
    const isConfirmed = ({ status }: Answer) => outcomeOf(status) === 'confirmed';
    this.#enter(answers.every(isConfirmed) ? 'stored' : 'refused');
    for (const { change } of answers.filter(isConfirmed)) change.onConfirmed();
    settleFocus(this.#config.page.container, focused); // an alert gives it back to where it was
    for (const { change, status, failureText } of answers.filter((answer) => !isConfirmed(answer))) {
      if (outcomeOf(status) === 'refused') this.#config.onRefused?.(describeFailure(status, failureText));
      tellOfFailure(status, failureText);
      change.readAgain();
    }
  }

  #enter(state: FormState): void {
    this.#state = state;
    if (this.isEdited && !this.#config.page.ending.aborted) FormEdit.#edited.add(this);
    else FormEdit.#edited.delete(this);
    this.#config.onState(state);
  }

  #setLocked(isLocked: boolean): void {
    for (const element of this.#config.locked) {
      element.inert = isLocked;
      element.ariaBusy = `${isLocked}`;
    }
    if (isLocked) window.addEventListener('beforeunload', this.#askToStay);
    else window.removeEventListener('beforeunload', this.#askToStay);
  }
}

async function sendSteps(change: Change): Promise<Answer> {
  const { next, failureText } = change;
  const status = await answerTo(change);
  if (!next || !status.success) return { change, status, failureText };
  return { change, status: await answerTo(next), failureText: next.failureText };
}

const answerTo = ({ send }: Pick<Change, 'send'>): Promise<ResponseStatus> => new Promise(send);
