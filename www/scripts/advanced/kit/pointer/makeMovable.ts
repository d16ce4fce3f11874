import { onPress } from './onPress';

type Moving = {
  /** Where the element is taken. It can't be moved out of the window, or nobody could bring it back. */
  handle: HTMLElement;
  onEnd?: () => void;
  signal?: AbortSignal;
};

/** Lets an element with a `left` and a `top` of its own be moved by a part of it. Escape puts it back. */
export function makeMovable(element: HTMLElement, { handle, onEnd, signal }: Moving): void {
  onPress(
    handle,
    () => {
      const { offsetLeft: left, offsetTop: top } = element;
      return {
        onStep: ({ dx, dy }) => {
          place(element, left + dx, top + dy);
          keepInWindow(element, handle);
        },
        onEnd: (isDone) => {
          if (!isDone) place(element, left, top);
          onEnd?.();
        },
      };
    },
    { signal },
  );
}

/** Moves an element so far that its handle lies in the window, as after the window has become smaller. */
export function keepInWindow(element: HTMLElement, handle: HTMLElement): void {
  const { left, right, top, bottom } = handle.getBoundingClientRect();
  const { clientWidth, clientHeight } = document.documentElement;
  // A handle that is wider than the window shows its beginning.
  const dx = Math.max(-left, Math.min(0, clientWidth - right));
  const dy = Math.max(-top, Math.min(0, clientHeight - bottom));
  if (dx !== 0 || dy !== 0) place(element, element.offsetLeft + dx, element.offsetTop + dy);
}

function place(element: HTMLElement, left: number, top: number): void {
  element.style.left = `${left}px`;
  element.style.top = `${top}px`;
}
