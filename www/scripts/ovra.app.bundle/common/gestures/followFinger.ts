import { UxConstants } from '../../libs/UxConstants';
import { listenToPointer } from './listenToPointer';

/** Pixels. */
const TOLERANCE = 10;

type PointerPlace = Pick<PointerEvent, 'clientX' | 'clientY'>;

/** Whether a finger has gone too far for a tap or a hold. It may still make a swipe. */
export const hasMoved = (down: PointerPlace, now: PointerPlace): boolean =>
  Math.hypot(now.clientX - down.clientX, now.clientY - down.clientY) > TOLERANCE;

/** Whether a finger has rested for so long that it was a hold, and its menu is open. What it does now means nothing. */
export const hasHeld = (down: Event, now: Event): boolean =>
  now.timeStamp - down.timeStamp > UxConstants.gesture.pressMinimumDuration;

type FingerReports = {
  onTap(event: PointerEvent): void;
  onHold(event: PointerEvent): void;
  /** The finger is lifted where it has made a hold. */
  onRelease(event: PointerEvent): void;
  /** @param speed in pixels per millisecond, negative to the left */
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
  const timer = setTimeout(hold, UxConstants.gesture.pressMinimumDuration);
  const listeners = new AbortController();
  const stop = () => {
    clearTimeout(timer);
    listeners.abort();
  };

  const onMove = (event: PointerEvent) => {
    if (state === 'moves' || !hasMoved(down, event)) return;
    if (state === 'holds') return stop();
    state = 'moves';
    clearTimeout(timer);
  };
  const onFurtherFinger = () => {
    if (state !== 'rests') return;
    state = 'isJoined';
    clearTimeout(timer);
  };
  const onUp = (event: PointerEvent) => {
    onMove(event);
    if (listeners.signal.aborted) return;
    stop();
    const duration = event.timeStamp - down.timeStamp;
    // A busy page may be late with the timer. What was felt as a hold must not become a tap.
    const isTooLong = duration >= UxConstants.gesture.tapMaximumDuration;
    if (state === 'rests' && isTooLong) hold();
    if (state === 'rests' || (state === 'isJoined' && !isTooLong)) reports.onTap?.(event);
    if (state === 'holds') reports.onRelease?.(event);
    if (state === 'moves') {
      const [across, along] = [event.clientX - down.clientX, event.clientY - down.clientY];
      if (Math.abs(across) > Math.abs(along)) reports.onSwipe?.(event, across / Math.max(duration, 1));
    }
  };

  const { signal } = listeners;
  listenToPointer(down, signal, { pointermove: onMove, pointerup: onUp, pointercancel: stop });
  const onDown = (event: PointerEvent) => event.pointerId !== down.pointerId && onFurtherFinger();
  window.addEventListener('pointerdown', onDown, { capture: true, signal });
  return stop;
}
