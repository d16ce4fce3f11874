import type { Candidate } from '../engines/candidates';
import { hostOfSocket } from '../network/hostOfSocket';
import type { Setback } from '../network/StreamFailure';
import { isDoubtfulSocket, isSilentSocket, noteSilentSocket } from '../network/sockets';
import type { Source } from '../Source';
import { isLarger, type Size } from '../screen/geometry';
import { mayHaveVideoAt, rangeAfter } from '../timing/sourceTimes';
import { HEALTH, TRIAL } from '../tuning';
import { Allowance } from './Allowance';
import type { Health } from './Health';
import { Standing } from './Standing';

export type SelectSource = (sources: Source[], width: number, height: number) => Source | null | undefined;

/**
 * Why there is nothing to play: the application wants nothing of the list, or all that has video has failed. Then it was
 * `refused` where each of them was answered, `loggedOut` where a new log-in may help, and only `exhausted` where the network
 * may be at fault.
 */
export type NoChoice = 'unwanted' | 'exhausted' | 'refused' | 'loggedOut';

const withVideoAt = (candidates: readonly Candidate[], time: number): readonly Candidate[] =>
  candidates.filter(({ source }) => mayHaveVideoAt(source, time));

const sourcesOf = (candidates: readonly Candidate[]): Source[] => candidates.map(({ source }) => source);

const pathOf = (address: string): string => address.replace(/\?.*/, '');

const isSameList = (one: readonly Candidate[], other: readonly Candidate[]): boolean =>
  one.length === other.length && one.every((candidate, index) => candidate === other[index]);

/** Which candidate of one list is played, and which are set aside because they have failed. */
export class Choice {
  #standings: ReadonlyMap<Candidate, Standing>;
  readonly #select: SelectSource;
  #allowance = new Allowance();
  /** Those among which the application has chosen last. */
  #offered: readonly Candidate[] = [];
  #chosen: Candidate | undefined;
  /** For which size. */
  #surface: Size | undefined;
  /** It plays so badly that any other one is better. */
  #bad: Candidate | undefined;
  #isUnwanted: boolean;
  #hasPassedOver = false;

  constructor(candidates: readonly Candidate[], select: SelectSource) {
    this.#standings = new Map(candidates.map((candidate) => [candidate, new Standing(candidate.source)]));
    this.#select = select;
    this.#isUnwanted = candidates.length === 0;
    this.#passOver(isSilentSocket);
  }

  get chosen(): Candidate | undefined {
    return this.#chosen;
  }

  /** There is nothing in this list that the application would play. */
  get isUnwanted(): boolean {
    return this.#isUnwanted;
  }

  get #all(): readonly Candidate[] {
    return [...this.#standings.keys()];
  }

