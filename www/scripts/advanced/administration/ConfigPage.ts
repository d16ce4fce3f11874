import type { SystemRecord } from '../core/records';
import { getSystem } from '../state/queries';

export type PageHandler = (until: AbortSignal) => void;

/** Why a page is hidden: the user has left it, or waits there for its system, which the web service doesn't list. */
type Absence = 'left' | 'waiting';

/**
 * A page of the configuration, or a tab of one, from its first showing until its system is logged out. It counts as shown
 * only while the user can see it, so whatever costs requests belongs into `whileShown`. What was typed and ticked stays in a
 * hidden page, but for passwords once the user has left it: somebody else may sit there when it comes back.
 */
export class ConfigPage {
  readonly #ending = new AbortController();
  readonly #handlers: PageHandler[] = [];
  readonly #leaveHandlers: (() => void)[] = [];
  #showing: AbortController | undefined;
  #absence: Absence | undefined;
  /** How many changes are about to be sent. */
  #pending = 0;
  /** What the page is about, besides its system: such as a device and one of its cameras. Each showing brings the newest records. */
  parameters: readonly unknown[] = [];

  constructor(
    readonly name: string,
    readonly container: HTMLElement,
    readonly systemId?: string,
  ) {}

  /** The page's system as it is known now. */
  get system(): SystemRecord | undefined {
    return this.systemId === undefined ? undefined : getSystem(this.systemId);
  }

  /** Aborted when the page goes for good, with all its timers and dialogs. */
  get ending(): AbortSignal {
    return this.#ending.signal;
  }

  /** Aborted when the page is hidden. */
  get showing(): AbortSignal | undefined {
    return this.#showing?.signal;
  }

  get isShown(): boolean {
    return this.#showing !== undefined;
  }

  /** Whether the user has it before them. One that they have left counts as shown until its changes have ended. */
  get isSeen(): boolean {
    return this.isShown && this.#absence === undefined;
  }

  /** Calls back each time the page is shown, with a signal that is aborted when it is hidden. */
  whileShown(handler: PageHandler): void {
    this.#handlers.push(handler);
    if (this.#showing) handler(this.#showing.signal);
  }

  /** Calls back each time the user has left the page. */
  onLeft(handler: () => void): void {
    this.#leaveHandlers.push(handler);
  }

  /**
   * Has a change carried out, with all that is read before. If the user leaves meanwhile, the page counts as shown until then.
   * The browser asks before it closes the client: a change would end with the step that is on its way.
   */
  async finish(change: () => Promise<void>): Promise<void> {
    const pending = new AbortController();
    window.addEventListener('beforeunload', (event) => event.preventDefault(), { signal: pending.signal });
    this.#pending++;
    try {
      await change();
    } finally {
      pending.abort();
      this.#pending--;
      if (this.#absence) this.hide(this.#absence);
    }
  }

  show(): void {
    this.#absence = undefined;
    if (this.#showing || this.#ending.signal.aborted) return;
    const showing = new AbortController();
    this.#showing = showing;
    for (const handler of this.#handlers) handler(showing.signal);
  }

  hide(absence: Absence = 'left'): void {
    this.#absence = absence;
    if (this.#pending > 0) return;
    this.#endShowing();
    if (absence === 'left') for (const handler of this.#leaveHandlers) handler();
  }

  #endShowing(): void {
    const showing = this.#showing;
    this.#showing = undefined;
    showing?.abort();
  }

  end(): void {
    this.#endShowing();
    this.#ending.abort();
    this.container.remove();
  }
}

/** The script of a page or tab: it is started once for each of its containers, when the markup is in it. */
export type PageScript = (page: ConfigPage) => void;
