import { UxConstants } from '../../libs/UxConstants';

/**
 * Marks an element with `data-pressed` while a finger is on it: at once, where the browser's own `:active` waits to see
 * whether the finger will scroll. A short tap is shown until the press has been drawn.
 */
export function showPress(element: HTMLElement): void {
  const listeners = new AbortController();
  const since = performance.now();
  const hide = () => {
    // A second press has begun anew.
    if (presses.get(element) === listeners) delete element.dataset.pressed;
  };
  const end = (event: Event) => {
    listeners.abort();
    const isScroll = event.type === 'pointercancel';
    setTimeout(hide, isScroll ? 0 : since + UxConstants.animation.medium - performance.now());
  };

  presses.set(element, listeners);
  element.dataset.pressed = '';
  element.addEventListener('pointerleave', end, listeners);
  for (const type of ['pointerup', 'pointercancel']) window.addEventListener(type, end, listeners);
}

const presses = new WeakMap<HTMLElement, AbortController>();
