import type { Candidate } from '../engines/candidates';
import type { FrameClock, Task } from '../engines/Engine';
import type { Group } from '../groups/Group';
import { type FailureState, type Setback, StreamFailure, setbackOf, stateOf } from '../network/StreamFailure';
import type { Screen } from '../screen/Screen';
import { frameIntervalOf, patienceWith } from '../timing/sourceTimes';
import { Watchdog } from '../timing/Watchdog';
import { PATIENCE } from '../tuning';
import type { Health } from './Health';

export type StreamListeners = {
  /** The frame is on the screen; a recorded one may be late nonetheless. */
  onFrame(time: number, isLate: boolean, clock: FrameClock): void;
  onNothingRecorded(): void;
  /** The stream has closed itself, since the web service has yet to fetch the next frame. */
  onPostponed(): void;
  /** A frame is damaged. The next one may be whole. */
  onUnreadable(): void;
  /** The next frame is still on its way, and no other one will come in its place. */
  onMissing(): void;
  /** The next frame should have come by now. */
  onLate(): void;
  /** The stream has closed itself. */
  onFailure(state: FailureState, setback: Setback): void;
};

/**
 * Lets an engine play a candidate from where its group stands, and watches over it. At speed 0 the stream closes itself
 * after one frame. Nothing is reported once it is closed.
 * @param health is told how it goes
 * @param headStart milliseconds that a live stream has for its first frame beyond its usual patience
 */
export function openStream(
  candidate: Candidate,
  group: Group,
  screen: Screen,
  health: Health,
  listeners: StreamListeners & {
    /** Whether a frame that has come is to be seen. */
    takes(isLate: boolean): boolean;
  },
  headStart = 0,
): () => void {
  const life = new AbortController();
  const { signal } = life;
  const { source } = candidate;
  const { speed } = group;
  const isLive = group.kind === 'live';
  const close = () => life.abort();
  const fail = (error: unknown) => {
    if (signal.aborted) return;
    close();
    listeners.onFailure(stateOf(error), setbackOf(error));
  };

  const patience = isLive
    ? patienceWith(source, PATIENCE.liveLate)
    : PATIENCE.recordedLate + frameIntervalOf(source);
  const lateness = new Watchdog(patience, signal, listeners.onLate);
  // Recorded video is silent when a request isn't answered, which only its engine can know.
  const silence = isLive
    ? new Watchdog(patienceWith(source, PATIENCE.silence), signal, () => fail(new StreamFailure('timeout')))
    : undefined;
  silence?.feed(headStart);
  signal.addEventListener('abort', () => health.end());

  let clock: FrameClock = 'recorder';
  const task: Task = {
    get source() {
      return candidate.source;
    },
    speed,
    signal,
    screen,
    now: () => group.now(),
    show(picture, time) {
      if (signal.aborted) return;
      const isLate = !isLive && speed > 0 && (group.now() - time) / speed > patience;
      if (!isLate) health.note(isLive ? time : undefined);
      lateness.feed();
      silence?.feed();
      if (!listeners.takes(isLate)) return;
      screen.show(picture, source);
      if (speed === 0) close();
      listeners.onFrame(time, isLate, clock);
    },
    noteUndated() {
      clock = 'device';
    },
    showNothing() {
      if (isLive) fail(new StreamFailure('noVideoAvailable'));
      if (signal.aborted) return;
      health.note();
      lateness.feed();
      if (speed === 0) close();
      listeners.onNothingRecorded();
    },
    isRetrieving: () => group.isRetrieving,
    listSources: () => group.listSources(),
    postpone() {
      if (signal.aborted) return;
      close();
      listeners.onPostponed();
    },
    skip: () => signal.aborted || listeners.onUnreadable(),
    awaitData: () => signal.aborted || listeners.onMissing(),
    fail,
  };
  // Whoever opens the stream must know it before it tells of a gap: else that opens the next one, without an end.
  queueMicrotask(() => {
    if (!signal.aborted) (async () => candidate.play(task))().catch(task.fail);
  });
  return close;
}
