import { steadyNow } from '@brinmoor/chain';
import type * as KZWEB2 from '../../../api-v2';

type Event = KZWEB2.EventMonitorLinkEvent;

/** Milliseconds for which web services can tell what has happened. */
export const MEMORY = 60_000;

/** Milliseconds for which an event has to stay until somebody can have seen it: its picture takes a moment to come. */
const GLANCE = 1500;

/** What has become of an event. */
type Progress =
  /** It has yet to be shown, or had to make way for another one before anybody could see it. */
  { kind: 'waiting' } | { kind: 'shown'; since: number } | { kind: 'seen' };

/**
 * The events of the last minute that a web service has told of, and what the user has seen of them. An event tells no time,
 * so each goes by what it says. All times are by `steadyNow`.
 */
export class TakenEvents {
  readonly #events = new Map<string, { takenAt: number; progress: Progress }>();

  /**
   * Takes what an answer brings, and gives those events that are new.
   *
   * @param sentAt when it was asked for
   * @param lookBack milliseconds before that of which it tells: they overlap those of the answer before
   */
  take(triggered: readonly Event[], sentAt: number, lookBack: number): Event[] {
    const takenAt = steadyNow();
    const fresh = triggered.filter((event) => {
      const text = textOf(event);
      const known = this.#events.get(text);
      if (known && known.takenAt >= sentAt - lookBack) return false;
      this.#events.set(text, { takenAt, progress: { kind: 'waiting' } });
      return true;
    });
    for (const [text, known] of this.#events) if (known.takenAt < sentAt - MEMORY) this.#events.delete(text);
    return fresh;
  }

  /** Notes an event that the user has opened by its notification, which may be quicker than the answer that brings it. */
  noteOpened(event: Event, takenAt: number): void {
    const text = textOf(event);
    const known = this.#events.get(text);
    if (!known || known.takenAt < takenAt) this.#events.set(text, { takenAt, progress: { kind: 'seen' } });
  }

  /** Notes which events are before the user from now on. */
  noteShown(events: readonly Event[]): void {
    const shown = new Set(events.map(textOf));
    const now = steadyNow();
    for (const [text, known] of this.#events) {
      const { progress } = known;
      if (shown.has(text)) {
        if (progress.kind === 'waiting') known.progress = { kind: 'shown', since: now };
      } else if (progress.kind === 'shown') {
        known.progress = { kind: now - progress.since < GLANCE ? 'waiting' : 'seen' };
      }
    }
  }

  /** Whether the user sees an event that was taken less than a minute before a certain time, or has seen it. */
  isSeen(event: Event, time: number): boolean {
    const known = this.#events.get(textOf(event));
    return known !== undefined && known.takenAt >= time - MEMORY && known.progress.kind !== 'waiting';
  }
}

// Thousands may come at once, and JSON takes longer.
const textOf = ({ eventLink, sourceId, extraId }: Event) => `${eventLink?.guid}\n${sourceId}\n${extraId}`;
