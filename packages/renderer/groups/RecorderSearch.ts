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

  /** Tells whether it worked. The signal takes it back only while it waits for its turn. */
  setSpeed(speed: number, signal?: AbortSignal): Promise<boolean> {
    const path = `${searchPaths.speed}/${Math.round(speed * NORMAL_SPEED)}`;
    return this.#command(`${path}?search_id=${this.id}`, signal);
  }

  step(direction: 1 | -1): Promise<boolean> {
    const path = `${searchPaths.step}/${direction > 0 ? '+1' : '-1'}`;
    return this.#command(`${path}?search_id=${this.id}&output=json`);
  }

  /** None when it can't be had. */
  readTime(signal: AbortSignal): Promise<SearchTime | undefined> {
    const address = `${this.host}${searchPaths.time}?search_id=${this.id}&output=json`;
    const read = async (response: Response) => parseTime(await response.text());
    return request(address, { timeout: PATIENCE.silence, signal, rank: 'urgent' }, read).catch(
      () => undefined,
    );
  }

  #command(path: string, signal?: AbortSignal): Promise<boolean> {
    const send = async () => {
      signal?.throwIfAborted();
      // Never given up, not even with the page: it might arrive all the same, after the next one.
      const options = { timeout: PATIENCE.silence, rank: 'atOnce', keepalive: true } as const;
      await request(this.host + path, options, (response) => response.text());
      return true;
    };
    const command = this.#lastCommand.then(send).catch(() => false);
    this.#lastCommand = command;
    return command;
  }
}

const TIME = /\d{4}-\d\d-\d\dT[\d:]{8}(\.\d+)?Z/;

/** The reply is a record or, from the oldest web services, the bare date text. */
function parseTime(reply: string): SearchTime | undefined {
  const record: { timeWithMs?: unknown; time?: unknown } = reply.startsWith('{')
    ? JSON.parse(reply)
    : { time: reply };
  const [exact] = TIME.exec(`${record.timeWithMs}`) ?? [];
  const [text, fraction] = TIME.exec(`${record.time}`) ?? [];
  const time = Date.parse(exact ?? text ?? '');
  if (Number.isNaN(time)) return undefined;
  return { time, precision: exact || fraction ? 1 : 1000 };
}
