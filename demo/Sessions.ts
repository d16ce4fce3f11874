import type { Recorder, UserGroup } from './site/records';

/** How long a session lives without a request, in milliseconds. */
const IDLE_TIME = 15 * 60_000;

export type Session = {
  id: string;
  recorder: Recorder;
  username: string;
  group: UserGroup;
  address: string;
  lastUse: number;
};

/** Who is logged in to which recorder. */
export class Sessions {
  readonly #open = new Map<string, Session>();
  readonly #opened = new Map<Recorder, number>();

  open(session: Omit<Session, 'id' | 'lastUse'>): Session {
    const { recorder } = session;
    const earlier = this.#opened.get(recorder) ?? 0;
    this.#opened.set(recorder, earlier + 1);
    const id = `0x${(recorder.firstSession + earlier * 256).toString(16)}`;
    const opened = { ...session, id, lastUse: Date.now() };
    this.#open.set(id, opened);
    return opened;
  }

  /** A session that still holds; asking for it counts as use. */
  use(id: string): Session | undefined {
    this.#endIdle();
    const session = this.#open.get(id);
    if (session) session.lastUse = Date.now();
    return session;
  }

  on(recorder: Recorder): Session[] {
    this.#endIdle();
    return [...this.#open.values()].filter((session) => session.recorder === recorder);
  }

  end(id: string): void {
    this.#open.delete(id);
  }

  endAll(): void {
    this.#open.clear();
  }

  #endIdle(): void {
    for (const [id, { lastUse }] of this.#open) if (Date.now() - lastUse > IDLE_TIME) this.end(id);
  }
}
