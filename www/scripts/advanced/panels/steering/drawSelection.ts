import { endWithEscape } from '../../kit/escape';
import type { Rectangle } from '../letterbox';
import { followWithin } from './followWithin';

/** What the user has selected, in pixels of the overlay. It can be seen until it is removed. */
type Drawn = { readonly selection: Rectangle; readonly remove: () => void };

/**
 * Lets a press draw a selection over a panel, from where it began to where the pointer is.
 * @param gesture is aborted when the selection is drawn. When it is aborted before, the selection goes, and there is nothing.
 */
export function drawSelection(
  press: PointerEvent,
  overlay: HTMLElement,
  gesture: AbortController,
): Promise<Drawn | undefined> {
  const frame = document.createElement('div');
  frame.className = 'selectionRectangle';
  overlay.append(frame);
  const { left, top } = overlay.getBoundingClientRect();
  let selection = drawTo(frame, left, top, press, press.clientX, press.clientY);
  const drop = () => gesture.abort();
  const leaveEscape = endWithEscape('drag', drop);
  // With the control key, one kind of computer takes every press for the secondary one.
  addEventListener('contextmenu', keepFromAll, { capture: true, signal: gesture.signal });

  return new Promise((resolve) => {
    const remove = () => frame.remove();
    const onDropped = () => {
      remove();
      resolve(undefined);
    };
    gesture.signal.addEventListener('abort', leaveEscape);
    gesture.signal.addEventListener('abort', onDropped);
    followWithin(press, overlay, {
      onStep: ({ x, y }) => {
        selection = drawTo(frame, left, top, press, x, y);
      },
      onEnd: (how) => {
        if (how !== 'lost') {
          gesture.signal.removeEventListener('abort', onDropped);
          resolve({ selection, remove });
        }
        gesture.abort();
      },
      signal: gesture.signal,
    });
  });
}

function drawTo(
  { style }: HTMLElement,
  left: number,
  top: number,
  { clientX, clientY }: PointerEvent,
  x: number,
  y: number,
): Rectangle {
  const selection = {
    x: Math.min(clientX, x) - left,
    y: Math.min(clientY, y) - top,
    width: Math.abs(x - clientX),
    height: Math.abs(y - clientY),
  };
  style.left = `${selection.x}px`;
  style.top = `${selection.y}px`;
  style.width = `${selection.width}px`;
  style.height = `${selection.height}px`;
  return selection;
}

function keepFromAll(event: Event): void {
  event.preventDefault();
  event.stopImmediatePropagation();
}
