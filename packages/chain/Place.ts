import { steadyNow } from './steadyNow';

/** In which order questions have their turns: `urgent` is what somebody waits for, and `renewal` what is known already. */
export const ranks = ['urgent', 'load', 'logIn', 'detail', 'renewal'] as const;
/** What leaves `atOnce`, as a command does, takes no turn. Pictures and questions alternate. */
export type Rank = (typeof ranks)[number] | 'atOnce' | 'picture';

/** What a request asks for, and whom. */
export type Matter = {
  /** The recorder by its session, or several by theirs; empty for the web service itself. */
  readonly recorder: string;
  /** What is asked about, such as one list of the recorder, or one of its cameras. */
  readonly thing: string;
  readonly rank: Rank;
  /** It may do so, as a search may, and is never cut off. */
  readonly takesLong?: boolean | undefined;
  /** It opens something, such as a session. Each attempt leaves one behind, or brings an account nearer to being locked. */
  readonly opens?: boolean | undefined;
  /** It is given up once one of its recorders is silent, also where it has left at once. Questions always are. */
  readonly endsInSilence?: boolean | undefined;
  /** Is called when its time begins to run: with its first turn, or once it is known to wait for a silent recorder. */
  readonly onTurn?: (() => void) | undefined;
};

/** Milliseconds after which a renewal counts as a detail: over a narrow road, polls would take every turn before it. */
const LONGEST_RENEWAL_WAIT = 10_000;

/** The place of one request in the line. It may have several turns, until one is answered. */
export class Place {
  /** While it has a turn. */
  connection: AbortController | undefined;
  sentAt = 0;
  /** Its answer has begun to arrive, which takes a while on a slow network. */
  isArriving = false;
  /** Why its turn has ended early: its connection was needed for others, or nobody wants the answer. */
  end: 'cutOff' | 'givenUp' | undefined;
  /** Ends the wait for its answer. */
  stopClock: () => void = () => {};
  enter: (connection: AbortController) => void = () => {};
  refuse: (reason: unknown) => void = () => {};
  readonly #askedAt = steadyNow();
  #hasTime = false;

  constructor(readonly matter: Matter) {}

  /** As which it counts by now. */
  get presentRank(): Rank {
    const { rank } = this.matter;
    const hasWaited = steadyNow() - this.#askedAt >= LONGEST_RENEWAL_WAIT;
    return rank === 'renewal' && hasWaited ? 'detail' : rank;
  }

  /** What may take long keeps its turn, and so does what is arriving. */
  get mayBeCutOff(): boolean {
    return !this.matter.takesLong && !this.isArriving;
  }

  /** Its turn has come. Gives what cuts the connection. */
  begin(): AbortController {
    const connection = new AbortController();
    this.connection = connection;
    this.sentAt = steadyNow();
    this.isArriving = false;
    this.end = undefined;
    this.startTime();
    return connection;
  }

  startTime(): void {
    if (this.#hasTime) return;
    this.#hasTime = true;
    this.matter.onTurn?.();
  }

  cutOff(): void {
    if (!this.mayBeCutOff) return;
    this.end ??= 'cutOff';
    this.connection?.abort();
  }

  giveUp(reason: unknown): void {
    this.end = 'givenUp';
    this.refuse(reason);
    this.connection?.abort(reason);
  }
}
