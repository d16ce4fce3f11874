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
    const session = this.#open.get(id);
    if (!session) return undefined;
    if (Date.now() - session.lastUse > IDLE_TIME) {
      this.#open.delete(id);
      return undefined;
    }
    session.lastUse = Date.now();
    return session;
  }

  on(recorder: Recorder): Session[] {
    return [...this.#open.values()].filter((session) => session.recorder === recorder);
  }

  end(id: string): void {
    this.#open.delete(id);
  }

  endAll(): void {
    this.#open.clear();
  }
}
