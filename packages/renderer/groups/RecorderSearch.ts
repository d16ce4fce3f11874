import { request } from '../network/request';
import { PATIENCE } from '../tuning';
import { searchPaths } from './searchPaths';

/** Where a search stands, in milliseconds since 1970; the oldest web services tell whole seconds only. */
export type SearchTime = { time: number; precision: number };

/** The speed at which a search plays as it happened. */
const NORMAL_SPEED = 100;

/** A search on a recorder behind an older web service. Its commands arrive in the order in which they were given. */
export class RecorderSearch {
  #lastCommand: Promise<unknown> = Promise.resolve();

  constructor(
    readonly host: string,
    readonly id: string | number,
  ) {}

  /** Tells whether it worked. Once sent, a command isn't taken back: it could then overtake the next one. */
  setSpeed(speed: number, signal?: AbortSignal): Promise<boolean> {
    return this.#command(
      `${searchPaths.speed}/${Math.round(speed * NORMAL_SPEED)}?search_id=${this.id}`,
      signal,
    );
  }

  step(direction: 1 | -1, signal: AbortSignal): Promise<boolean> {
    return this.#command(
      `${searchPaths.step}/${direction > 0 ? '+1' : '-1'}?search_id=${this.id}&output=json`,
      signal,
    );
  }

  /** None when it can't be had. */
  readTime(signal: AbortSignal): Promise<SearchTime | undefined> {
    const address = `${this.host}${searchPaths.time}?search_id=${this.id}&output=json`;
    const read = async (response: Response) => parseTime(await response.text());
    return request(address, { timeout: PATIENCE.silence, signal }, read).catch(() => undefined);
  }

  #command(path: string, signal: AbortSignal | undefined): Promise<boolean> {
    const send = async () => {
      signal?.throwIfAborted();
      // Kept alive, so that the last one also stops the search when the page is closed.
      await request(this.host + path, { timeout: PATIENCE.silence, keepalive: !signal }, (response) =>
        response.text(),
      );
      return true;
    };
    const command = this.#lastCommand.then(send).catch(() => false);
    this.#lastCommand = command;
    return command;
  }
}

function parseTime(reply: string): SearchTime | undefined {
  const { timeWithMs, time: text = reply.trim() }: Record<string, string> = reply.startsWith('{')
    ? JSON.parse(reply)
    : {};
  const date = timeWithMs ?? text;
  const time = /^\d{4}-/.test(date) ? Date.parse(date) : Number.NaN;
  return Number.isNaN(time) ? undefined : { time, precision: timeWithMs || date.includes('.') ? 1 : 1000 };
}
