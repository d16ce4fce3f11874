import type { Candidate } from '../engines/candidates';
import type { Source } from '../Source';
import type { Size } from '../screen/geometry';
import { mayHaveVideoAt } from '../timing/sourceTimes';

export type SelectSource = (sources: Source[], width: number, height: number) => Source | null | undefined;

const withVideoAt = (candidates: readonly Candidate[], time: number): readonly Candidate[] =>
  candidates.filter(({ source }) => mayHaveVideoAt(source, time));

const isSameList = (one: readonly Candidate[], other: readonly Candidate[]): boolean =>
  one.length === other.length && one.every((candidate, index) => candidate === other[index]);

/** Which candidate of one list is played, and which have failed. */
export class Choice {
  readonly #all: readonly Candidate[];
  readonly #select: SelectSource;
  #left: readonly Candidate[];
  /** Those among which the application has chosen last. */
  #offered: readonly Candidate[] = [];
  #chosen: Candidate | undefined;
  #isRefused: boolean;

  constructor(candidates: readonly Candidate[], select: SelectSource) {
    this.#all = this.#left = candidates;
    this.#select = select;
    this.#isRefused = candidates.length === 0;
  }

  get chosen(): Candidate | undefined {
    return this.#chosen;
  }

  /** There is nothing in this list that the application would play. */
  get isRefused(): boolean {
    return this.#isRefused;
  }

  /**
   * Asks the application which candidate to play, unless its answer still holds. Recordings may lie in several places,
   * each with gaps of its own, so the candidates are those with video at the time. Once nothing is left, the next call
   * has the whole list.
   */
  choose({ width, height }: Size, time: number): Candidate | 'refused' | 'exhausted' {
    if (this.#isRefused) return 'refused';
    const offered = this.#findOffers(time);
    if (this.#chosen && isSameList(offered, this.#offered)) return this.#chosen;
    const sources = offered.map(({ source }) => source);
    const selected = sources.length > 0 ? this.#select(sources, width, height) : undefined;
    this.#offered = offered;
    this.#chosen = offered.find(({ source }) => source === selected);
    if (this.#chosen) return this.#chosen;
    this.#isRefused = this.#left === this.#all;
    this.#left = this.#all;
    return this.#isRefused ? 'refused' : 'exhausted';
  }

  /** Takes out the chosen one, which has failed. */
  dropChosen(): void {
    this.#left = this.#left.filter((candidate) => candidate !== this.#chosen);
    this.#chosen = undefined;
  }

  /** Takes over what is known by now of the same recordings. */
  update(candidates: readonly Candidate[]): void {
    for (const [index, { source }] of candidates.entries()) {
      const known = this.#all[index];
      if (known) known.source = source;
    }
  }

  #findOffers(time: number): readonly Candidate[] {
    const offers = withVideoAt(this.#left, time);
    if (offers.length > 0) return offers;
    // What alone has video then has failed: that must not pass for nothing recorded.
    if (withVideoAt(this.#all, time).length > 0) return [];
    return this.#chosen ? this.#offered : this.#left;
  }
}
