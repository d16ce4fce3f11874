import { followPress } from '@brinmoor/presses';
import type { PointerEvent as ReactPointerEvent } from 'react';
import { UxConstants } from '../../libs/UxConstants';
import { hasMoved } from '../gestures/followFinger';

/** The press that is shown on an element, by what ends its listeners. */
const presses = new WeakMap<HTMLElement, AbortController>();

/**
 * Marks an element with `data-pressed` while a finger is on it: at once, where the browser's own `:active` waits to see
 * whether the finger will scroll. A short tap is shown until the press has been drawn.
 */
export function showPress({
  nativeEvent: down,
  currentTarget: element,
}: ReactPointerEvent<HTMLElement>): void {
  if (element.getAttribute('aria-disabled') === 'true') return; // nothing will come of it
  const press = new AbortController();
  const since = performance.now();
  presses.set(element, press);
  element.dataset.pressed = '';

  const hide = () => {
    press.abort();
    if (presses.get(element) === press) delete element.dataset.pressed; // else the next press has begun
  };
  const hideWhenDrawn = () => {
    press.abort();
    setTimeout(hide, since + UxConstants.animation.medium - performance.now());
  };
  followPress(down, {
    onMove: (event) => hasMoved(down, event) && hide(),
    onEnd: (release) => (release ? hideWhenDrawn() : hide()),
    signal: press.signal,
  });
}
