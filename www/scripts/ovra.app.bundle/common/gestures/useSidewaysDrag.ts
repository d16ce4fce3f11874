import { followPress, swallowClick } from '@brinmoor/presses';
import { type PointerEvent as ReactPointerEvent, useEffect, useRef } from 'react';
import { hasMoved } from './followFinger';
import { SidewaysSpeed } from './SidewaysSpeed';

type DragReactions = {
  /** @param distance from where the finger has gone down, in pixels, negative to the left */
  onMove(distance: number): void;
  /** The finger is lifted. @param speed in pixels per millisecond, negative to the left */
  onDrop(distance: number, speed: number): void;
  /** A second finger has joined, or the finger was lost, as to a call. */
  onCancel(): void;
};

/**
 * Follows a finger or the mouse that drags sideways. What first goes up or down is left to the browser. Set the result as
 * `onPointerDown` of an element with `touch-action: pan-y`.
 *
 * @param begin says what a drag moves; nothing, if it returns nothing
 */
export function useSidewaysDrag(begin: (down: PointerEvent) => DragReactions | undefined) {
  const stop = useRef<() => void>(undefined);
  useEffect(() => () => stop.current?.(), []);

  return ({ nativeEvent: down, currentTarget }: ReactPointerEvent): void => {
    const reactions = down.isPrimary && down.button === 0 ? begin(down) : undefined;
    if (reactions) stop.current = followDrag(down, currentTarget, reactions);
  };
}

function followDrag(
  down: PointerEvent,
  source: Element,
  { onMove, onDrop, onCancel }: DragReactions,
): () => void {
  const following = new AbortController();
  const speed = new SidewaysSpeed(down);
  /** Nothing until it has gone far enough for a drag. */
  let distance: number | undefined;

  const move = (event: PointerEvent) => {
    speed.note(event);
    const across = event.clientX - down.clientX;
    if (distance === undefined) {
      if (!hasMoved(down, event)) return;
      swallowClick(); // the mouse makes one
      if (Math.abs(across) <= Math.abs(event.clientY - down.clientY)) return following.abort();
    }
    distance = across;
    onMove(across);
  };
  const end = (up: PointerEvent | undefined) => {
    if (distance === undefined) return;
    if (up) onDrop(distance, speed.getLast(up));
    else onCancel();
  };
  followPress(down, { source, isAlone: true, onMove: move, onEnd: end, signal: following.signal });
  return () => following.abort();
}
