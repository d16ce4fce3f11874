import { type Place, type Rank, ranks } from './Place';
import { runOutOfTime } from './runOutOfTime';
import { Silences } from './Silences';
import { steadyNow } from './steadyNow';

/** A browser has six connections to a host. Two stay free, so that a command never waits. */
const TURNS = 4;

/**
 * Milliseconds for which a silent one is tried while others wait for the same, and in which all have been tried once. So each is
 * heard within a minute of its return, and a slow one gets the time that there is.
 */
const TRIAL = { least: 10_000, most: 30_000, round: 60_000 };

/**
 * Where all that can wait has its turn at one host. Many recorders stand behind it, and some may hang: those share one turn, each
 * with its most urgent request, until that is answered. So do the single lists and cameras that hang at others.
 */
export class HostLine {
  readonly silences: Silences;
  readonly #waiting: Place[] = [];
  readonly #sent = new Set<Place>();
  /** What has left at once, and ends as soon as one of its recorders is silent. */
  readonly #shared = new Set<Place>();
  /** Those by which the silent are tried: one of a recorder, and one of a single thing. */
  readonly #trials = new Set<Place>();
  /** Whether the last trial was given to whoever has answered last. */
  #isForLastHeard = false;
  #lastWasPicture = false;
  /** Whether the last question was for what is known already. */
  #lastWasRenewal = false;

  /** @param onReturn hears of each recorder that answers after a silence */
  constructor(onReturn: (recorder: string) => void) {
    this.silences = new Silences(onReturn);
  }

