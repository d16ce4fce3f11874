import { UxConstants } from '../../libs/UxConstants';

/** Pixels. */
const TOLERANCE = 10;

/** Whether a finger has gone too far for a tap or a hold. It may still make a swipe. */
export const hasMoved = (down: PointerPlace, now: PointerPlace): boolean =>
  Math.hypot(now.clientX - down.clientX, now.clientY - down.clientY) > TOLERANCE;

type PointerPlace = Pick<PointerEvent, 'clientX' | 'clientY'>;

/** Milliseconds. A list that has moved so shortly before still runs: the finger stops it and means no item. */
const STILL_RUNNING = 100;

type FingerReports = {
  onTap(event: PointerEvent): void;
  onHold(event: PointerEvent): void;
  /** The finger is lifted where it has made a hold. */
  onRelease(event: PointerEvent): void;
  /** @param speed in pixels per millisecond, negative to the left */
  onSwipe(event: PointerEvent, speed: number): void;
};

let lastScroll: Event | undefined;
window.addEventListener(
  'scroll',
  (event) => {
    lastScroll = event;
  },
  true,
);

/** Tells what a finger, a pen or the mouse makes of the touch that begins with `down`. Stops by itself when it ends. */
export function followFinger(down: PointerEvent, reports: FingerReports): () => void {
  const path = down.composedPath();
  const moves = (scroll: Event) => scroll.target !== null && path.includes(scroll.target);
  const isRunning = lastScroll && down.timeStamp - lastScroll.timeStamp < STILL_RUNNING && moves(lastScroll);
  if (isRunning && down.pointerType === 'touch') return () => {};

  let state: 'rests' | 'holds' | 'moves' = 'rests';
  const listeners = new AbortController();
  const hold = () => {
    state = 'holds';
    reports.onHold(down);
  };
  const timer = setTimeout(hold, UxConstants.gesture.pressMinimumDuration);
  const stop = () => {
    listeners.abort();
    clearTimeout(timer);
  };

  const onMove = (event: PointerEvent) => {
    if (!hasMoved(down, event) || state === 'moves') return;
    if (state === 'holds') return stop();
    state = 'moves';
    clearTimeout(timer);
  };

  const onUp = (event: PointerEvent) => {
    onMove(event);
    if (listeners.signal.aborted) return;
    stop();
    const duration = event.timeStamp - down.timeStamp;
    // A busy page may be late with the timer. What was felt as a hold must not become a tap.
    if (state === 'rests' && duration >= UxConstants.gesture.tapMaximumDuration) hold();
    if (state === 'rests') reports.onTap(event);
    if (state === 'holds') reports.onRelease(event);
    if (state === 'moves') {
      const [across, along] = [event.clientX - down.clientX, event.clientY - down.clientY];
      if (Math.abs(across) > Math.abs(along)) reports.onSwipe(event, across / Math.max(duration, 1));
    }
  };

  const options = { capture: true, signal: listeners.signal };
  for (const [type, react] of Object.entries({ pointermove: onMove, pointerup: onUp, pointercancel: stop })) {
    const onEvent = (event: Event) =>
      event instanceof PointerEvent && event.pointerId === down.pointerId && react(event);
    window.addEventListener(type, onEvent, options);
    // An element that is taken off the page keeps its finger, and the window hears no more of it.
    down.target?.addEventListener(type, onEvent, options);
  }
  // Content that moves under a resting finger is no longer what the finger was put on.
  window.addEventListener('scroll', (event) => moves(event) && stop(), options);
  return stop;
}