  /**
   * Asks the application which candidate to play, unless its answer still holds. Recordings may lie in several places,
   * each with gaps of its own, so the candidates are those with video at the time. Once nothing is left, the next call
   * has the whole list.
   */
  choose(surface: Size, time: number): Candidate | NoChoice {
    if (this.#isUnwanted) return 'unwanted';
    const offered = this.#findOffers(time);
    const isSameSize = surface.width === this.#surface?.width && surface.height === this.#surface.height;
    if (this.#chosen && isSameSize && isSameList(offered, this.#offered)) return this.#chosen;
    this.#offered = offered;
    this.#surface = surface;
    this.#chosen = this.#ask(this.#allowance.limit(surface, sourcesOf(offered)));
    return this.#chosen ?? this.#startOver(time);
  }

  /** Something has changed by which the application chooses, such as the speed of the network. */
  reconsider(): void {
    this.#surface = undefined;
  }

  /** Measures how a candidate plays. @param isReopened whether it has failed just now, and goes on */
  measure(candidate: Candidate, isReopened: boolean): Health {
    const standing = this.#standings.get(candidate) ?? new Standing(candidate.source);
    if (!isReopened) standing.begin();
    return standing.health;
  }

  /** Whether a candidate that has failed plays well enough to be opened once more. */
  isWorthReopening(candidate: Candidate): boolean {
    return this.#standings.get(candidate)?.health.isBad === false;
  }

  noteFrame(candidate: Candidate): void {
    // Another one is seen in its place, whether that has taken over or was opened after a failure or a rest.
    if (this.#bad && candidate !== this.#bad) this.setAside(this.#bad, 'broken');
    const isFirst = this.#standings.get(candidate)?.noteFrame();
    if (!isFirst) return; // by the next ones, the network may be another than that in which the others were silent
    for (const [{ source }, { isSilent }] of this.#standings) if (isSilent) noteSilentSocket(source.src);
  }

  /** Leaves out a candidate that has failed, until its next turn. */
  setAside(candidate: Candidate, setback: Setback): void {
    const standing = this.#standings.get(candidate);
    standing?.setAside(setback);
    if (setback === 'silent' && standing && standing.health.age > 0) this.#leaveOutLarger(candidate.source);
    if (candidate === this.#chosen) this.#chosen = undefined;
    if (candidate === this.#bad) this.#bad = undefined;
    if (setback === 'silent' && isDoubtfulSocket(candidate.source.src)) this.#passOver(isDoubtfulSocket);
  }

  /** Where a stream has begun and then dried up, the network may be too thin for it, and for whatever is larger. */
  #leaveOutLarger(source: Source): void {
    for (const [other, standing] of this.#standings)
      if (hostOfSocket(other.source.src) && isLarger(other.source, source) && !standing.isSetAside)
        standing.setAside('silent');
  }

  /** Has another candidate looked for while one plays badly. Tells whether that begins or ends now. */
  giveUpBad(candidate: Candidate): boolean {
    const health = this.#standings.get(candidate)?.health;
    if (!health || health.age < HEALTH.proof) return false;
    const isKnown = candidate === this.#bad;
    if (isKnown ? !health.isSteadyFor(HEALTH.proof) : !health.isBad) return false;
    if (!isKnown) this.#allowance.lowerTo(candidate.source, 1 / TRIAL.step);
    this.#bad = isKnown ? undefined : candidate;
    this.#chosen = undefined;
    return true;
  }

  /** Another candidate has taken over from one that played until then. */
  noteSuccession(before: Candidate, next: Candidate): void {
    this.#allowance.noteSuccession(before.source, next.source);
  }

  /** The network hasn't carried a larger stream beside the one that plays. */
  noteTooMuch({ source }: Candidate): void {
    this.#allowance.lowerTo(source);
    this.#surface = undefined;
  }

  /** Has a larger candidate tried where one plays well that doesn't fill its panel. Tells whether that begins now. */
  tryLarger(candidate: Candidate): boolean {
    const surface = this.#surface;
    const isWell = this.#standings.get(candidate)?.health.isSteadyFor(TRIAL.pause);
    const isAnother = (size: Size) => this.#ask(size) !== candidate;
    if (!surface || !isWell || !this.#allowance.raise(candidate.source, surface, isAnother)) return false;
    this.#surface = undefined;
    return true;
  }

  /** Offers again what was set aside for long enough, and tells whether there was any. */
  takeBack(): boolean {
    return [...this.#standings.values()].filter((standing) => standing.takeTurn()).length > 0;
  }

  /** There is new hope for what was set aside, and for larger streams. */
  endPauses(): void {
    this.#allowance = new Allowance();
    this.#bad = undefined;
    for (const standing of this.#standings.values()) standing.endPause();
  }

  /** When the next stretch begins that any candidate has. */
  findNextStart(time: number): number {
    const starts = this.#all.map(({ source }) => rangeAfter(source, time)?.start.getTime());
    return Math.min(...starts.map((start) => start ?? Number.POSITIVE_INFINITY));
  }

  /** Takes over what is known by now of the same streams: more of a recording, or further ones. */
  update(candidates: readonly Candidate[]): void {
    const known = new Map(this.#all.map((candidate) => [candidate.source.src, candidate]));
    const updated = candidates.map((candidate) => {
      const same = known.get(candidate.source.src);
      return same ? Object.assign(same, { source: candidate.source }) : candidate;
    });
    if (updated.some(({ source }) => !source.ranges)) this.reconsider(); // a live stream may have another size by now
    if (isSameList(updated, this.#all)) return;
    this.#isUnwanted = updated.length === 0;
    this.#standings = new Map(
      updated.map((candidate) => [
        candidate,
        this.#standings.get(candidate) ?? new Standing(candidate.source),
      ]),
    );
    if (this.#chosen && !this.#standings.has(this.#chosen)) this.#chosen = undefined;
  }

  #ask({ width, height }: Size): Candidate | undefined {
    const sources = sourcesOf(this.#offered);
    const selected = sources.length > 0 ? this.#select(sources, width, height) : undefined;
    return this.#offered.find(({ source }) => source === selected);
  }

  #findOffers(time: number): readonly Candidate[] {
    const free = this.#all.filter((candidate) => !this.#standings.get(candidate)?.isSetAside);
    const better = free.filter((candidate) => candidate !== this.#bad);
    const left = better.length > 0 ? better : free;
    const offers = withVideoAt(left, time);
    const elsewhere = offers.filter(({ source }) => !this.#isBesideSilent(source));
    if (elsewhere.length > 0) return elsewhere;
    if (offers.length > 0) return offers;
    // What alone has video then has failed: that must not pass for nothing recorded.
    if (withVideoAt(this.#all, time).length > 0) return [];
    return this.#chosen ? this.#offered : left;
  }

  /** A recorder that is silent in one format will hardly answer in another, while the cloud may have the same recording. */
  #isBesideSilent({ src, ranges }: Source): boolean {
    const isSilentThere = ([{ source }, { isSilent }]: [Candidate, Standing]) =>
      isSilent && pathOf(source.src) === pathOf(src);
    return ranges !== undefined && [...this.#standings].some(isSilentThere);
  }

  /**
   * Lets sockets that would hardly bring anything wait until something else plays. This happens once: where nothing else does,
   * each of them has its turn.
   */
  #passOver(isHopeless: (address: string) => boolean): void {
    const left = [...this.#standings].filter(([, { isSetAside }]) => !isSetAside);
    const hopeless = left.filter(([{ source }]) => isHopeless(source.src));
    if (this.#hasPassedOver || hopeless.length === 0 || hopeless.length === left.length) return;
    this.#hasPassedOver = true;
    for (const [, standing] of hopeless) standing.setAside('broken');
  }

  #startOver(time: number): NoChoice {
    const standings = [...this.#standings.values()];
    this.#isUnwanted = !standings.some(({ isSetAside }) => isSetAside);
    if (this.#isUnwanted) return 'unwanted';
    const listed = withVideoAt(this.#all, time);
    const setbacks = listed.map((candidate) => this.#standings.get(candidate)?.setback);
    this.endPauses();
    this.takeBack();
    const isAnswered = setbacks.every((setback) => setback === 'refused' || setback === 'loggedOut');
    if (setbacks.length === 0 || !isAnswered) return 'exhausted';
    return setbacks.includes('loggedOut') ? 'loggedOut' : 'refused';
  }
}
