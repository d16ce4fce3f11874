import type { Candidate } from '../engines/candidates';
import type { Source } from '../Source';
import type { Size } from '../screen/geometry';

export type SelectSource = (sources: Source[], width: number, height: number) => Source | null | undefined;

/** Which candidate of one list is played, and which have failed. */
export class Choice {
  readonly #all: readonly Candidate[];
  readonly #select: SelectSource;
  #left: readonly Candidate[];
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

  /** Asks the application, unless it has answered already. Once nothing is left, the next call has the whole list. */
  choose({ width, height }: Size): Candidate | 'refused' | 'exhausted' {
    if (this.#isRefused) return 'refused';
    if (this.#chosen) return this.#chosen;
    const sources = this.#left.map(({ source }) => source);
    const selected = sources.length > 0 ? this.#select(sources, width, height) : undefined;
    this.#chosen = this.#left.find(({ source }) => source === selected);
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
}
