import { subscribe } from '../../core/bus';
import type { PanelIndex } from '../../core/messages';

let current: AbortController | undefined;

/**
 * Begins something that lasts as long as the user's hand does it to a panel. There is one in the page at a time. It is aborted
 * when the hand turns to something else, or can't be seen any more: the window loses the focus, a menu or a modal dialog opens,
 * or the panel goes or gets another item. Whoever begins one aborts it at its own end.
 */
export function beginGesture(panel: PanelIndex): AbortController {
  current?.abort();
  const gesture = new AbortController();
  current = gesture;
  const { signal } = gesture;
  const end = () => gesture.abort();
  const endMine = (other: PanelIndex) => other === panel && end();
  addEventListener('blur', end, { signal });
  document.addEventListener('visibilitychange', end, { signal });
  document.addEventListener('focusin', ({ target }) => isInFront(target) && end(), { signal });
  subscribe('modeChange', end, signal);
  subscribe('panelHidden', endMine, signal);
  subscribe('panelDetachedItem', endMine, signal);
  return gesture;
}

/** Whether it lies in something that keeps the user from the panels until it is closed. */
const isInFront = (target: EventTarget | null): boolean =>
  target instanceof Element && target.closest('[role="menu"], dialog:modal') !== null;