  /** For what leaves at once. Gives what cuts the connection. */
  pass(place: Place): AbortController {
    if (place.matter.endsInSilence) this.#shared.add(place);
    return place.begin();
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
    place.stopClock();
    place.isArriving = true;
    this.#trials.delete(place);
    const isLost = (other: Place) => other.sentAt < place.sentAt && this.#isInGeneralSilence(other);
    const lost = [...this.#sent].filter(isLost);
    this.silences.endWith(place);
    for (const other of lost) other.cutOff(); // it is sent again
    for (const trial of this.#trials) if (!this.silences.find(trial)) this.#trials.delete(trial);
    this.#advance();
  }

  leave(place: Place): void {
    place.stopClock();
    place.connection = undefined;
    this.#sent.delete(place);
    this.#shared.delete(place);
    this.#trials.delete(place);
    // Whoever gets the answer may have something more urgent to ask than those who wait.
    queueMicrotask(() => this.#advance());
  }

  giveUp(place: Place, reason: unknown): void {
    const index = this.#waiting.indexOf(place);
    if (index !== -1) this.#waiting.splice(index, 1);
    const silence = this.#trials.has(place) ? this.silences.find(place) : undefined;
    // Its owner had waited for the turn, and had too little time left to learn anything: the next request has a whole one.
    if (silence && steadyNow() - silence.triedAt < this.silences.patience)
      silence.triedAt = Number.NEGATIVE_INFINITY;
    place.giveUp(reason);
  }

  /** Nobody wants the answers of a recorder any more. What may have opened something is heard, so that it can be closed. */
  giveUpAll(recorder: string, reason: unknown): void {
    const isOpening = (place: Place) => place.matter.opens && this.#sent.has(place);
    for (const place of [...this.#waiting, ...this.#sent])
      if (place.matter.recorder === recorder && !isOpening(place)) this.giveUp(place, reason);
    this.silences.forget(recorder);
  }

  /** Tries a silent recorder at once, since somebody needs it; without one, what a change of the network may have lost. */
  tryAnew(recorder?: string): void {
    const { silences } = this;
    const silent = [...this.#sent].filter((place) => silences.find(place));
    if (recorder === undefined) {
      silences.endGeneral();
      for (const place of silent) place.cutOff();
      return;
    }
    const own = silences.list(recorder);
    if (own.length === 0) return;
    for (const silence of own) silence.triedAt = Number.NEGATIVE_INFINITY;
    const isLost = ({ matter, sentAt }: Place) =>
      matter.recorder === recorder && steadyNow() - sentAt >= silences.patience;
    for (const place of silent.filter(isLost)) place.cutOff();
    for (const trial of this.#trials) if (trial.matter.recorder !== recorder) this.#endTrial(trial);
  }

  #advance(): void {
    for (let next = this.#chooseNext(); next; next = this.#chooseNext()) {
      this.#waiting.splice(this.#waiting.indexOf(next), 1);
      this.#sent.add(next);
      this.#begin(next);
    }
    for (const place of this.#waiting) if (this.silences.find(place)) place.startTime();
    this.#makeRoom();
  }

  #chooseNext(): Place | undefined {
    if (this.#sent.size >= TURNS) return undefined;
    // One turn always stays free of what may take long.
    const long = [...this.#sent].filter((place) => place.matter.takesLong || this.#trials.has(place));
    const mayTakeLong = long.length < TURNS - 1;
    const trial = mayTakeLong ? this.#chooseTrial() : undefined;
    if (trial) return trial;
    const ready = this.#waiting.filter(
      (place) => !this.silences.find(place) && (mayTakeLong || !place.matter.takesLong),
    );
    const picture = ready.find(isPicture);
    const questions = ready.filter((place) => !isPicture(place));
    // Hundreds of renewals may have waited for ten seconds. Whoever asks for something new has every other turn.
    const others = this.#lastWasRenewal ? questions.filter((place) => !isRenewal(place)) : [];
    const question = chooseByRank(others) ?? chooseByRank(questions);
    return this.#lastWasPicture ? (question ?? picture) : (picture ?? question);
  }

  /** The most urgent request of the silent one that is due. What may take long tells little. */
  #chooseTrial(): Place | undefined {
    const silent = this.#waiting.filter((place) => this.silences.find(place) && !this.#findRival(place));
    if (silent.length === 0) return undefined;
    const rankOf = this.#rankTrials();
    const first = Math.min(...silent.map(rankOf));
    const due = silent.filter((place) => rankOf(place) === first);
    return chooseByRank(due.filter(({ matter }) => !matter.takesLong)) ?? due[0];
  }

  /**
   * The one whose last trial is longest ago goes first. Where nobody answers any more, every other trial is for whoever did so last:
   * they tell first that the network is back.
   */
  #rankTrials(): (place: Place) => number {
    const { silences } = this;
    this.#isForLastHeard = silences.isCutOff && !this.#isForLastHeard;
    return this.#isForLastHeard
      ? ({ matter }) => -silences.getLastSign(matter.recorder)
      : (place) => silences.find(place)?.triedAt ?? 0;
  }

  #begin(place: Place): void {
    place.enter(place.begin());
    this.#lastWasPicture = isPicture(place);
    if (!isPicture(place)) this.#lastWasRenewal = isRenewal(place);
    if (this.silences.find(place)) this.#try(place);
    else if (!place.matter.takesLong)
      place.stopClock = runOutOfTime(this.silences.patience, () => this.#noteSilence(place));
  }

  /** Silent ones keep their turns until others need them, since a slow recorder may yet answer. A log-in does so longest. */
  #makeRoom(): void {
    const isNeeded = this.#sent.size >= TURNS && this.#waiting.some((place) => !this.silences.find(place));
    if (!isNeeded) return;
    const isSpare = (place: Place) =>
      place.mayBeCutOff && !this.#trials.has(place) && this.silences.find(place);
    const spare = [...this.#sent].filter(isSpare);
    (spare.find(({ matter }) => !matter.opens) ?? spare[0])?.cutOff();
  }

  #noteSilence(place: Place): void {
    const { recorder, opens } = place.matter;
    for (const { isArriving, matter } of this.#sent) if (isArriving) this.silences.noteSign(matter.recorder);
    const isLost = this.silences.note(place) === 'lost';
    const rival = this.#findRival(place);
    if (this.silences.isSilent(recorder)) this.#refuseAllWith(recorder);
    if (isLost) place.cutOff();
    else if (!rival || (opens && !rival.matter.opens)) this.#try(place);
    this.#advance();
  }

  /** A request for several recorders hangs with any of them. It fails, so that whoever has sent it can do without this one. */
  #refuseAllWith(silent: string): void {
    for (const place of [...this.#waiting, ...this.#sent, ...this.#shared]) {
      const { recorder } = place.matter;
      if (recorder === silent || !recorder.split(' ').includes(silent)) continue;
      this.silences.forget(recorder);
      this.#trials.delete(place);
      this.giveUp(place, new DOMException('A recorder is silent.', 'AbortError'));
    }
  }

  /** Gives a request the turn that it shares with its rivals, until one of them is due. */
  #try(place: Place): void {
    const silence = this.silences.find(place);
    if (!silence) return;
    const rival = this.#findRival(place);
    rival?.stopClock();
    if (rival) this.#trials.delete(rival);
    this.#trials.add(place);
    silence.triedAt = steadyNow();
    const look = () => {
      const isNext = (other: Place) => this.silences.find(other) !== silence && this.#isLike(place, other);
      const others = new Set(
        this.#waiting.filter(isNext).flatMap((other) => this.silences.find(other) ?? []),
      );
      const isHurried = this.silences.isCutOff && !place.matter.opens;
      const time = isHurried ? TRIAL.least : Math.min(TRIAL.most, TRIAL.round / (others.size + 1));
      if (others.size > 0 && steadyNow() - silence.triedAt >= time) this.#endTrial(place);
      else place.stopClock = runOutOfTime(TRIAL.least, look);
    };
    place.stopClock = runOutOfTime(TRIAL.least, look);
  }

  #endTrial(trial: Place): void {
    trial.stopClock();
    trial.cutOff();
    if (!trial.matter.takesLong) return;
    this.#trials.delete(trial); // it keeps its turn, beside the next trial
    this.#advance();
  }

  /** The one that has the turn for which a silent request waits. */
  #findRival(place: Place): Place | undefined {
    return [...this.#trials].find((trial) => trial !== place && this.#isLike(trial, place));
  }

  /** Whether the recorders of both are silent, or both are single things that hang. */
  #isLike(one: Place, other: Place): boolean {
    const { silences } = this;
    return silences.isSilent(one.matter.recorder) === silences.isSilent(other.matter.recorder);
  }

  #isInGeneralSilence(place: Place): boolean {
    const silence = this.silences.find(place);
    return silence !== undefined && this.silences.isGeneral(silence);
  }
}

const isPicture = ({ matter }: Place): boolean => matter.rank === 'picture';
const isRenewal = ({ matter }: Place): boolean => matter.rank === 'renewal';

function chooseByRank(places: readonly Place[]): Place | undefined {
  const order: readonly Rank[] = ranks;
  const rankOf = ({ presentRank }: Place) => order.indexOf(presentRank);
  const best = Math.min(...places.map(rankOf));
  return places.find((place) => rankOf(place) === best);
}
