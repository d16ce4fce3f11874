/** That a link was triggered, and by which item. */
export type Occurrence = {
  /** The recorder of the link's source. */
  recorder: number;
  guid: string;
  id: string;
  extraId: string;
  /** Milliseconds since 1970. */
  time: number;
};

/** Milliseconds for which the web service can be asked what has happened. */
const MEMORY = 60_000;

/** What has triggered links lately. */
export class Occurrences {
  #lately: Occurrence[] = [];
  readonly #listeners = new Set<(occurrence: Occurrence) => void>();

  note(occurrence: Occurrence): void {
    const oldest = Date.now() - MEMORY;
    if ((this.#lately[0]?.time ?? oldest) < oldest) {
      this.#lately = this.#lately.filter(({ time }) => time >= oldest);
    }
    this.#lately.push(occurrence);
    for (const listener of this.#listeners) listener(occurrence);
  }

  /** What has happened within so many seconds, the oldest first. Whoever asks again hears of it again. */
  since(seconds: number): Occurrence[] {
    const oldest = Date.now() - Math.min(seconds * 1000, MEMORY);
    return this.#lately.filter(({ time }) => time >= oldest);
  }

  listen(listener: (occurrence: Occurrence) => void): () => void {
    this.#listeners.add(listener);
    return () => this.#listeners.delete(listener);
  }
}
