import { type RefObject, useEffectEvent, useLayoutEffect } from 'react';
import { ignoreFinger } from '../../gestures/watchGestures';

/** Tells of a click outside an element, and keeps it from what it hits: the first tap only closes the menu. */
export function useOutsideClick(element: RefObject<HTMLElement | null>, onClick?: () => void): void {
  const report = useEffectEvent(() => onClick?.());

  useLayoutEffect(() => {
    const isOutside = ({ target }: Event) =>
      element.current !== null && target instanceof Node && !element.current.contains(target);
    const swallowPress = (event: Event) => {
      if (!isOutside(event)) return;
      event.stopPropagation();
      ignoreFinger();
    };
    const swallowClick = (event: Event) => {
      if (!isOutside(event)) return;
      event.preventDefault();
      event.stopPropagation();
      report();
    };
    // On the way down, before the button that has opened the menu hears of it and opens it again.
    document.addEventListener('pointerdown', swallowPress, true);
    document.addEventListener('click', swallowClick, true);
    return () => {
      document.removeEventListener('pointerdown', swallowPress, true);
      document.removeEventListener('click', swallowClick, true);
    };
  }, [element]);
}
