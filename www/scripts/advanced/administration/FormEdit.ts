import type { ResponseStatus } from '../../api-v2/ResponseStatus';
import { showAlert } from '../kit/modal/showAlert';
import { unsavedForms } from '../systems/askToLogOut';
import { checkSession } from '../systems/keepAlive';
import { answerAboutEdits } from '../systems/unsavedEdits';
import type { ConfigPage } from './ConfigPage';
import type { Order } from './Order';
import {
  describeFailure,
  describeSource,
  describeUnread,
  outcomeOf,
  type Reading,
  tellOfFailure,
} from './outcome';
import { settleFocus } from './settleFocus';

/**
 * `stored`: the form holds what the recorder has. `reading`: a change waits for what the recorder has by now. `refused`: what
 * was typed stands there still, and can be sent again.
 */
export type FormState = 'stored' | 'edited' | 'reading' | 'sending' | 'refused';

type FormConfig = {
  page: ConfigPage;
  /** Names what the form is about, where that isn't the page's system itself. */
  subject?: () => string;
  /** What nobody may touch while a change is on its way: the form, and whatever would put something else into it. */
  locked: readonly HTMLElement[];
  /** Draws the buttons for the new state. */
  onState?: (state: FormState) => void;
  /** Nothing is being sent any more. News that were passed over meanwhile count now. */
  onSettled?: () => void;
  /** Keeps the reason below the form, until something is typed. */
  onRefused?: (reason: string) => void;
};

export type Step = {
  /** Ends with the recorder's answer. Whatever lists show is read through it. */
  order: Order;
  send: (callback: (status: ResponseStatus) => void) => void;
  /** What the user is told when the recorder has not taken it. */
  failureText: string;
};

export type Change = Step & {
  /** The recorder has taken the change, and only now may it count as stored. */
  onConfirmed: () => void;
  /**
   * Reads what the recorder holds. Without an answer, nobody knows whether the change was carried out. And a browser that has
   * sent it twice hears what came of the second time: what was refused counts as such only after this.
   */
  readAgain: () => Promise<unknown>;
  /** The step that has to follow this one. What ends the last step counts for all of them. */
  next?: Step | undefined;
};

/** How a change has ended, and with which step. */
type Answer = { change: Change; last: Step; status: ResponseStatus };

type Merge = {
  /** Reads what the recorder holds, and puts it under what was typed, as any news. */
  read: () => Promise<Reading>;
  /** What the user is told when it has not come, and nothing was sent: what has failed, and what could not be read. */
  failureText: string;
  unreadText: string;
  /** The form holds both together now. */
  onMerged: () => void;
};

addEventListener('beforeunload', (event) => {
  if (unsavedForms.size > 0) event.preventDefault(); // the browser asks before it closes the client
});
answerAboutEdits();

/** Carries a form from what is stored to what is stored next. What a page knows of its recorder changes with its word alone. */
export class FormEdit {
  readonly #config: FormConfig;
  #state: FormState = 'stored';

  constructor(config: FormConfig) {
    this.#config = config;
    config.onState?.(this.#state);
    config.page.ending.addEventListener('abort', () => unsavedForms.delete(this), { once: true });
  }

  get systemId(): string | undefined {
    return this.#config.page.systemId;
  }

  get state(): FormState {
    return this.#state;
  }

  /** Whether the form holds something that would be lost. */
  get isEdited(): boolean {
    return this.#state !== 'stored';
  }

  /** What the form is about, which stands above each failure. */
  get source(): string {
    const { page, subject } = this.#config;
    return describeSource(page, subject?.());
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
  merge({ read, failureText, unreadText, onMerged }: Merge): Promise<void> {
    const { source } = this;
    return this.#wait('reading', read, (reading, focused) => {
      this.#enter(reading === 'whole' ? 'edited' : 'refused');
      settleFocus(this.#config.page.container, focused);
      if (reading === 'whole') onMerged();
      else showAlert(describeUnread(reading, `${source}\n${failureText}`, unreadText));
    });
  }

  /**
   * Sends one change, or several at once, each of which counts by its own answer. If the user leaves meanwhile, the page counts
   * as shown until the last answer.
   */
  save(...changes: readonly Change[]): void {
    if (changes.length === 0) return;
    const { source } = this; // a change that was confirmed may empty the form
    const send = () => Promise.all(changes.map(sendSteps));
    void this.#wait('sending', send, (answers, focused) => this.#conclude(answers, focused, source));
  }

  get #isBusy(): boolean {
    return this.#state === 'reading' || this.#state === 'sending';
  }

  /**
   * Waits for the recorder. Meanwhile nobody touches the form.
   * @param conclude takes the answer, unless the page has ended, and what had the focus before
   */
  async #wait<Result>(
    state: 'reading' | 'sending',
    ask: () => Promise<Result>,
    conclude: (result: Result, focused: Element | null) => void,
  ): Promise<void> {
    if (this.#isBusy) return;
    const { page } = this.#config;
    const { activeElement } = document;
    this.#setLocked(true);
    this.#enter(state);
    await page.finish(async () => {
      const result = await ask();
      this.#setLocked(false);
      if (!page.ending.aborted) conclude(result, activeElement);
    });
  }

  #conclude(answers: readonly Answer[], focused: Element | null, source: string): void {
    const isConfirmed = ({ status }: Answer) => outcomeOf(status) === 'confirmed';
    const areConfirmed = answers.every(isConfirmed);
    const { system } = this.#config.page;
    if (!areConfirmed && system) void checkSession(system); // the next sign of life may be a minute away
    this.#enter(areConfirmed ? 'stored' : 'refused');
    for (const { change } of answers.filter(isConfirmed)) change.onConfirmed();
    this.#config.onSettled?.();
    settleFocus(this.#config.page.container, focused); // an alert gives it back to where it was
    for (const { change, last, status } of answers.filter((answer) => !isConfirmed(answer))) {
      const isRefused = outcomeOf(status) === 'refused';
      if (isRefused) this.#config.onRefused?.(describeFailure(status, last.failureText));
      tellOfFailure(status, `${source}\n${last.failureText}`);
      void this.#learn(change, last.order, isRefused);
    }
  }

  /** Without a confirmation, only what the recorder has stored tells what came of an order. */
  async #learn({ readAgain }: Change, order: Order, isRefused: boolean): Promise<void> {
    await order.untilStored();
    await readAgain();
    if (isRefused) order.end('refused');
  }

  #enter(state: FormState): void {
    this.#state = state;
    if (this.isEdited && !this.#config.page.ending.aborted) unsavedForms.add(this);
    else unsavedForms.delete(this);
    this.#config.onState?.(state);
  }

  #setLocked(isLocked: boolean): void {
    for (const element of this.#config.locked) {
      element.inert = isLocked;
      element.ariaBusy = `${isLocked}`;
    }
  }
}

async function sendSteps(change: Change): Promise<Answer> {
  const { next } = change;
  const status = await answerTo(change);
  if (!next || !status.success) return { change, last: change, status };
  return { change, last: next, status: await answerTo(next) };
}

async function answerTo({ send, order }: Step): Promise<ResponseStatus> {
  const status = await new Promise<ResponseStatus>(send);
  order.end(outcomeOf(status) === 'confirmed' ? 'confirmed' : 'unanswered');
  return status;
}
