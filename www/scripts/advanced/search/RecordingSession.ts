import { askAs } from '@brinmoor/chain/wish';
import { ResponseStatus } from '../../api-v2/ResponseStatus';
import { isOverdue, isRefusal } from '../../api-v2/request/answers';
import type { Callback } from '../../api-v2/request/call';
import type { Server } from '../../api-v2/Server';
import type { RecordedInput } from '../../api-v2/server/inputs';
import { type OpenSession, openSessions } from '../systems/openSessions';
import { isThere } from './isThere';

/** What the web service has opened, how to have it closed and, where nobody asks it for anything, how to keep it open. */
type Opened = { logout(callback: Callback): void; notifyUse?(callback: Callback): void };

/** Milliseconds for which nothing is lost yet: where a web service refuses all that it has just opened, a new one is no better. */
const NEW = 5000;

/** Why a session has failed for which its recorder needs too long. */
export const OUT_OF_TIME = 'A timeout has occurred.';

/**
 * A session on the recordings of a system. It is ended exactly once: when its owner says so, before its log-in ends, or with the
 * page. One that isn't wanted any more before the web service has answered is ended by that answer, which alone names it.
 *
 * The web service refuses any question that holds something deleted. So that is left out here, for all who ask, while their
 * search keeps it for the day on which it is back.
 */
export class RecordingSession<Kind extends Opened> implements OpenSession {
  #isWanted = true;
  #opened: Kind | undefined;
  #openedAt = 0;
  #isKeeping = false;
  readonly #over: Promise<void>;
  #tellOver = () => {};

  /**
   * @param open asks about those inputs that still exist; where none does, nothing is asked
   * @param onAnswer is called once, and never after `end`. A success that has opened nothing says that there is nothing.
   */
  constructor(
    readonly server: Server,
    inputs: readonly RecordedInput[],
    open: (callback: Callback<[Kind | null]>, inputs: readonly RecordedInput[]) => void,
    onAnswer: (status: ResponseStatus, opened?: Kind) => void,
  ) {
    this.#over = new Promise((resolve) => {
      this.#tellOver = resolve;
    });
    openSessions.add(this);
    const answer = (status: ResponseStatus, opened?: Kind) => {
      this.#opened = opened;
      this.#openedAt = performance.now();
      if (!opened) this.#finish();
      else if (!this.#isWanted) this.#close();
      if (this.#isWanted)
        onAnswer(isOverdue(status) ? new ResponseStatus(false, OUT_OF_TIME) : status, opened);
    };
    const present = inputs.filter(isThere);
    try {
      // Some calls are refused before they return, when our owner doesn't know us yet.
      if (present.length > 0) {
        const take = (status: ResponseStatus, opened?: Kind | null) =>
          queueMicrotask(() => answer(status, opened ?? undefined));
        askAs({ isWanted: () => this.#isWanted }, () => open(take, present));
      } else queueMicrotask(() => answer(new ResponseStatus(true)));
    } catch {
      queueMicrotask(() => answer(new ResponseStatus(false)));
    }
  }

  /** Keeps it open while nobody uses it, and tells if the web service knows it no more. */
  keep(onLost: () => void): void {
    if (this.#isKeeping || !this.#opened?.notifyUse) return;
    this.#isKeeping = true;
    this.#opened.notifyUse((status) => {
      this.#isKeeping = false;
      const isNew = performance.now() - this.#openedAt < NEW;
      if (this.#isWanted && !isNew && isRefusal(status)) onLost();
    });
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
