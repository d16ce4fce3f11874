/** That a link of event monitoring was triggered, and by which item. */
export type LinkOccurrence = {
  kind: 'link';
  /** The recorder of the link's source. */
  recorder: number;
  guid: string;
  id: string;
  /** Of a sensor, whether it was an alarm or an alert. */
  extraId: string;
  /** Milliseconds since 1970. */
  time: number;
};

/** That a rule of a recorder's analytics has found something. */
export type RuleOccurrence = {
  kind: 'rule';
  recorder: number;
  rule: number;
  /** The camera that has seen it, or the microphone that has heard it. */
  sourceId: number;
  metadata: readonly { key: string; value: string | number }[];
  /** Milliseconds since 1970. */
  time: number;
};

export type Occurrence = LinkOccurrence | RuleOccurrence;

/** Milliseconds for which the web service can be asked what has happened. */
export const MEMORY = 60_000;

/** What has triggered links and rules lately. */
export class Occurrences {
  #lately: LinkOccurrence[] = [];
  readonly #listeners = new Set<(occurrence: Occurrence) => void>();

  note(link: Omit<LinkOccurrence, 'kind'>): void {
    const occurrence = { kind: 'link', ...link } as const;
    const oldest = Date.now() - MEMORY;
    if ((this.#lately[0]?.time ?? oldest) < oldest) {
      this.#lately = this.#lately.filter(({ time }) => time >= oldest);
    }
    this.#lately.push(occurrence);
    this.#tell(occurrence);
  }

  /** Nobody can ask for the events of rules: they only go to those who are notified. */
  noteRule(rule: Omit<RuleOccurrence, 'kind'>): void {
    this.#tell({ kind: 'rule', ...rule });
  }

  /** The links that were triggered within so many seconds, the oldest first. Whoever asks again hears of them again. */
  since(seconds: number): LinkOccurrence[] {
    const oldest = Date.now() - Math.min(seconds * 1000, MEMORY);
    return this.#lately.filter(({ time }) => time >= oldest).sort((one, other) => one.time - other.time);
  }

  listen(listener: (occurrence: Occurrence) => void): () => void {
    this.#listeners.add(listener);
    return () => this.#listeners.delete(listener);
  }

  #tell(occurrence: Occurrence): void {
    for (const listener of this.#listeners) listener(occurrence);
  }
}
