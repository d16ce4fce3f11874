import { followWheel } from '@brinmoor/presses';
import { useGesture } from '@use-gesture/react';
import { type KeyboardEvent, type RefObject, useEffect } from 'react';
import { UxConstants } from '../libs/UxConstants';
import { NUMBEROFSCALES } from './scale';
import type { TimeStrip } from './TimeStrip';
import { followPinch } from './zoom';

/** By how many fine lines a key moves towards later times. */
const MOVES: Readonly<Record<string, number>> = {
  ArrowRight: 1,
  ArrowUp: 1,
  ArrowLeft: -1,
  ArrowDown: -1,
  PageUp: NUMBEROFSCALES,
  PageDown: -NUMBEROFSCALES,
};

const ZOOMS: Readonly<Record<string, number>> = {
  '+': 1,
  '=': 1, // the same key without Shift, on many keyboards
  '-': -1,
};

/** Only movements across count. */
const DRAG_THRESHOLD: [number, number] = [UxConstants.gesture.dragStartDistance, Number.POSITIVE_INFINITY];

/**
 * Drags a strip and zooms it, by finger, mouse, wheel and keys. Spread the result on its canvas.
 *
 * @param onGrab called when the user takes over
 */
export function useStripGestures(strip: RefObject<TimeStrip | undefined>, onGrab?: () => void) {
  const grab = () => {
    onGrab?.();
    strip.current?.grab();
  };
  const release = () => strip.current?.release();

  const bind = useGesture(
    {
      onDrag({ first, last, pinching, cancel, xy: [x], initial: [start], memo: before = start }) {
        if (pinching) cancel();
        else if (first) grab();
        strip.current?.moveByPixels(before - x);
        if (last) release();
        return x;
      },
      onPinch({ first, da: [apart], memo }) {
        if (first) release();
        const distance = Math.max(apart, 1); // fingers may meet
        const { pinch, steps } = followPinch(first ? { distance, tenths: 0 } : memo, distance);
        strip.current?.zoomBy(steps);
        return pinch;
      },
    },
    { drag: { threshold: DRAG_THRESHOLD, pointer: { keys: false } }, pinch: { pinchOnWheel: false } },
  );

  const onKeyDown = (event: KeyboardEvent) => {
    const { key, ctrlKey, altKey, metaKey } = event;
    const [lines, steps] = [MOVES[key], ZOOMS[key]];
    if (ctrlKey || altKey || metaKey || !(lines || steps)) return;
    event.preventDefault(); // or the page would scroll
    if (steps) strip.current?.zoomBy(steps);
    if (!lines) return;
    grab();
    strip.current?.moveByLines(lines);
  };
  const onKeyUp = ({ key }: KeyboardEvent) => {
    if (key in MOVES) release();
  };
  return { ...bind(), onKeyDown, onKeyUp, onBlur: release, onFocus: () => strip.current?.describe() };
}

/** With the control key, the wheel zooms a strip. React listens to it too late to keep the browser from zooming the page. */
export function useStripWheel(
  canvas: RefObject<HTMLCanvasElement | null>,
  strip: RefObject<TimeStrip | undefined>,
) {
  useEffect(() => {
    const element = canvas.current;
    const readStep = followWheel();
    const onWheel = (event: WheelEvent) => {
      if (!event.ctrlKey) return;
      event.preventDefault();
      event.stopPropagation();
      strip.current?.zoomBy(-readStep(event));
    };
    element?.addEventListener('wheel', onWheel, { passive: false });
    return () => element?.removeEventListener('wheel', onWheel);
  }, [canvas, strip]);
}
