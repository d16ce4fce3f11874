import { ResponseStatus } from '../../api-v2/ResponseStatus';
import type { Callback } from '../../api-v2/request/call';
import type { Server } from '../../api-v2/Server';
import { type OpenSession, openSessions } from '../systems/openSessions';

/** What the web service has opened, and how to have it closed. */
type Opened = { logout(callback: Callback): void };

/**
 * A session on the recordings of a system. It is ended exactly once: when its owner says so, before its log-in ends, or with the
 * page. One that isn't wanted any more before the web service has answered is ended by that answer, which alone names it.
 */
export class RecordingSession<Kind extends Opened> implements OpenSession {
  #isWanted = true;
  #opened: Kind | undefined;
  readonly #over: Promise<void>;
  #tellOver = () => {};

  /** @param onAnswer is called once, and never after `end` */
  constructor(
    readonly server: Server,
    open: (callback: Callback<[Kind | null]>) => void,
    onAnswer: (status: ResponseStatus, opened?: Kind) => void,
  ) {
    this.#over = new Promise((resolve) => {
      this.#tellOver = resolve;
    });
    openSessions.add(this);
    const answer = (status: ResponseStatus, opened?: Kind) => {
      this.#opened = opened;
      if (!opened) this.#finish();
      else if (!this.#isWanted) this.#close();
      if (this.#isWanted) onAnswer(status, opened);
    };
    try {
      // Some calls are refused before they return, when our owner doesn't know us yet.
      open((status, opened) => queueMicrotask(() => answer(status, opened ?? undefined)));
    } catch {
      queueMicrotask(() => answer(new ResponseStatus(false)));
    }
  }

  end(): Promise<void> {
    this.#isWanted = false;
    this.#close();
    return this.#over;
  }

  #close(): void {
    const opened = this.#opened;
    this.#opened = undefined;
    opened?.logout(() => this.#finish());
  }

  #finish(): void {
    openSessions.delete(this);
    this.#tellOver();
  }
}
