import { joinSpans, type Spanning } from '@brinmoor/recordings';
import { isCloudCopy, type SearchItem } from '../../types/SearchItem';

/**
 * What is known of a time. Of several places, or cameras, the first of these counts that holds for one of them: so nobody
 * reads that nothing was recorded before every place has said so.
 */
export const FINDINGS = [
  'playable',
  /** It was recorded, and this client can't get it from where it lies. */
  'inColdStorage',
  /** A place was asked, and hasn't answered. It is asked again. */
  'notAnswered',
  /** Nobody was asked: the time lies outside the span, was still to come, or one of the places was left out. */
  'notSearched',
  /** A place refuses to tell, and so may have a recording. Nobody waits for it. */
  'refused',
  'nothingRecorded',
] as const;
export type Finding = (typeof FINDINGS)[number];

export const weightiest = (findings: readonly Finding[]): Finding =>
  FINDINGS.find((finding) => findings.includes(finding)) ?? 'notSearched';

/** A span for which a recorder was asked, or the cloud archive. */
export type Inquiry = Spanning & {
  readonly place: 'recorder' | 'cloud';
  /** The keys of the cameras for which no answer has come. */
  readonly unanswered: ReadonlySet<string>;
  /** Those of which the place refuses to tell. */
  readonly refused: ReadonlySet<string>;
};

/** Milliseconds within which a recorder has written what it sees. */
const WRITING_TIME = 60_000;

/**
 * The part of a span of which a recorder has told everything. What follows its last recording may still be written for a while.
 *
 * @param now by the clock of that recorder
 * @param lastEnd where that recording ends, in milliseconds since 1970
 */
export function findSettled({ start, end }: Spanning, now: Date, lastEnd = 0): Spanning {
  const justAfter = lastEnd + 1; // whoever goes on from there needn't see its last picture again
  const settled = Math.max(start.getTime(), justAfter, now.getTime() - WRITING_TIME);
  // Recorders are asked for whole seconds, and tell no more.
  const isWhole = settled >= end.getTime() - end.getMilliseconds();
  return { start, end: isWhole ? end : new Date(settled) };
}

export const inquire = (
  place: Inquiry['place'],
  { start, end }: Spanning,
  unanswered: readonly SearchItem[] = [],
  refused: readonly SearchItem[] = [],
): Inquiry => ({ place, start, end, unanswered: toKeys(unanswered), refused: toKeys(refused) });

const toKeys = (items: readonly SearchItem[]): ReadonlySet<string> => new Set(items.map(({ key }) => key));

/** Who was asked for which times, and what has answered. */
export class Coverage {
  constructor(readonly inquiries: readonly Inquiry[]) {}

  /** What is known of a time at which a place names no recording. */
  findGap(source: SearchItem, time: Date): Finding {
    const asked = this.#askedFor(source).filter(({ start, end }) => start <= time && time <= end);
    if (asked.length === 0) return 'notSearched';
    if (asked.some((inquiry) => hasTold(inquiry, source))) return 'nothingRecorded';
    return asked.some(({ refused }) => refused.has(source.key)) ? 'refused' : 'notAnswered';
  }

  /** All that somebody was asked for, gaps included. */
  get span(): Spanning {
    return {
      start: new Date(Math.min(...this.inquiries.map(({ start }) => start.getTime()))),
      end: new Date(Math.max(...this.inquiries.map(({ end }) => end.getTime()))),
    };
  }

  /**
   * Whether all places have answered, or a certain one. Nobody waits for one that refuses. A later answer stands beside the question
   * that it answers.
   */
  isComplete(place?: Inquiry['place']): boolean {
    const isAnswered = ({ place, start, end }: Inquiry, key: string) =>
      this.inquiries.some(
        (other) =>
          other.place === place && other.start <= start && other.end >= end && !other.unanswered.has(key),
      );
    const asked = this.inquiries.filter((inquiry) => !place || inquiry.place === place);
    return asked.every((inquiry) => [...inquiry.unanswered].every((key) => isAnswered(inquiry, key)));
  }

  /** Whether a place refuses to tell of something, and so may have more than was found. */
  hasRefusal(): boolean {
    return this.inquiries.some(({ refused }) => refused.size > 0);
  }

  /** The times of which all places of a camera have told everything. */
  getKnownSpans(places: readonly SearchItem[]): readonly Spanning[] {
    const known = places.map((place): readonly Spanning[] =>
      joinSpans(this.#askedFor(place).filter((inquiry) => hasTold(inquiry, place))),
    );
    return known.reduce(intersect);
  }

  #askedFor(source: SearchItem): readonly Inquiry[] {
    const askedPlace = isCloudCopy(source) ? 'cloud' : 'recorder';
    return this.inquiries.filter(({ place }) => place === askedPlace);
  }
}

const hasTold = ({ unanswered, refused }: Inquiry, { key }: SearchItem): boolean =>
  !unanswered.has(key) && !refused.has(key);

const intersect = (some: readonly Spanning[], others: readonly Spanning[]): readonly Spanning[] =>
  some.flatMap((one) =>
    others.flatMap((other) => {
      const start = Math.max(one.start.getTime(), other.start.getTime());
      const end = Math.min(one.end.getTime(), other.end.getTime());
      return start < end ? { start: new Date(start), end: new Date(end) } : [];
    }),
  );
