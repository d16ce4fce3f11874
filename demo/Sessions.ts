import { randomUUID } from 'node:crypto';
import type { Search } from './Search';
import type { Secrets } from './Secrets';
import type { Recorder, UserGroup } from './site/records';
import type { SearchKind } from './steering';

export type Session = {
  id: string;
  recorder: Recorder;
  username: string;
  group: UserGroup;
  address: string;
  lastUse: number;
  /** The session that has opened this one: it is in use while this one is, and takes this one with it. */
  parent?: Session;
  /** Makes it a session on recordings, and no log-in. */
  search?: Search;
};

/** Something that uses a session all the time, and ends with it. */
type Keeper = { id: string; onEnd: () => void };

/** Who is logged in to which recorder. */
export class Sessions {
  readonly #open = new Map<string, Session>();
  readonly #opened = new Map<Recorder, number>();
  readonly #keepers = new Set<Keeper>();

  /**
   * @param idleTime how long a session lives without a request, in milliseconds
   * @param hasLongIds makes every id a random one, as newer recorders do
   */
  constructor(
    readonly idleTime: number,
    private readonly secrets: Secrets,
    private readonly hasLongIds: boolean,
  ) {}

  open(session: Omit<Session, 'id' | 'lastUse'>): Session {
    const id = this.hasLongIds ? randomUUID() : this.#createShortId(session.recorder);
    this.secrets.remember(id);
    const opened = { ...session, id, lastUse: Date.now() };
    this.#open.set(id, opened);
    return opened;
  }

  #createShortId(recorder: Recorder): string {
    const earlier = this.#opened.get(recorder) ?? 0;
    this.#opened.set(recorder, earlier + 1);
    return `0x${(recorder.firstSession + earlier * 256).toString(16)}`;
  }

  /** A session that still holds; asking for it counts as use. */
  use(id: string): Session | undefined {
    this.#endIdle();
    const session = this.#open.get(id);
    for (let used = session; used; used = used.parent) used.lastUse = Date.now();
    return session;
  }

  /** The id of the recorder that a session is open on. Asking for it doesn't count as use. */
  recorderOf(id: string): number | undefined {
    return this.#open.get(id)?.recorder.id;
  }

  /** Keeps a session from being idle until the returned function is called, and tells when it is ended all the same. */
  keep(id: string, onEnd: () => void): () => void {
    const keeper = { id, onEnd };
    this.#keepers.add(keeper);
    return () => {
      this.use(id);
      this.#keepers.delete(keeper);
    };
  }

  on(recorder: Recorder): Session[] {
    this.#endIdle();
    return [...this.#open.values()].filter((session) => session.recorder === recorder && !session.search);
  }

  countLogins(): number {
    this.#endIdle();
    return [...this.#open.values()].filter(({ search }) => !search).length;
  }

  countSearches(): Record<SearchKind, number> {
    this.#endIdle();
    const count = (kind: SearchKind) =>
      [...this.#open.values()].filter(({ search }) => search?.kind === kind).length;
    return { search: count('search'), metadata: count('metadata'), thumbnails: count('thumbnails') };
  }

  end(id: string): void {
    if (!this.#open.delete(id)) return;
    for (const { onEnd } of this.#keepersOf(id)) onEnd();
    for (const child of this.#open.values()) if (child.parent?.id === id) this.end(child.id);
  }

  /** Ends all that goes on with a recorder, searches included. */
  endOn(recorder: Recorder): void {
    for (const session of this.#open.values()) if (session.recorder === recorder) this.end(session.id);
    this.endWithoutLogin(recorder);
  }

  /** Ends what those use who need no log-in: they name the recorder itself, and not a session. */
  endWithoutLogin({ id }: Recorder): void {
    for (const { onEnd } of this.#keepersOf(`${id}`)) onEnd();
  }

  endAll(): void {
    for (const id of this.#open.keys()) this.end(id);
  }

  #endIdle(): void {
    for (const [id, { lastUse }] of this.#open) {
      if (Date.now() - lastUse > this.idleTime && this.#keepersOf(id).length === 0) this.end(id);
    }
  }

  #keepersOf(id: string): Keeper[] {
    return [...this.#keepers].filter((keeper) => keeper.id === id);
  }
}
