import type { Place } from './Place';
import { steadyNow } from './steadyNow';

/** Milliseconds without an answer that make a recorder silent. On a slow network, it is the time of so many usual answers. */
const PATIENCE = { least: 3000, answers: 3, most: 10_000 };

/** Milliseconds without any answer that only the network can explain: recorders that hang leave their turns to others sooner. */
const OUTAGE = 3 * PATIENCE.least;

/** Milliseconds within which somebody answers at any host that is there: all recorders are asked for signs of life once a minute. */
const SIGN_OF_LIFE = 90_000;

/** That of a recorder, or of one thing that it is asked about. */
export type Silence = {
  readonly since: number;
  /** Nobody else had answered, either. */
  readonly isGeneral: boolean;
  triedAt: number;
};

/** Who answers at a host, and who doesn't. */
export class Silences {
  /** By recorder or thing. The name of a thing begins with its recorder. */
  readonly #silences = new Map<string, Silence>();
  /** When each recorder has answered last. */
  readonly #heard = new Map<string, number>();
  /** When anybody has. */
  #heardAt = Number.NEGATIVE_INFINITY;
  /** Since when the connections to each recorder have failed. */
  readonly #failing = new Map<string, number>();
  /** Milliseconds that an answer takes. */
  #delay = 0;
  readonly #onReturn: (recorder: string) => void;

  /** @param onReturn hears of each recorder that answers after a silence */
  constructor(onReturn: (recorder: string) => void) {
    this.#onReturn = onReturn;
  }

  /** Milliseconds for which an answer is awaited. */
  get patience(): number {
    return Math.min(Math.max(PATIENCE.least, PATIENCE.answers * this.#delay), PATIENCE.most);
  }

  /** That to which a request belongs. */
  find({ matter: { recorder, thing } }: Place): Silence | undefined {
    return this.#silences.get(recorder) ?? this.#silences.get(thing);
  }

  /** That of a recorder, and those of what it is asked about. */
  list(recorder: string): Silence[] {
    return this.#keysOf(recorder).flatMap((key) => this.#silences.get(key) ?? []);
  }

  isSilent(recorder: string): boolean {
    return this.#silences.has(recorder);
  }

  /** Whether others answer, and so the host is there. Who isn't asked for anything tells nothing. */
  isAloneSilent(recorder: string): boolean {
    const { since = Number.POSITIVE_INFINITY } = this.#silences.get(recorder) ?? {};
    return this.#heardAt >= Math.max(since, steadyNow() - SIGN_OF_LIFE);
  }

  /** The answer to a request begins to arrive. */
  endWith({ sentAt, matter: { recorder, thing, takesLong } }: Place): void {
    if (!takesLong) this.#delay = (3 * this.#delay + steadyNow() - sentAt) / 4;
    this.endGeneral();
    this.noteSign(recorder);
    this.#failing.delete(recorder);
    this.#silences.delete(thing);
    this.#end(recorder);
  }

  /** Something comes from a recorder. */
  noteSign(recorder: string): void {
    this.#heardAt = steadyNow();
    this.#heard.set(recorder, this.#heardAt);
  }

  /** Where all were silent, one answer speaks for all. */
  endGeneral(): void {
    for (const [key, silence] of this.#silences) if (this.isGeneral(silence)) this.#end(key);
  }

  /** Whether the network may be at fault, and what was sent is lost. */
  isGeneral({ isGeneral, since }: Silence): boolean {
    return isGeneral || (this.isCutOff && since > this.#heardAt);
  }

  /** Whether nobody answers any more. */
  get isCutOff(): boolean {
    return steadyNow() - this.#heardAt > OUTAGE;
  }

  /** When a recorder has answered last; before all others if never. */
  getLastSign(recorder: string): number {
    return this.#heard.get(recorder) ?? Number.NEGATIVE_INFINITY;
  }

  /**
   * A request has had no answer in time.
   * @returns `lost` where nobody else had one either, so that it should be sent again
   */
  note({ sentAt, matter: { recorder, thing, rank } }: Place): 'silent' | 'lost' {
    const now = steadyNow();
    const heardAt = this.#heard.get(recorder);
    const isPicture = rank === 'picture';
    // Cameras may hang by themselves, and a few of them have all the turns. So their recorder, once heard, counts as silent only
    // when the next ones hang as well.
    const isFirstPicture = isPicture && !this.list(recorder).some(({ since }) => since <= sentAt);
    const isWhole = heardAt === undefined || (heardAt < sentAt && !isFirstPicture);
    const isLost = isWhole && heardAt !== undefined && this.#heardAt < sentAt;
    const isGeneral = isLost && !isPicture;
    this.#begin(isWhole ? recorder : thing, { since: now, triedAt: sentAt, isGeneral });
    if (!isLost) return 'silent';
    this.#delay = Math.max(this.#delay, Math.min(now - sentAt, PATIENCE.most)); // the network may be just slow
    return 'lost';
  }

  /** The connection of a request has failed. Whoever can't be reached for a while is as silent as one that hangs. */
  noteFailure({ sentAt, matter: { recorder } }: Place): void {
    if ((this.#heard.get(recorder) ?? Number.NEGATIVE_INFINITY) >= sentAt) return;
    const now = steadyNow();
    const since = this.#failing.get(recorder) ?? sentAt;
    this.#failing.set(recorder, since);
    if (now - since < PATIENCE.least) return;
    this.#begin(recorder, { since: now, triedAt: now, isGeneral: this.#heardAt < since });
  }

  /** Nobody asks the recorder any more under this session. */
  forget(recorder: string): void {
    for (const key of this.#keysOf(recorder)) this.#silences.delete(key);
    this.#heard.delete(recorder);
    this.#failing.delete(recorder);
  }

  #begin(key: string, silence: Silence): void {
    if (!this.#silences.has(key)) this.#silences.set(key, silence);
  }

  #end(recorder: string): void {
    if (this.#silences.delete(recorder)) this.#onReturn(recorder);
  }

  #keysOf(recorder: string): string[] {
    return [...this.#silences.keys()].filter((key) => `${key} `.startsWith(`${recorder} `));
  }
}
