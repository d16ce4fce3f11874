import { handOf } from '@brinmoor/presses';
import { recognizeGestures } from '../pointer/recognizeGestures';
import type { MenuEntries, MenuOptions } from './entries';
import { showMenu } from './showMenu';

/** Where the user has asked for a menu: the innermost element there, and the point in the window. */
export type MenuRequest = { readonly target: Element; readonly x: number; readonly y: number };

/**
 * Opens a menu wherever in an element the user asks for one: by the secondary button, by the menu key, or by holding a finger.
 * @param build makes the entries for each opening, and may take its time. Where it gives nothing, the request goes on to
 * whatever lies around the element, and at last to the browser.
 * @returns closes the menu, where it is open
 */
export function offerMenu(
  element: HTMLElement,
  build: (request: MenuRequest) => MenuEntries | Promise<MenuEntries | undefined> | undefined,
  options: Omit<MenuOptions, 'isByKeyboard'> = {},
  signal?: AbortSignal,
): () => void {
  let close = () => {};
  const onRequest = (event: MouseEvent, isByKeyboard: boolean) => {
    const { target, clientX: x, clientY: y } = event;
    if (event.defaultPrevented || !(target instanceof Element)) return;
    const entries = build({ target, x, y });
    if (!entries) return;
    event.preventDefault();
    close = showMenu(entries, { x, y }, { ...options, isByKeyboard });
  };

  recognizeGestures(element, signal);
  // The menu key presses no button. Its event has the place of the focused element.
  element.addEventListener('contextmenu', (event) => onRequest(event, event.button !== 2), { signal });
  element.addEventListener('hold', (event) => handOf(event) !== 'mouse' && onRequest(event, false), {
    signal,
  });
  signal?.addEventListener('abort', () => close(), { once: true });
  return () => close();
}
