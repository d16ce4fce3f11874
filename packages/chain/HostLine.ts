import { runOutOfTime } from './runOutOfTime';
import { steadyNow } from './steadyNow';

/** In which order questions have their turns: `urgent` is what somebody waits for, and `renewal` what is known already. */
const ranks = ['urgent', 'load', 'logIn', 'detail', 'renewal'] as const;
/** What leaves `atOnce`, as a command does, takes no turn. Pictures and questions alternate. */
export type Rank = (typeof ranks)[number] | 'atOnce' | 'picture';

/** A browser has six connections to a host. Two stay free, so that a command never waits. */
const TURNS = 4;

/** Milliseconds without an answer that make a recorder silent. On a slow network, it is the time of so many usual answers. */
const PATIENCE = { least: 3000, answers: 3, most: 10_000 };

/** Milliseconds for which one silent recorder is tried while others wait for the same: the first time, and at most. */
const TRIAL = { first: 10_000, most: 30_000 };

/** Milliseconds within which somebody answers at any host that is there: all recorders are asked for signs of life once a minute. */
const SIGN_OF_LIFE = 90_000;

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
  #hasTime = false;

  constructor(readonly matter: Matter) {}

  /** What may take long keeps its turn, and so does what is arriving. */
  get mayBeCutOff(): boolean {
    return !this.matter.takesLong && !this.isArriving;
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

/** That of a recorder, or of one thing that it is asked about. */
type Silence = {
  since: number;
  trials: number;
  triedAt: number;
  /** Nobody else has answered, either. Then the network may be at fault, and what was sent is lost. */
  isGeneral: boolean;
};

/**
 * Where all that can wait has its turn at one host. Many recorders stand behind it, and some may hang: those share one turn, each
 * with its most urgent request, until that is answered.
 */
export class HostLine {
  readonly #waiting: Place[] = [];
  readonly #sent = new Set<Place>();
  /** What has left at once, and ends as soon as one of its recorders is silent. */
  readonly #shared = new Set<Place>();
  /** The one by which a silent recorder is tried. */
  #trial: Place | undefined;
  /** By recorder or thing. */
  readonly #silences = new Map<string, Silence>();
  /** When each recorder has answered last. */
  readonly #heard = new Map<string, number>();
  /** Since when the connections to each recorder have failed. */
  readonly #failing = new Map<string, number>();
  /** When anybody has. */
  #heardAt = Number.NEGATIVE_INFINITY;
  /** Milliseconds that an answer takes. */
  #delay = 0;
  #lastWasPicture = false;
  readonly #onReturn: (recorder: string) => void;

  /** @param onReturn hears of each recorder that answers after a silence */
  constructor(onReturn: (recorder: string) => void) {
    this.#onReturn = onReturn;
  }

  /** For what leaves at once. Gives what cuts the connection. */
  pass(place: Place): AbortController {
    const connection = new AbortController();
    place.connection = connection;
    place.sentAt = steadyNow();
    place.isArriving = false;
    place.end = undefined;
    if (place.matter.endsInSilence) this.#shared.add(place);
    place.startTime();
    return connection;
  }

  /** Resolves when it has its turn, and rejects when it is given up. */
  takeTurn(place: Place): Promise<AbortController> {
    return new Promise((resolve, reject) => {
      place.enter = resolve;
      place.refuse = reject;
      this.#waiting.push(place);
      this.#advance();
    });
  }

  /** Its answer begins to arrive. */
  hear(place: Place): void {
    const { recorder, thing, takesLong } = place.matter;
    place.stopClock();
    place.isArriving = true;
    if (this.#trial === place) this.#trial = undefined;
    if (!takesLong) this.#delay = (3 * this.#delay + steadyNow() - place.sentAt) / 4;
    this.#noteSign(recorder);
    this.#failing.delete(recorder);
    this.#endGeneralSilence();
    this.#silences.delete(thing);
    this.#endSilence(recorder);
    this.#advance();
  }

  #noteSign(recorder: string): void {
    this.#heardAt = steadyNow();
    this.#heard.set(recorder, this.#heardAt);
  }

  /** Its connection has failed. Whoever can't be reached for a while is as silent as one that hangs. */
  fail({ end, sentAt, matter: { recorder } }: Place): void {
    if (end === 'givenUp' || (this.#heard.get(recorder) ?? Number.NEGATIVE_INFINITY) >= sentAt) return;
    const since = this.#failing.get(recorder) ?? sentAt;
    this.#failing.set(recorder, since);
    const now = steadyNow();
    if (now - since < PATIENCE.least || this.#silences.has(recorder)) return;
    this.#silences.set(recorder, { since: now, trials: 0, triedAt: now, isGeneral: this.#heardAt < since });
  }

  leave(place: Place): void {
    place.stopClock();
    place.connection = undefined;
    this.#sent.delete(place);
    this.#shared.delete(place);
    if (this.#trial === place) this.#trial = undefined;
    // Whoever gets the answer may have something more urgent to ask than those who wait.
    queueMicrotask(() => this.#advance());
  }

  giveUp(place: Place, reason: unknown): void {
    const index = this.#waiting.indexOf(place);
    if (index !== -1) this.#waiting.splice(index, 1);
    const silence = place === this.#trial ? this.#silenceOf(place) : undefined;
    // Its owner had waited for the turn, and had too little time left to learn anything: the next request has a whole one.
    if (silence && steadyNow() - silence.triedAt < PATIENCE.least) silence.triedAt = Number.NEGATIVE_INFINITY;
    place.giveUp(reason);
  }

  /** Nobody wants the answers of a recorder any more. What may have opened something is heard, so that it can be closed. */
  giveUpAll(recorder: string, reason: unknown): void {
    const isOpening = (place: Place) => place.matter.opens && this.#sent.has(place);
    for (const place of [...this.#waiting, ...this.#sent])
      if (place.matter.recorder === recorder && !isOpening(place)) this.giveUp(place, reason);
    this.#heard.delete(recorder);
    this.#failing.delete(recorder);
    this.#silences.delete(recorder);
  }

  isSilent(recorder: string): boolean {
    return this.#silences.has(recorder);
  }

  /** Whether others answer, and so the host is there. Who isn't asked for anything tells nothing. */
  isAloneSilent(recorder: string): boolean {
    const { since = Number.POSITIVE_INFINITY } = this.#silences.get(recorder) ?? {};
    return this.#heardAt >= Math.max(since, steadyNow() - SIGN_OF_LIFE);
  }

  /** Tries a silent recorder at once, since somebody needs it; without one, what a change of the network may have lost. */
  tryAnew(recorder?: string): void {
    if (recorder === undefined) {
      this.#endGeneralSilence();
      for (const place of this.#sent) if (this.#silenceOf(place)) place.cutOff();
      return;
    }
    const own = this.#silencesOf(recorder);
    if (own.length === 0) return;
    for (const silence of own) silence.triedAt = Number.NEGATIVE_INFINITY;
    const isLost = (place: Place) =>
      this.#silenceOf(place) && steadyNow() - place.sentAt >= this.#getPatience();
    for (const place of this.#sent) if (place.matter.recorder === recorder && isLost(place)) place.cutOff();
    if (this.#trial?.matter.recorder !== recorder) this.#endTrial();
  }

  #advance(): void {
    for (let next = this.#chooseNext(); next; next = this.#chooseNext()) {
      this.#waiting.splice(this.#waiting.indexOf(next), 1);
      this.#sent.add(next);
      this.#begin(next);
    }
    for (const place of this.#waiting) if (this.#silenceOf(place)) place.startTime();
    this.#makeRoom();
  }

  /** Silent ones keep their turns until others need them, since a slow recorder may yet answer. A log-in does so longest. */
  #makeRoom(): void {
    const isNeeded = this.#sent.size >= TURNS && this.#waiting.some((place) => !this.#silenceOf(place));
    if (!isNeeded) return;
    const isSpare = (place: Place) => place.mayBeCutOff && place !== this.#trial && this.#silenceOf(place);
    const spare = [...this.#sent].filter(isSpare);
    (spare.find(({ matter }) => !matter.opens) ?? spare[0])?.cutOff();
  }

  #chooseNext(): Place | undefined {
    if (this.#sent.size >= TURNS) return undefined;
    // One turn always stays free of what may take long.
    const long = [...this.#sent].filter((place) => place.matter.takesLong || place === this.#trial);
    const mayTakeLong = long.length < TURNS - 1;
    const trial = this.#trial || !mayTakeLong ? undefined : this.#chooseTrial();
    if (trial) return trial;
    const ready = this.#waiting.filter(
      (place) => !this.#silenceOf(place) && (mayTakeLong || !place.matter.takesLong),
    );
    const picture = ready.find(isPicture);
    const question = chooseByRank(ready.filter((place) => !isPicture(place)));
    return this.#lastWasPicture ? (question ?? picture) : (picture ?? question);
  }

  /** The most urgent request of the silent one whose last trial is longest ago. What may take long tells little. */
  #chooseTrial(): Place | undefined {
    const triedAt = (place: Place) => this.#silenceOf(place)?.triedAt;
    const silent = this.#waiting.filter((place) => triedAt(place) !== undefined);
    const first = Math.min(...silent.map((place) => triedAt(place) ?? 0));
    const due = silent.filter((place) => triedAt(place) === first);
    return chooseByRank(due.filter(({ matter }) => !matter.takesLong)) ?? due[0];
  }

  #begin(place: Place): void {
    const { takesLong } = place.matter;
    place.enter(this.pass(place));
    this.#lastWasPicture = isPicture(place);
    const silence = this.#silenceOf(place);
    if (silence) this.#try(place, silence);
    else if (!takesLong) place.stopClock = runOutOfTime(this.#getPatience(), () => this.#noteSilence(place));
  }

  #getPatience(): number {
    return Math.min(Math.max(PATIENCE.least, PATIENCE.answers * this.#delay), PATIENCE.most);
  }

  #noteSilence(place: Place): void {
    const { recorder, thing, opens } = place.matter;
    for (const { isArriving, matter } of this.#sent) if (isArriving) this.#noteSign(matter.recorder);
    const heardAt = this.#heard.get(recorder);
    // Cameras may hang by themselves, and a few of them have all the turns. So their recorder, once heard, counts as silent only
    // when the next ones hang as well.
    const isFirst = !this.#silencesOf(recorder).some(({ since }) => since <= place.sentAt);
    const isWhole = heardAt === undefined || (heardAt < place.sentAt && !(isPicture(place) && isFirst));
    const isAlone = isWhole && heardAt !== undefined && this.#heardAt < place.sentAt;
    const key = isWhole ? recorder : thing;
    const fresh = {
      since: steadyNow(),
      trials: 0,
      triedAt: place.sentAt,
      isGeneral: isAlone && !isPicture(place),
    };
    const silence = this.#silences.get(key) ?? fresh;
    this.#silences.set(key, silence);
    if (isWhole) this.#refuseAllWith(recorder);
    if (isAlone) {
      place.cutOff(); // it may be lost, or else the network is just slow
      this.#delay = Math.max(this.#delay, Math.min(steadyNow() - place.sentAt, PATIENCE.most));
    } else if (!this.#trial || (opens && !this.#trial.matter.opens)) this.#try(place, silence);
    this.#advance();
  }

  /** A request for several recorders hangs with any of them. It fails, so that whoever has sent it can do without this one. */
  #refuseAllWith(silent: string): void {
    for (const place of [...this.#waiting, ...this.#sent, ...this.#shared]) {
      const { recorder, thing } = place.matter;
      if (recorder === silent || !recorder.split(' ').includes(silent)) continue;
      this.#silences.delete(recorder);
      this.#silences.delete(thing);
      if (this.#trial === place) this.#trial = undefined;
      this.giveUp(place, new DOMException('A recorder is silent.', 'AbortError'));
    }
  }

  #try(place: Place, silence: Silence): void {
    this.#trial?.stopClock();
    this.#trial = place;
    silence.triedAt = steadyNow();
    silence.trials += 1;
    const end = () => {
      const isNext = (other: Place) => (this.#silenceOf(other) ?? silence) !== silence;
      if (this.#waiting.some(isNext)) this.#endTrial();
      else this.#try(place, silence);
    };
    const time = place.matter.opens ? TRIAL.most : Math.min(TRIAL.first * silence.trials, TRIAL.most);
    place.stopClock = runOutOfTime(time, end);
  }

  #endTrial(): void {
    const trial = this.#trial;
    trial?.stopClock();
    trial?.cutOff();
    if (!trial?.matter.takesLong) return;
    this.#trial = undefined; // it keeps its turn, beside the next trial
    this.#advance();
  }

  #silenceOf({ matter: { recorder, thing } }: Place): Silence | undefined {
    return this.#silences.get(recorder) ?? this.#silences.get(thing);
  }

  /** That of a recorder, and those of what it is asked about, whose names begin with it. */
  #silencesOf(recorder: string): Silence[] {
    const own = [...this.#silences].filter(([key]) => `${key} `.startsWith(`${recorder} `));
    return own.map(([, silence]) => silence);
  }

  #endSilence(recorder: string): void {
    if (this.#silences.delete(recorder)) this.#onReturn(recorder);
  }

  /** Where all were silent, one answer speaks for all. */
  #endGeneralSilence(): void {
    const isLost = this.#trial && this.#silenceOf(this.#trial)?.isGeneral;
    for (const [recorder, { isGeneral }] of this.#silences) if (isGeneral) this.#endSilence(recorder);
    if (isLost) this.#endTrial(); // it is sent again
  }
}

const isPicture = ({ matter }: Place): boolean => matter.rank === 'picture';

function chooseByRank(places: readonly Place[]): Place | undefined {
  const order: readonly Rank[] = ranks;
  const rankOf = ({ matter }: Place) => order.indexOf(matter.rank);
  const best = Math.min(...places.map(rankOf));
  return places.find((place) => rankOf(place) === best);
}
