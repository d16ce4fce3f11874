import { countWhile } from './countWhile';

/** What has a beginning and an end. */
export type Spanning = { readonly start: Date; readonly end: Date };

/** The time that some events cover together, in order, and without overlaps. */
export function joinSpans(events: readonly Spanning[]): Spanning[] {
  const spans: { start: Date; end: Date }[] = [];
  for (const { start, end } of events.toSorted((one, other) => one.start.getTime() - other.start.getTime())) {
    const last = spans.at(-1);
    if (!last || start > last.end) spans.push({ start, end });
    else if (end > last.end) last.end = end;
  }
  return spans;
}

/** When something of one kind was recorded: what a row of a timeline shows in one colour. */
export class Stretches {
  /** As milliseconds since 1970. */
  readonly #spans: readonly { start: number; end: number }[];

  constructor(events: readonly Spanning[]) {
    this.#spans = joinSpans(events).map(({ start, end }) => ({ start: start.getTime(), end: end.getTime() }));
  }

  /** Whether one of them has a time in common with a span, the ends of both included. */
  touch(start: number, end = start): boolean {
    const span = this.#spans[countWhile(this.#spans, (earlier) => earlier.end < start)];
    return span !== undefined && span.start <= end;
  }

  /**
   * What can be seen of them between two times, in order.
   *
   * @param closest how much time lies between two of them at least; what is closer becomes one. With the time that a
   * pixel stands for, no column of pixels is filled twice.
   */
  within(start: number, end: number, closest: number): { start: number; end: number }[] {
    const seen: { start: number; end: number }[] = [];
    let index = countWhile(this.#spans, (span) => span.end < start);
    for (let span = this.#spans[index]; span && span.start <= end; span = this.#spans[index]) {
      const last = seen.at(-1);
      const isPart = last !== undefined && span.start - last.end < closest;
      if (isPart) last.end = span.end;
      else seen.push({ ...span });
      index = isPart ? this.#skip(index, last, closest) : index + 1;
    }
    return seen;
  }

  /** Adds all that ends soon after a stretch, without looking at each: at a wide zoom a pixel holds thousands. */
  #skip(index: number, stretch: { end: number }, closest: number): number {
    const reach = stretch.end + closest;
    const next = countWhile(this.#spans, (span) => span.end < reach, index + 1);
    stretch.end = this.#spans[next - 1]?.end ?? stretch.end;
    return next;
  }
}
