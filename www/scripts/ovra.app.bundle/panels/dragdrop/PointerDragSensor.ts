import { followPress, handOf } from '@brinmoor/presses';
import type { SensorProps } from '@dnd-kit/core';
import { flushSync } from 'react-dom';
import { hasHeld, hasMoved } from '../../common/gestures/followFinger';
import { ignoreFinger } from '../../common/gestures/watchGestures';
import { listenToPhone } from '../../host/listenToPhone';

/** Whether a finger that rests there opens a menu. */
const canBeHeld = ({ target }: Event) => target instanceof Element && target.closest('[data-held]') !== null;

/**
 * Drags for the drag kit as soon as a finger or the mouse has moved a little. The kit's own sensor follows every finger
 * on the screen, and draws a moment later: a quick drop would land on the panel before.
 */
export class PointerDragSensor {
  static activators = [
    {
      eventName: 'onPointerDown' as const,
      handler: ({ nativeEvent }: { nativeEvent: PointerEvent }) =>
        nativeEvent.isPrimary && nativeEvent.button === 0,
    },
  ];
  readonly autoScrollEnabled = false;

  constructor({ event: down, activeNode, onStart, onMove, onEnd, onCancel }: SensorProps<object>) {
    if (!(down instanceof PointerEvent)) return;
    const following = new AbortController();
    const { signal } = following;
    const options = { capture: true, signal };
    const from = { x: down.clientX, y: down.clientY };
    const isHeldForMenu = canBeHeld(down);
    let isDragging = false;

    const start = () => {
      isDragging = true;
      ignoreFinger(); // it taps and holds no more
      flushSync(() => onStart(from));
    };
    const stop = (finish: () => void) => {
      following.abort();
      finish();
    };
    const onMoved = (event: PointerEvent) => {
      const { clientX: x, clientY: y } = event;
      if (!isDragging) {
        if (!hasMoved(down, event)) return;
        if (isHeldForMenu && hasHeld(down, event)) return stop(onCancel);
        start();
      }
      flushSync(() => onMove({ x, y }));
    };
    followPress(down, {
      source: activeNode.node.current ?? undefined,
      isAlone: true,
      onMove: onMoved,
      onEnd: (release) => stop(release && isDragging ? onEnd : onCancel),
      signal,
    });
    window.addEventListener('resize', () => stop(onCancel), { signal });
    const onContextMenu = (event: MouseEvent) => {
      if (isHeldForMenu || handOf(event) !== 'finger') stop(onCancel);
      else event.preventDefault(); // or the browser's menu would end the touch
    };
    window.addEventListener('contextmenu', onContextMenu, { signal });
    // Escape and the back button put the panel back, and close nothing else.
    const onKeyDown = (event: KeyboardEvent) => {
      if (event.key !== 'Escape' || !isDragging) return;
      event.preventDefault();
      stop(onCancel);
    };
    const onBackButton = (event: Event) => {
      if (!isDragging) return;
      event.stopImmediatePropagation();
      stop(onCancel);
    };
    window.addEventListener('keydown', onKeyDown, options);
    listenToPhone('backbutton', onBackButton, options);
  }
}
