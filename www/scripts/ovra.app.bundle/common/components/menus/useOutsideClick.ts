import { type RefObject, useEffectEvent, useLayoutEffect } from 'react';
import { ignoreFinger } from '../../gestures/watchGestures';

/** Tells of a click outside an element, and keeps it from what it hits: the first tap only closes the menu. */
export function useOutsideClick(element: RefObject<HTMLElement | null>, onClick?: () => void): void {
  const report = useEffectEvent(() => onClick?.());

  useLayoutEffect(() => {
    const isOver = new AbortController();
    const swallow = (type: string, react: (event: Event) => void) => {
      const onEvent = (event: Event) => {
        if (!(event.target instanceof Node) || element.current?.contains(event.target) !== false) return;
        event.stopPropagation();
        react(event);
      };
      // On the way down, before a veil or a row around the menu's button hears of it.
      document.addEventListener(type, onEvent, { capture: true, signal: isOver.signal });
    };

    swallow('pointerdown', ignoreFinger);
    swallow('mousedown', (event) => event.preventDefault()); // or the dialog around the menu would take the focus
    swallow('click', (event) => {
      event.preventDefault();
      report();
    });
    return () => isOver.abort();
  }, [element]);
}
