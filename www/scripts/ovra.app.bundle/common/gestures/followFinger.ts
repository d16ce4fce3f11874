import { followPress, handOf } from '@brinmoor/presses';
import { UxConstants } from '../../libs/UxConstants';

/** How far a finger may go and still tap, in pixels. */
const TOLERANCE = 10;
/** A mouse often still glides when it is pressed. */
const MOUSE_TOLERANCE = 15;

/** Whether a finger, a pen or the mouse has gone too far for a tap or a hold. It may still make a swipe, or drag. */
export function hasMoved(down: PointerEvent, now: PointerEvent): boolean {
  const distance = Math.hypot(now.clientX - down.clientX, now.clientY - down.clientY);
  return distance > (handOf(down) === 'mouse' ? MOUSE_TOLERANCE : TOLERANCE);
}

/**
 * Whether a finger has rested for so long that it was a hold, and its menu is open. What it does now means nothing.
 *
 * @param now tells of everything that the finger has done since the last event, which on a busy page may be much
 */
export function hasHeld(down: PointerEvent, now: PointerEvent): boolean {
  const steps = now.getCoalescedEvents?.() ?? []; // older web views and pages by plain HTTP tell only of the last
  const departure = steps.find((step) => hasMoved(down, step)) ?? now;
  return departure.timeStamp - down.timeStamp >= UxConstants.gesture.pressMinimumDuration;
}

/**
 * Calls back when the finger has been down for long enough to hold. A busy page gets round to its timers before it hears
 * what the finger has done meanwhile, but hears all of that before it draws. The returned function ends the wait.
 */
function waitForHold(down: Event, hold: () => void): () => void {
  const end = down.timeStamp + UxConstants.gesture.pressMinimumDuration;
  let frame = 0;
  const timer = setTimeout(() => {
    frame = requestAnimationFrame(hold);
  }, end - performance.now());
  return () => {
    clearTimeout(timer);
    cancelAnimationFrame(frame);
  };
}

type FingerReports = {
  onMove(event: PointerEvent): void;
  onTap(event: PointerEvent): void;
  onHold(event: PointerEvent): void;
  /** The finger is lifted where it has made a hold. */
  onRelease(event: PointerEvent): void;
  /** @param speed on the whole way, in pixels per millisecond, negative to the left */
  onSwipe(event: PointerEvent, speed: number): void;
};

/** Tells what a finger, a pen or the mouse makes of the touch that begins with `down`. Stops by itself when it ends. */
export function followFinger(down: PointerEvent, reports: Partial<FingerReports>): () => void {
  /** One that is joined by a further finger may still tap, but is about to pinch and holds nothing. */
  let state: 'rests' | 'isJoined' | 'holds' | 'moves' = 'rests';
  const hold = () => {
    state = 'holds';
    reports.onHold?.(down);
  };
  const endWait = waitForHold(down, hold);
  const listeners = new AbortController();
  const stop = () => {
    endWait();
    listeners.abort();
  };

  const follow = (event: PointerEvent) => {
    if (state === 'rests' && hasHeld(down, event)) {
      endWait();
      hold();
    }
    if (state === 'moves' || !hasMoved(down, event)) return;
    if (state === 'holds') return stop();
    state = 'moves';
    endWait();
  };
  const onMove = (event: PointerEvent) => {
    reports.onMove?.(event);
    follow(event);
  };
  const onFurtherFinger = () => {
    if (state !== 'rests') return;
    state = 'isJoined';
    endWait();
  };
  const onEnd = (event: PointerEvent | undefined) => {
    if (event) follow(event);
    if (!event || listeners.signal.aborted) return stop();
    stop();
    const duration = event.timeStamp - down.timeStamp;
    const isQuick = duration < UxConstants.gesture.tapMaximumDuration;
    if (state === 'rests' || (state === 'isJoined' && isQuick)) reports.onTap?.(event);
    if (state === 'holds') reports.onRelease?.(event);
    if (state === 'moves') {
      const [across, along] = [event.clientX - down.clientX, event.clientY - down.clientY];
      if (Math.abs(across) > Math.abs(along)) reports.onSwipe?.(event, across / Math.max(duration, 1));
    }
  };

  const { signal } = listeners;
  followPress(down, { onMove, onEnd, signal });
  const onDown = (event: PointerEvent) => event.pointerId !== down.pointerId && onFurtherFinger();
  window.addEventListener('pointerdown', onDown, { capture: true, signal });
  return stop;
}
